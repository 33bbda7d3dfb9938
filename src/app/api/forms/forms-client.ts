import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { RestClient } from '../../base/api/rest-client';

export const FormsApiConfiguration = new InjectionToken<ApiConfiguration>('FormsApiConfiguration');
/** Replaces the configuration's `basePath`. */
export const FormsBasePath = new InjectionToken<string>('FormsBasePath');

export abstract class FormsClient extends RestClient {
  constructor() {
    super(FormsBasePath, FormsApiConfiguration);
  }
}
