/*
 * Declares the calls that list, save, match, initial, complete and print lab requests. The GETs
 * that need a key take it from the path, while the POSTs that act on an existing request take
 * requestId from the query.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, noAccept, path, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyPendingLabRequestsApi extends LegacyClient {
  readonly pendingLabRequestsComplete = this.operation('POST /api/labs/complete', noAccept(), required(query('requestId')), apiVersion);
  /**
   * Has its own route beside the plain pending-requests list, and like that list it takes no input
   * besides apiVersion.
   */
  readonly pendingLabRequestsFetchRemoteLabs = this.operation('GET /api/labs/pending-requests-refresh-remote-source', json(), apiVersion);
  readonly pendingLabRequestsGetHistory = this.operation('GET /api/labs/{requestId}/history', json(), path('requestId'), apiVersion);
  /**
   * The key is a resultId even though the segment before it says patient, so a patient id does not
   * belong here.
   */
  readonly pendingLabRequestsGetPatient = this.operation('GET /api/labs/patient/{resultId}', json(), path('resultId'), apiVersion);
  readonly pendingLabRequestsGetPendingLabRequests = this.operation('GET /api/labs/pending-requests', json(), apiVersion);
  readonly pendingLabRequestsGetPendingLabRequestsForPatient = this.operation('GET /api/labs/pending-requests/{patientUid}', json(), path('patientUid'), apiVersion);
  /**
   * Both flags are required along with requestId, so a caller has to state them even when they are
   * false. Reactivating takes the same three values and differs in its route.
   */
  readonly pendingLabRequestsInactivate = this.operation('POST /api/labs/inactivate', noAccept(), required(query('requestId')), required(query('isElab')), required(query('isResult')), apiVersion);
  /**
   * patientUid fills the placeholder and requestId follows in the query string.
   */
  readonly pendingLabRequestsInitial = this.operation('POST /api/labs/pending-requests/{patientUid}/initial', json(), path('patientUid'), required(query('requestId')), apiVersion);
  readonly pendingLabRequestsMatchPatient = this.operation('POST /api/labs/match-patient', json(), required(query('requestId')), required(query('patientRid')), apiVersion);
  readonly pendingLabRequestsPrint = this.operation('GET /api/labs/Print/{requestId}', json(), path('requestId'), apiVersion);
  readonly pendingLabRequestsReactivate = this.operation('POST /api/labs/reactivate', noAccept(), required(query('requestId')), required(query('isElab')), required(query('isResult')), apiVersion);
  /**
   * Shares /api/labs/pending-requests with the list call, so the verb alone tells saving from
   * listing.
   */
  readonly pendingLabRequestsSave = this.operation('POST /api/labs/pending-requests', json(), required(body('requestAndReminder')), apiVersion);
  readonly pendingLabRequestsViewResult = this.operation('POST /api/labs/view-result', json(), required(query('requestId')), apiVersion);
}
