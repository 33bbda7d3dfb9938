import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../../base/api/api-configuration';
import { RestClient } from '../../../base/api/rest-client';

export const LegacyApiConfiguration = new InjectionToken<ApiConfiguration>('LegacyApiConfiguration');
/** Replaces the configuration's `basePath`. */
export const LegacyBasePath = new InjectionToken<string>('LegacyBasePath');

/** The clients of the legacy practice API. */
export abstract class LegacyClient extends RestClient {
  constructor() {
    super(LegacyBasePath, LegacyApiConfiguration, 'http://localhost:5000');
  }

  /** The legacy services take no Authorization header from the client. */
  protected override authorization(): undefined {
    return undefined;
  }
}
