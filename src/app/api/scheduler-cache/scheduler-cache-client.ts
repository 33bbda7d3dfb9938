/*
 * Holds the two tokens that configure the scheduler cache and the base class that passes both to
 * `TokenClient`.
 */
import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { TokenClient } from '../../base/api/token-client';

/**
 * Angular matches tokens by object, not by text, so import this one.
 */
export const SchedulerCacheApiConfiguration = new InjectionToken<ApiConfiguration>('SchedulerCacheApiConfiguration');
/** Replaces the configuration's `basePath`. */
export const SchedulerCacheBasePath = new InjectionToken<string>('SchedulerCacheBasePath');

export abstract class SchedulerCacheClient extends TokenClient {
  constructor() {
    super(SchedulerCacheBasePath, SchedulerCacheApiConfiguration);
  }
}
