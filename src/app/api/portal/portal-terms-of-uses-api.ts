/*
 * Describes reading the terms of use for a user and recording that they were accepted; both go by
 * user id, not patient uid.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path } from '../../base/api/rest-client';
import { PortalClient } from './portal-client';
import type { AcceptTermsOfUseRequest, TermsOfUseDto } from './terms-of-use';

@Injectable({ providedIn: 'root' })
export class PortalTermsOfUsesApi extends PortalClient {
  readonly v1UsersUserIdTermsOfUsesGet = this.operation('GET /v1/users/{userId}/terms-of-uses', json<TermsOfUseDto>(), path('userId'));
  /**
   * The body's `termsOfUseUid` says which terms are accepted.
   */
  readonly v1UsersUserIdTermsOfUsesPost = this.operation('POST /v1/users/{userId}/terms-of-uses', noAccept(), path('userId'), body<AcceptTermsOfUseRequest>());
}
