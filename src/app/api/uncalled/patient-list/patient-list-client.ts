import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../../base/api/api-configuration';
import { TokenClient } from '../../../base/api/token-client';

export const PatientListApiConfiguration = new InjectionToken<ApiConfiguration>('PatientListApiConfiguration');
/** Wins over the configuration's. */
export const PatientListBasePath = new InjectionToken<string>('PatientListBasePath');

/** The clients of the patient list. */
export abstract class PatientListClient extends TokenClient {
  constructor() {
    super(PatientListBasePath, PatientListApiConfiguration);
  }
}
