/*
 * Defines the two injection tokens and the base class through which the notification clients get
 * their address.
 */
import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../../base/api/api-configuration';
import { RestClient } from '../../../base/api/rest-client';

/**
 * The string is a label for diagnostics; the token object is the key, so providers and consumers
 * need this same constant.
 */
export const NotificationApiConfiguration = new InjectionToken<ApiConfiguration>('NotificationApiConfiguration');
/** Replaces the configuration's `basePath`. */
export const NotificationBasePath = new InjectionToken<string>('NotificationBasePath');

export abstract class NotificationClient extends RestClient {
  constructor() {
    super(NotificationBasePath, NotificationApiConfiguration);
  }
}
