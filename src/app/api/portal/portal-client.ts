import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { RestClient } from '../../base/api/rest-client';

export const PortalApiConfiguration = new InjectionToken<ApiConfiguration>('PortalApiConfiguration');
/** Replaces the configuration's `basePath`. */
export const PortalBasePath = new InjectionToken<string>('PortalBasePath');

export abstract class PortalClient extends RestClient {
  constructor() {
    super(PortalBasePath, PortalApiConfiguration);
  }
}
