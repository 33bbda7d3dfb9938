/*
 * Holds the tokens that configure secure messaging and the base class of its clients, which
 * extends `RestClient` directly, not `TokenClient` as the scheduler cache does.
 */
import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { RestClient } from '../../base/api/rest-client';

export const SecureMessagingApiConfiguration = new InjectionToken<ApiConfiguration>('SecureMessagingApiConfiguration');
/** Replaces the configuration's `basePath`. */
export const SecureMessagingBasePath = new InjectionToken<string>('SecureMessagingBasePath');

export abstract class SecureMessagingClient extends RestClient {
  constructor() {
    super(SecureMessagingBasePath, SecureMessagingApiConfiguration);
  }
}
