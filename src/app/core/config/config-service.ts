import { inject, Injectable } from '@angular/core';
import { type AppEnvironment, EnvironmentToken } from './environment';
import type { RuntimeConfig } from './runtime-config';

export type MergedConfig = Omit<AppEnvironment, keyof RuntimeConfig> & RuntimeConfig;

/** The built-in settings, overridden key by key by runtime-config.js. Records are replaced as a whole. */
@Injectable({ providedIn: 'root' })
export class ConfigService {
  readonly config: MergedConfig = { ...inject(EnvironmentToken), ...window.tarnelRuntimeConfig };
  readonly featureFlags = this.config.featureFlags ?? {};

  /** @uncalled */
  getConfig(): MergedConfig {
    return this.config;
  }
}
