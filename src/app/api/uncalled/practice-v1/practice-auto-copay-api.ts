/*
 * Declares the automatic copay operations, each with `clientId`. Lookups filter by `PatientId` in
 * the query, while changes to one patient's enrolment use `patientUid` in the path.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeAutoCopayApi extends PracticeV1Client {
  readonly v1AutoCopayBatchPost = this.operation('POST /v1/autoCopay/batch', noAccept(), body(), clientId);
  readonly v1AutoCopayCardEnrollmentGet = this.operation('GET /v1/autoCopay/card-enrollment', json(), query('PatientId'), clientId);
  readonly v1AutoCopayCopayCardPost = this.operation('POST /v1/autoCopay/copay-card', json(), body(), clientId);
  readonly v1AutoCopayGet = this.operation('GET /v1/autoCopay', json(), query('PatientId'), clientId);
  /**
   * `{id}` stands where the PUT and DELETE below have `{patientUid}`, so the same URL shape takes
   * differently named identifiers.
   */
  readonly v1AutoCopayIdGet = this.operation('GET /v1/autoCopay/{id}', json(), path('id'), clientId);
  /**
   * Has no body; the patient in the path is the whole input.
   */
  readonly v1AutoCopayPatientUidClearFailurePut = this.operation('PUT /v1/autoCopay/{patientUid}/clear-failure', noAccept(), path('patientUid'), clientId);
  readonly v1AutoCopayPatientUidDelete = this.operation('DELETE /v1/autoCopay/{patientUid}', noAccept(), path('patientUid'), clientId);
  /**
   * Also declared without a body, although it is a PUT.
   */
  readonly v1AutoCopayPatientUidPut = this.operation('PUT /v1/autoCopay/{patientUid}', noAccept(), path('patientUid'), clientId);
  readonly v1AutoCopayPost = this.operation('POST /v1/autoCopay', json(), body(), clientId);
}
