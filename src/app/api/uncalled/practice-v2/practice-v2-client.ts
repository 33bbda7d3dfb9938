/*
 * Ties the V2 API classes to their own pair of injection tokens, separate from V1, so the two
 * versions can be configured independently.
 */
import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../../base/api/api-configuration';
import { TokenClient } from '../../../base/api/token-client';

export const PracticeV2ApiConfiguration = new InjectionToken<ApiConfiguration>('PracticeV2ApiConfiguration');
/** Replaces the configuration's `basePath`. */
export const PracticeV2BasePath = new InjectionToken<string>('PracticeV2BasePath');

/**
 * Concrete classes inherit this constructor and need none of their own.
 */
export abstract class PracticeV2Client extends TokenClient {
  constructor() {
    super(PracticeV2BasePath, PracticeV2ApiConfiguration);
  }
}
