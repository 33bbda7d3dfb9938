/*
 * Turns the application's settings into the configuration that the secure messaging clients
 * inject. `forRoot` provides the settings under one token and derives the API configuration from
 * them under another.
 */
import { inject, InjectionToken, type ModuleWithProviders, NgModule } from '@angular/core';
import { ApiConfiguration } from '../../base/api/api-configuration';
import { ApiModule } from '../../base/api/api-module';
import { SecureMessagingApiConfiguration } from './secure-messaging-client';

export interface SecureMessagingConfig {
  readonly SECURE_MESSAGING_API_BASE: string;
}

export const SECURE_MESSAGING_CONFIG = new InjectionToken<SecureMessagingConfig>('SECURE_MESSAGING_CONFIG');

/** Tells the clients of secure messaging where to find it. */
@NgModule()
export class SecureMessagingModule extends ApiModule {
  static forRoot(config: SecureMessagingConfig): ModuleWithProviders<SecureMessagingModule> {
    return {
      ngModule: SecureMessagingModule,
      providers: [
        { provide: SECURE_MESSAGING_CONFIG, useValue: config },
        {
          provide: SecureMessagingApiConfiguration,
          // Reads the base address through the token, not from `config`, so that overriding
          // `SECURE_MESSAGING_CONFIG` changes it here too. `inject` is allowed because Angular
          // runs factories in an injection context.
          useFactory: () =>
            new ApiConfiguration({
              basePath: inject(SECURE_MESSAGING_CONFIG).SECURE_MESSAGING_API_BASE,
              withCredentials: false,
            }),
        },
      ],
    };
  }
}
