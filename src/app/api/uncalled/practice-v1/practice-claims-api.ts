/*
 * Declares reads and updates for a patient's claims. Nearly all routes combine `patientUid` with
 * `claimId`; the balance summary needs the patient alone. The PUTs and the insurance update POST
 * use `noAccept()`, while the remaining operations return JSON.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeClaimsApi extends PracticeV1Client {
  /**
   * Note the singular `/patient/` segment. With `patientUid` `p1` and `claimId` `7`, the path is
   * `/v1/patient/p1/claims/7/authorizations`.
   */
  readonly v1PatientPatientUidClaimsClaimIdAuthorizationsGet = this.operation('GET /v1/patient/{patientUid}/claims/{claimId}/authorizations', json(), path('patientUid'), path('claimId'), clientId);
  /**
   * A POST that returns JSON, so the caller can supply input in the body and get balances back.
   */
  readonly v1PatientPatientUidClaimsClaimIdBalancesPost = this.operation('POST /v1/patient/{patientUid}/claims/{claimId}/balances', json(), path('patientUid'), path('claimId'), body(), clientId);
  readonly v1PatientPatientUidClaimsClaimIdBillingHistoryGet = this.operation('GET /v1/patient/{patientUid}/claims/{claimId}/billing-history', json(), path('patientUid'), path('claimId'), clientId);
  readonly v1PatientPatientUidClaimsClaimIdClinicalNotesGet = this.operation('GET /v1/patient/{patientUid}/claims/{claimId}/clinical-notes', json(), path('patientUid'), path('claimId'), clientId);
  readonly v1PatientPatientUidClaimsClaimIdCopayForInsurancePost = this.operation('POST /v1/patient/{patientUid}/claims/{claimId}/copay-for-insurance', json(), path('patientUid'), path('claimId'), body(), clientId);
  /**
   * Not the same route as `update-claim-insurance` below, which is a POST; both take a body.
   */
  readonly v1PatientPatientUidClaimsClaimIdEditInsurancePut = this.operation('PUT /v1/patient/{patientUid}/claims/{claimId}/edit-insurance', noAccept(), path('patientUid'), path('claimId'), body(), clientId);
  readonly v1PatientPatientUidClaimsClaimIdGet = this.operation('GET /v1/patient/{patientUid}/claims/{claimId}', json(), path('patientUid'), path('claimId'), clientId);
  readonly v1PatientPatientUidClaimsClaimIdHistoryGet = this.operation('GET /v1/patient/{patientUid}/claims/{claimId}/history', json(), path('patientUid'), path('claimId'), clientId);
  /**
   * Shares its URL with the claim GET but returns no declared JSON, so a fresh read is needed to
   * see the result.
   */
  readonly v1PatientPatientUidClaimsClaimIdPut = this.operation('PUT /v1/patient/{patientUid}/claims/{claimId}', noAccept(), path('patientUid'), path('claimId'), body(), clientId);
  readonly v1PatientPatientUidClaimsClaimIdSummaryGet = this.operation('GET /v1/patient/{patientUid}/claims/{claimId}/summary', json(), path('patientUid'), path('claimId'), clientId);
  /**
   * Differs from `copay-for-insurance` above in its route only; both take the same kinds of input.
   */
  readonly v1PatientPatientUidClaimsClaimIdTotalCopayPost = this.operation('POST /v1/patient/{patientUid}/claims/{claimId}/total-copay', json(), path('patientUid'), path('claimId'), body(), clientId);
  readonly v1PatientPatientUidClaimsClaimIdUpdateClaimInsurancePost = this.operation('POST /v1/patient/{patientUid}/claims/{claimId}/update-claim-insurance', noAccept(), path('patientUid'), path('claimId'), body(), clientId);
  /**
   * Has no `claimId`, because the summary is per patient and not per claim.
   */
  readonly v1PatientPatientUidPatientBalancesSummaryGet = this.operation('GET /v1/patient/{patientUid}/patient-balances-summary', json(), path('patientUid'), clientId);
}
