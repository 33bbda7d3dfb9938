/*
 * Declares four calls that obtain tokens: a plain GET, and POSTs for an app user, for a set of
 * mailboxes and for a token pair.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyTokenApi extends LegacyClient {
  readonly tokenGet = this.operation('GET /api/token', json(), apiVersion);
  readonly tokenGetForAppUser = this.operation('POST /api/token/get-for-app-user', json(), required(body('user')), apiVersion);
  readonly tokenGetForSecureMessagingHub = this.operation('POST /api/token/get-for-secure-messaging-hub', json(), required(body('mailboxIds')), apiVersion);
  /**
   * A POST without a body; generateForHeader is optional, so it can be left out.
   */
  readonly tokenGetTokenPair = this.operation('POST /api/token/get-token-pair', json(), apiVersion, query('generateForHeader'));
}
