import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../../base/api/api-configuration';
import { RestClient } from '../../../base/api/rest-client';

export const NotificationApiConfiguration = new InjectionToken<ApiConfiguration>('NotificationApiConfiguration');
/** Wins over the configuration's. */
export const NotificationBasePath = new InjectionToken<string>('NotificationBasePath');

/** The clients of the notification service. */
export abstract class NotificationClient extends RestClient {
  constructor() {
    super(NotificationBasePath, NotificationApiConfiguration);
  }
}
