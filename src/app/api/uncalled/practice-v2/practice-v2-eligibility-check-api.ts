/*
 * Declares V2 eligibility check calls: a PUT that submits a check in its body, and two history
 * reads.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, path } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2EligibilityCheckApi extends PracticeV2Client {
  readonly v2EligibilityCheckPatientUidHistoryGet = this.operation('GET /v2/eligibility-check/{patientUid}/history', json(), path('patientUid'), clientId);
  /**
   * Prospects have their own uid and an extra /prospects segment, so a patient uid belongs in the
   * call above.
   */
  readonly v2EligibilityCheckProspectUidHistoryProspectsGet = this.operation('GET /v2/eligibility-check/{prospectUid}/history/prospects', json(), path('prospectUid'), clientId);
  readonly v2EligibilityCheckPut = this.operation('PUT /v2/eligibility-check', json(), body(), clientId);
}
