import { type ModuleWithProviders, NgModule } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { ApiModule } from '../../base/api/api-module';
import { FormsV2ApiConfiguration } from './forms-v2-client';

/** Tells the clients of the form service's second version where to find it. */
@NgModule()
export class FormsV2ApiModule extends ApiModule {
  static forRoot(configuration: () => ApiConfiguration): ModuleWithProviders<FormsV2ApiModule> {
    return { ngModule: FormsV2ApiModule, providers: [{ provide: FormsV2ApiConfiguration, useFactory: configuration }] };
  }
}
