/*
 * Declares the requests that list, create, read, admit to and end telehealth sessions. A session
 * id in the path is required, and a missing one throws at the call.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path, required } from '../../../base/api/rest-client';
import { TelehealthClient } from '../../telehealth/telehealth-client';

@Injectable({ providedIn: 'root' })
export class SessionsService extends TelehealthClient {
  readonly v1SessionsGet = this.operation('GET /v1/sessions', json());
  /**
   * `required` makes a null body throw before anything is sent.
   */
  readonly v1SessionsPost = this.operation('POST /v1/sessions', json(), required(body()));
  /**
   * The body may be null here: the request then goes out with its content type and no body.
   */
  readonly v1SessionsSessionIdAdmitOrDenyPost = this.operation('POST /v1/sessions/{sessionId}/admit-or-deny', noAccept(), path('sessionId'), body());
  readonly v1SessionsSessionIdEndPut = this.operation('PUT /v1/sessions/{sessionId}/end', noAccept(), path('sessionId'), body());
  readonly v1SessionsSessionIdGet = this.operation('GET /v1/sessions/{sessionId}', json(), path('sessionId'));
  readonly v1SessionsSessionIdGuestLinkIdGet = this.operation('GET /v1/sessions/{sessionId}/guest-link-id', json(), path('sessionId'));
}
