/*
 * Declares a single V2 GET for document sessions, bounded by StartDate and EndDate query values
 * whose names are capitalised.
 */
import { Injectable } from '@angular/core';
import { clientId, json, query } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2DocumentSessionsApi extends PracticeV2Client {
  readonly v2DocumentSessionsGet = this.operation('GET /v2/document-sessions', json(), query('StartDate'), query('EndDate'), clientId);
}
