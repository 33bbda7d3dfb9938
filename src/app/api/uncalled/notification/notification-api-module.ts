/*
 * Binds the notification configuration token to a factory that the importing application hands to
 * forRoot.
 */
import { type ModuleWithProviders, NgModule } from '@angular/core';
import type { ApiConfiguration } from '../../../base/api/api-configuration';
import { ApiModule } from '../../../base/api/api-module';
import { NotificationApiConfiguration } from './notification-client';

/** Tells the clients of the notification service where to find it. */
@NgModule()
export class NotificationApiModule extends ApiModule {
  static forRoot(configuration: () => ApiConfiguration): ModuleWithProviders<NotificationApiModule> {
    // With useFactory the injector runs configuration when the token is first resolved, not while
    // forRoot builds the provider list.
    return { ngModule: NotificationApiModule, providers: [{ provide: NotificationApiConfiguration, useFactory: configuration }] };
  }
}
