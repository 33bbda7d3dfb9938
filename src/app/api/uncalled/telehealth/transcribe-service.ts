/*
 * Declares the requests that steer the transcription of a session; each needs nothing but the
 * session id. Starting and resuming are POST requests, pausing and stopping are PUT requests, so
 * the verb can't be guessed from one to the next.
 */
import { Injectable } from '@angular/core';
import { json, noAccept, path } from '../../../base/api/rest-client';
import { TelehealthClient } from '../../telehealth/telehealth-client';

@Injectable({ providedIn: 'root' })
export class TranscribeService extends TelehealthClient {
  readonly v1SessionsSessionIdTranscribePost = this.operation('POST /v1/sessions/{sessionId}/transcribe', noAccept(), path('sessionId'));
  readonly v1SessionsSessionIdTranscribePausePut = this.operation('PUT /v1/sessions/{sessionId}/transcribe/pause', noAccept(), path('sessionId'));
  readonly v1SessionsSessionIdTranscribeResumePost = this.operation('POST /v1/sessions/{sessionId}/transcribe/resume', noAccept(), path('sessionId'));
  /**
   * Asks for JSON, while the requests that change the transcription send no Accept header.
   */
  readonly v1SessionsSessionIdTranscribeStatusGet = this.operation('GET /v1/sessions/{sessionId}/transcribe/status', json(), path('sessionId'));
  readonly v1SessionsSessionIdTranscribeStopPut = this.operation('PUT /v1/sessions/{sessionId}/transcribe/stop', noAccept(), path('sessionId'));
}
