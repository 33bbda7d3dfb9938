/*
 * Declares a read and an update for note tracking on one URL.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeClinicalNotesTrackingApi extends PracticeV1Client {
  readonly v1ClinicalNotesTrackingGet = this.operation('GET /v1/clinical-notes/tracking', json(), query('appointmentUid'), clientId);
  /**
   * The appointment is a query value on the GET but not here, so it must come from the body.
   */
  readonly v1ClinicalNotesTrackingPut = this.operation('PUT /v1/clinical-notes/tracking', noAccept(), body(), clientId);
}
