/*
 * Supplies the telehealth configuration to Angular's injector, under the token that
 * `TelehealthClient` hands to its base class.
 */
import { type ModuleWithProviders, NgModule } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { ApiModule } from '../../base/api/api-module';
import { TelehealthApiConfiguration } from './telehealth-client';

/** Tells the clients of the telehealth service where to find it. */
@NgModule()
export class TelehealthApiModule extends ApiModule {
  /**
   * With `useFactory`, `configuration` runs when the token is first injected, not when `forRoot`
   * is called.
   */
  static forRoot(configuration: () => ApiConfiguration): ModuleWithProviders<TelehealthApiModule> {
    return { ngModule: TelehealthApiModule, providers: [{ provide: TelehealthApiConfiguration, useFactory: configuration }] };
  }
}
