/*
 * Common base of the telehealth clients, which passes their two tokens to `RestClient`, so that
 * subclasses need no constructor.
 */
import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../base/api/api-configuration';
import { RestClient } from '../../base/api/rest-client';

export const TelehealthApiConfiguration = new InjectionToken<ApiConfiguration>('TelehealthApiConfiguration');
/** Replaces the configuration's `basePath`. */
export const TelehealthBasePath = new InjectionToken<string>('TelehealthBasePath');

export abstract class TelehealthClient extends RestClient {
  /**
   * Runs before the field initializers of subclasses, so the base is set up when they call
   * `this.operation`.
   */
  constructor() {
    super(TelehealthBasePath, TelehealthApiConfiguration);
  }
}
