/*
 * Lets the application supply the scheduler cache's configuration through `forRoot`.
 */
import { type ModuleWithProviders, NgModule } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { ApiModule } from '../../base/api/api-module';
import { SchedulerCacheApiConfiguration } from './scheduler-cache-client';

/** Tells the clients of the scheduler cache where to find it. */
@NgModule()
export class SchedulerCacheApiModule extends ApiModule {
  static forRoot(configuration: () => ApiConfiguration): ModuleWithProviders<SchedulerCacheApiModule> {
    // The function is handed over uncalled: Angular runs it when the token is first injected, so
    // it may itself use `inject`.
    return { ngModule: SchedulerCacheApiModule, providers: [{ provide: SchedulerCacheApiConfiguration, useFactory: configuration }] };
  }
}
