import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { RestClient } from '../../base/api/rest-client';

export const TelehealthApiConfiguration = new InjectionToken<ApiConfiguration>('TelehealthApiConfiguration');
/** Wins over the configuration's. */
export const TelehealthBasePath = new InjectionToken<string>('TelehealthBasePath');

/** The clients of the telehealth service. */
export abstract class TelehealthClient extends RestClient {
  constructor() {
    super(TelehealthBasePath, TelehealthApiConfiguration);
  }
}
