import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { TokenClient } from '../../base/api/token-client';

export const SchedulerCacheApiConfiguration = new InjectionToken<ApiConfiguration>('SchedulerCacheApiConfiguration');
/** Wins over the configuration's. */
export const SchedulerCacheBasePath = new InjectionToken<string>('SchedulerCacheBasePath');

/** The clients of the scheduler cache. */
export abstract class SchedulerCacheClient extends TokenClient {
  constructor() {
    super(SchedulerCacheBasePath, SchedulerCacheApiConfiguration);
  }
}
