/*
 * Declares two PUT requests for a telehealth session, each taking the session id first and the
 * body second.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path } from '../../../base/api/rest-client';
import { TelehealthV2Client } from './telehealth-v2-client';

@Injectable({ providedIn: 'root' })
export class SessionsV2Service extends TelehealthV2Client {
  readonly v2SessionsSessionIdInitializePut = this.operation('PUT /v2/sessions/{sessionId}/initialize', json(), path('sessionId'), body());
  /**
   * Sends no Accept header, whereas initializing asks for JSON.
   */
  readonly v2SessionsSessionIdPut = this.operation('PUT /v2/sessions/{sessionId}', noAccept(), path('sessionId'), body());
}
