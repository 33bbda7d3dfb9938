import { type ModuleWithProviders, NgModule } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { ApiModule } from '../../base/api/api-module';
import { PortalV2ApiConfiguration } from './portal-v2-client';

/** Tells the clients of the patient portal's second version where to find it. */
@NgModule()
export class PortalV2ApiModule extends ApiModule {
  static forRoot(configuration: () => ApiConfiguration): ModuleWithProviders<PortalV2ApiModule> {
    return { ngModule: PortalV2ApiModule, providers: [{ provide: PortalV2ApiConfiguration, useFactory: configuration }] };
  }
}
