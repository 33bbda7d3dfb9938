/*
 * Gives the clients of the telehealth service's second version a common constructor, which hands
 * `RestClient` two tokens: one for a base path and one for the configuration that
 * `TelehealthV2ApiModule.forRoot` provides.
 */
import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../../base/api/api-configuration';
import { RestClient } from '../../../base/api/rest-client';

export const TelehealthV2ApiConfiguration = new InjectionToken<ApiConfiguration>('TelehealthV2ApiConfiguration');
/** Replaces the configuration's `basePath`. */
export const TelehealthV2BasePath = new InjectionToken<string>('TelehealthV2BasePath');

export abstract class TelehealthV2Client extends RestClient {
  constructor() {
    super(TelehealthV2BasePath, TelehealthV2ApiConfiguration);
  }
}
