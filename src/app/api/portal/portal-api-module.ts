import { type ModuleWithProviders, NgModule } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { ApiModule } from '../../base/api/api-module';
import { PortalApiConfiguration } from './portal-client';

/** Tells the clients of the patient portal where to find it. */
@NgModule()
export class PortalApiModule extends ApiModule {
  static forRoot(configuration: () => ApiConfiguration): ModuleWithProviders<PortalApiModule> {
    return { ngModule: PortalApiModule, providers: [{ provide: PortalApiConfiguration, useFactory: configuration }] };
  }
}
