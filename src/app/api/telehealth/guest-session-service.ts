/*
 * Gives guests their calls on a session; all three are keyed by guest and session id and carry a
 * body, and only the PUT declares a JSON answer.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path } from '../../base/api/rest-client';
import type { GuestJoinRequest } from './guest';
import type { JoinSessionResponse } from './join';
import { TelehealthClient } from './telehealth-client';
import type { GuestTranscribeConfirmBody } from './transcription';

@Injectable({ providedIn: 'root' })
export class GuestSessionService extends TelehealthClient {
  /**
   * `sessionId` is listed before `guestId`, the reverse of the route; the names tie each one to
   * its placeholder.
   */
  readonly v1GuestGuestIdSessionsSessionIdPut = this.operation('PUT /v1/guest/{guestId}/sessions/{sessionId}', json<JoinSessionResponse>(), path('sessionId'), path('guestId'), body<GuestJoinRequest>());
  /**
   * Sends the same type of body as the PUT but declares no `JoinSessionResponse`, so it yields no
   * room to enter.
   */
  readonly v1GuestGuestIdSessionsSessionIdRequestPost = this.operation('POST /v1/guest/{guestId}/sessions/{sessionId}/request', noAccept(), path('sessionId'), path('guestId'), body<GuestJoinRequest>());
  readonly v1GuestGuestIdSessionsSessionIdTranscribeConfirmPost = this.operation('POST /v1/guest/{guestId}/sessions/{sessionId}/transcribe/confirm', noAccept(), path('sessionId'), path('guestId'), body<GuestTranscribeConfirmBody>());
}
