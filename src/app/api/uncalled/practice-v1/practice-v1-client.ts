/*
 * Ties the V1 API classes to one pair of injection tokens, base path and configuration, which the
 * shared constructor hands to TokenClient.
 */
import { InjectionToken } from '@angular/core';
import type { ApiConfiguration } from '../../../base/api/api-configuration';
import { TokenClient } from '../../../base/api/token-client';

export const PracticeV1ApiConfiguration = new InjectionToken<ApiConfiguration>('PracticeV1ApiConfiguration');
/** Replaces the configuration's `basePath`. */
export const PracticeV1BasePath = new InjectionToken<string>('PracticeV1BasePath');

/**
 * Subclass field initializers run after this constructor returns, so they can call operation()
 * directly.
 */
export abstract class PracticeV1Client extends TokenClient {
  constructor() {
    super(PracticeV1BasePath, PracticeV1ApiConfiguration);
  }
}
