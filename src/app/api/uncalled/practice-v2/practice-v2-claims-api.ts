/*
 * Declares two V2 claim calls under a patient: one creates a claim and expects JSON, the other
 * posts a billing status change for an existing claim with noAccept().
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2ClaimsApi extends PracticeV2Client {
  readonly v2PatientPatientUidClaimsClaimIdUpdateClaimBillingStatusPost = this.operation('POST /v2/patient/{patientUid}/claims/{claimId}/update-claim-billing-status', noAccept(), path('patientUid'), path('claimId'), body(), clientId);
  readonly v2PatientPatientUidClaimsPost = this.operation('POST /v2/patient/{patientUid}/claims', json(), path('patientUid'), body(), clientId);
}
