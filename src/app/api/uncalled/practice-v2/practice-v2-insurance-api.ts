/*
 * Declares the V2 calls for one patient's insurance: reading, adding and reordering policies,
 * checking for duplicates and charges, and updating claims or charges after a change. They all
 * take patientUid in the path; calls about a single policy add its id as a further segment. Calls
 * that only apply a change use noAccept().
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2InsuranceApi extends PracticeV2Client {
  readonly v2PatientsPatientUidInsuranceCopaySourceGet = this.operation('GET /v2/patients/{patientUid}/insurance/copay-source', json(), path('patientUid'), clientId);
  readonly v2PatientsPatientUidInsuranceGet = this.operation('GET /v2/patients/{patientUid}/insurance', json(), path('patientUid'), clientId);
  /**
   * A lookup despite the POST verb: the candidate details go in the body and the result comes back
   * as JSON.
   */
  readonly v2PatientsPatientUidInsuranceGetDuplicatesPost = this.operation('POST /v2/patients/{patientUid}/insurance/get-duplicates', json(), path('patientUid'), body(), clientId);
  readonly v2PatientsPatientUidInsuranceHasChargesGet = this.operation('GET /v2/patients/{patientUid}/insurance/has-charges', json(), path('patientUid'), clientId);
  /**
   * The policy id is listed before patientUid here, the reverse of the URL order and of the
   * neighbouring calls.
   */
  readonly v2PatientsPatientUidInsuranceIdHistoryGet = this.operation('GET /v2/patients/{patientUid}/insurance/{id}/history', json(), path('id'), path('patientUid'), clientId);
  readonly v2PatientsPatientUidInsurancePatientInsuranceIdClaimsGet = this.operation('GET /v2/patients/{patientUid}/insurance/{patientInsuranceId}/claims', json(), path('patientUid'), path('patientInsuranceId'), clientId);
  /**
   * The claim is named in the query string and no body is declared, so the new responsibility type
   * cannot be passed from here.
   */
  readonly v2PatientsPatientUidInsurancePatientInsuranceIdUpdateClaimPatientResponsibilityTypePost = this.operation('POST /v2/patients/{patientUid}/insurance/{patientInsuranceId}/update-claim-patient-responsibility-type', noAccept(), path('patientUid'), path('patientInsuranceId'), query('claimId'), clientId);
  readonly v2PatientsPatientUidInsurancePost = this.operation('POST /v2/patients/{patientUid}/insurance', json(), path('patientUid'), body(), clientId);
  /**
   * The new order travels in the body, as no policy id is in the path.
   */
  readonly v2PatientsPatientUidInsuranceReorderPost = this.operation('POST /v2/patients/{patientUid}/insurance/reorder', noAccept(), path('patientUid'), body(), clientId);
  readonly v2PatientsPatientUidInsuranceUpdateBillingChargesAfterAuthorizationUpdatePost = this.operation('POST /v2/patients/{patientUid}/insurance/update-billing-charges-after-authorization-update', noAccept(), path('patientUid'), body(), clientId);
}
