import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { RestClient } from '../../base/api/rest-client';

export const FormsApiConfiguration = new InjectionToken<ApiConfiguration>('FormsApiConfiguration');
/** Wins over the configuration's. */
export const FormsBasePath = new InjectionToken<string>('FormsBasePath');

/** The clients of the form service. */
export abstract class FormsClient extends RestClient {
  constructor() {
    super(FormsBasePath, FormsApiConfiguration);
  }
}
