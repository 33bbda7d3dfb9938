/*
 * Declares a single V2 POST that creates a patient from a body and expects JSON back.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2PatientsApi extends PracticeV2Client {
  readonly v2PatientsPost = this.operation('POST /v2/patients', json(), body(), clientId);
}
