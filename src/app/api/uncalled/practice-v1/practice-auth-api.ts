/*
 * Declares sign-in, identity provider and token operations, all answered as JSON. Some take the
 * `clientId` descriptor and others omit it, so check each one before copying its shape.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, query, required, type Value } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeAuthApi extends PracticeV1Client {
  readonly getIdpForCurrentUser = this.operation('GET /v1/auth/my-idp', json(), clientId);
  /**
   * `client_id` is an ordinary query value with the OAuth spelling, separate from the `clientId`
   * descriptor at the end.
   */
  readonly v1AuthExternalLoginGet = this.operation('GET /v1/auth/external/login', json(), query('response_type'), query('client_id'), query('redirect_uri'), clientId);
  readonly v1AuthIdpGet = this.operation('GET /v1/auth/idp', json(), query('email'));
  /**
   * Here the client id is an explicit `required` query value, not the shared descriptor.
   */
  readonly v1AuthRefreshPut = this.operation('PUT /v1/auth/refresh', json(), required(body()), required(query('clientId')));
  readonly v1AuthRefreshTokenPost = this.operation('POST /v1/auth/refresh-token', json(), body());
  readonly v1AuthRevokeAllTokensPost = this.operation('POST /v1/auth/revoke-all-tokens', json(), clientId);
  readonly v1AuthRevokeTokenPost = this.operation('POST /v1/auth/revoke-token', json(), body());
  /**
   * `identifiers` is typed as a list.
   */
  readonly v1AuthSignalrTokenGet = this.operation('GET /v1/auth/signalr-token', json(), query<Value[]>('identifiers'), clientId);
  readonly v1AuthZendeskGet = this.operation('GET /v1/auth/zendesk', json(), query('zendeskSite'), clientId);
}
