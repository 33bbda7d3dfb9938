/*
 * Declares the V2 autopay calls: list and create at the root, and the rest keyed by patient uid,
 * since no separate plan id appears in any URL. Pausing, unpausing and clearing a card failure are
 * PUTs of their own, apart from the general update.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2AutopayApi extends PracticeV2Client {
  readonly v2AutopayGet = this.operation('GET /v2/autopay', json(), clientId);
  readonly v2AutopayPatientUidAutopayPlanLiteGet = this.operation('GET /v2/autopay/{patientUid}/autopay-plan-lite', json(), path('patientUid'), clientId);
  /**
   * No body is declared, so a caller cannot pass an amount here; the patient uid is the only input
   * besides the client id.
   */
  readonly v2AutopayPatientUidChargePost = this.operation('POST /v2/autopay/{patientUid}/charge', json(), path('patientUid'), clientId);
  readonly v2AutopayPatientUidClearCardFailureStatusPut = this.operation('PUT /v2/autopay/{patientUid}/clear-card-failure-status', noAccept(), path('patientUid'), clientId);
  readonly v2AutopayPatientUidDelete = this.operation('DELETE /v2/autopay/{patientUid}', json(), path('patientUid'), clientId);
  readonly v2AutopayPatientUidGet = this.operation('GET /v2/autopay/{patientUid}', json(), path('patientUid'), clientId);
  readonly v2AutopayPatientUidHistoryGet = this.operation('GET /v2/autopay/{patientUid}/history', json(), path('patientUid'), clientId);
  readonly v2AutopayPatientUidJobsGet = this.operation('GET /v2/autopay/{patientUid}/jobs', json(), path('patientUid'), clientId);
  readonly v2AutopayPatientUidPausePut = this.operation('PUT /v2/autopay/{patientUid}/pause', noAccept(), path('patientUid'), clientId);
  /**
   * Unlike the pause and unpause PUTs, this one carries a body and expects JSON back.
   */
  readonly v2AutopayPatientUidPut = this.operation('PUT /v2/autopay/{patientUid}', json(), path('patientUid'), body(), clientId);
  readonly v2AutopayPatientUidUnpausePut = this.operation('PUT /v2/autopay/{patientUid}/unpause', noAccept(), path('patientUid'), clientId);
  /**
   * The URL names no patient, unlike the PUT above.
   */
  readonly v2AutopayPost = this.operation('POST /v2/autopay', json(), body(), clientId);
}
