import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { RestClient } from '../../base/api/rest-client';

export const FormsV2ApiConfiguration = new InjectionToken<ApiConfiguration>('FormsV2ApiConfiguration');
/** Replaces the configuration's `basePath`. */
export const FormsV2BasePath = new InjectionToken<string>('FormsV2BasePath');

export abstract class FormsV2Client extends RestClient {
  constructor() {
    super(FormsV2BasePath, FormsV2ApiConfiguration);
  }
}
