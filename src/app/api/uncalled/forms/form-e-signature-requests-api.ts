/*
 * Covers the search, creation, progress and audit of e-signature requests. The reads and the
 * creating POST declare a JSON answer; every PUT uses `noAccept`. Changes other than the plain
 * update have subroutes of their own, such as `cancel` or `signers`.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path, query, type Value } from '../../../base/api/rest-client';
import { FormsClient } from '../../forms/forms-client';

@Injectable({ providedIn: 'root' })
export class FormESignatureRequestsApi extends FormsClient {
  /**
   * The path names no request, so the body alone can tell what is meant.
   */
  readonly v1ESignatureRequestsEventsDocumentsPut = this.operation('PUT /v1/e-signature-requests/events/documents', noAccept(), body());
  /**
   * `Statuses` takes a list, so one call can ask for several at once.
   */
  readonly v1ESignatureRequestsGet = this.operation('GET /v1/e-signature-requests', json(), query('PracticeUserId'), query<Value[]>('Statuses'), query('StartDate'), query('EndDate'));
  readonly v1ESignatureRequestsIdAuditGet = this.operation('GET /v1/e-signature-requests/{id}/audit', json(), path('id'));
  readonly v1ESignatureRequestsIdCancelPut = this.operation('PUT /v1/e-signature-requests/{id}/cancel', noAccept(), path('id'));
  readonly v1ESignatureRequestsIdGet = this.operation('GET /v1/e-signature-requests/{id}', json(), path('id'));
  readonly v1ESignatureRequestsIdPut = this.operation('PUT /v1/e-signature-requests/{id}', noAccept(), path('id'), body());
  /**
   * Takes only the id and no body, as `cancel` does.
   */
  readonly v1ESignatureRequestsIdRemindersPut = this.operation('PUT /v1/e-signature-requests/{id}/reminders', noAccept(), path('id'));
  readonly v1ESignatureRequestsIdSignersPut = this.operation('PUT /v1/e-signature-requests/{id}/signers', noAccept(), path('id'), body());
  /**
   * Keyed by patient rather than by request id.
   */
  readonly v1ESignatureRequestsPatientsPatientUidAutomatedPut = this.operation('PUT /v1/e-signature-requests/patients/{patientUid}/automated', noAccept(), path('patientUid'), body());
  readonly v1ESignatureRequestsPost = this.operation('POST /v1/e-signature-requests', json(), body());
  /**
   * Takes the same four filters as `v1ESignatureRequestsGet`, on a route of its own.
   */
  readonly v1ESignatureRequestsStatusGet = this.operation('GET /v1/e-signature-requests/status', json(), query('PracticeUserId'), query<Value[]>('Statuses'), query('StartDate'), query('EndDate'));
}
