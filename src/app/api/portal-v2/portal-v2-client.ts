import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { RestClient } from '../../base/api/rest-client';

export const PortalV2ApiConfiguration = new InjectionToken<ApiConfiguration>('PortalV2ApiConfiguration');
/** Replaces the configuration's `basePath`. */
export const PortalV2BasePath = new InjectionToken<string>('PortalV2BasePath');

export abstract class PortalV2Client extends RestClient {
  constructor() {
    super(PortalV2BasePath, PortalV2ApiConfiguration);
  }
}
