import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../../base/api/api-configuration';
import { RestClient } from '../../../base/api/rest-client';

export const LegacyApiConfiguration = new InjectionToken<ApiConfiguration>('LegacyApiConfiguration');
/** Wins over the configuration's. */
export const LegacyBasePath = new InjectionToken<string>('LegacyBasePath');

/** The clients of the legacy practice API. */
export abstract class LegacyClient extends RestClient {
  constructor() {
    super(LegacyBasePath, LegacyApiConfiguration, 'http://localhost:5000');
  }

  /** These services take no authorization from the client. */
  protected override authorization(): undefined {
    return undefined;
  }
}
