import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { RestClient } from '../../base/api/rest-client';

export const SecureMessagingApiConfiguration = new InjectionToken<ApiConfiguration>('SecureMessagingApiConfiguration');
/** Wins over the configuration's. */
export const SecureMessagingBasePath = new InjectionToken<string>('SecureMessagingBasePath');

/** The clients of secure messaging. */
export abstract class SecureMessagingClient extends RestClient {
  constructor() {
    super(SecureMessagingBasePath, SecureMessagingApiConfiguration);
  }
}
