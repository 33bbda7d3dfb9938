/*
 * Declares a single V2 POST that sends a body to /v2/insurance-claims and expects JSON back.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2InsuranceClaimsApi extends PracticeV2Client {
  readonly v2InsuranceClaimsPost = this.operation('POST /v2/insurance-claims', json(), body(), clientId);
}
