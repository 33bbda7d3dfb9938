import { type ModuleWithProviders, NgModule } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { ApiModule } from '../../base/api/api-module';
import { FormsApiConfiguration } from './forms-client';

/** Tells the clients of the form service where to find it. */
@NgModule()
export class FormsApiModule extends ApiModule {
  static forRoot(configuration: () => ApiConfiguration): ModuleWithProviders<FormsApiModule> {
    return { ngModule: FormsApiModule, providers: [{ provide: FormsApiConfiguration, useFactory: configuration }] };
  }
}
