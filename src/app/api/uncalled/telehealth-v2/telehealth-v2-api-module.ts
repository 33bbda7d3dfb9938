import { type ModuleWithProviders, NgModule } from '@angular/core';
import type { ApiConfiguration } from '../../../base/api/api-configuration';
import { ApiModule } from '../../../base/api/api-module';
import { TelehealthV2ApiConfiguration } from './telehealth-v2-client';

/** Tells the clients of the telehealth service's second version where to find it. */
@NgModule()
export class TelehealthV2ApiModule extends ApiModule {
  static forRoot(configuration: () => ApiConfiguration): ModuleWithProviders<TelehealthV2ApiModule> {
    return { ngModule: TelehealthV2ApiModule, providers: [{ provide: TelehealthV2ApiConfiguration, useFactory: configuration }] };
  }
}
