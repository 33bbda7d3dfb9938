/*
 * Supplies the patient list API classes with their base: it hands two injection tokens to
 * `TokenClient`.
 */
import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../../base/api/api-configuration';
import { TokenClient } from '../../../base/api/token-client';

export const PatientListApiConfiguration = new InjectionToken<ApiConfiguration>('PatientListApiConfiguration');
/** Replaces the configuration's `basePath`. */
export const PatientListBasePath = new InjectionToken<string>('PatientListBasePath');

export abstract class PatientListClient extends TokenClient {
  constructor() {
    // Passes the tokens themselves, not resolved values, with the base path token first.
    super(PatientListBasePath, PatientListApiConfiguration);
  }
}
