import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { RestClient } from '../../base/api/rest-client';

export const PortalApiConfiguration = new InjectionToken<ApiConfiguration>('PortalApiConfiguration');
/** Wins over the configuration's. */
export const PortalBasePath = new InjectionToken<string>('PortalBasePath');

/** The clients of the patient portal. */
export abstract class PortalClient extends RestClient {
  constructor() {
    super(PortalBasePath, PortalApiConfiguration);
  }
}
