/*
 * Declares the practice service's requests for waitlist reasons as fields that hold functions. A
 * caller passes the arguments in the order in which the parameters are listed.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2WaitlistReasonsApi extends PracticeV2Client {
  readonly v2WaitlistReasonsGet = this.operation('GET /v2/waitlist-reasons', json());
  /**
   * Takes the body before the client id, and sends no Accept header.
   */
  readonly v2WaitlistReasonsPut = this.operation('PUT /v2/waitlist-reasons', noAccept(), body(), clientId);
  readonly v2WaitlistReasonsWaitlistReasonIdHistoryGet = this.operation('GET /v2/waitlist-reasons/{waitlistReasonId}/history', json(), path('waitlistReasonId'));
}
