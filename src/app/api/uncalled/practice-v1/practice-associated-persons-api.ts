/*
 * Declares search, read, write and history operations for associated persons, each with
 * `clientId`. Reads and saves return JSON, while the two deletes use `noAccept()`. People can be
 * reached by their own id or through the patient they belong to.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeAssociatedPersonsApi extends PracticeV1Client {
  readonly v1AssociatedPersonsAssociatedPersonUidHistoryGet = this.operation('GET /v1/associated-persons/{associatedPersonUid}/history', json(), path('associatedPersonUid'), clientId);
  /**
   * The URL names no person, so the body must say what to delete.
   */
  readonly v1AssociatedPersonsDelete = this.operation('DELETE /v1/associated-persons', noAccept(), body(), clientId);
  /**
   * A search sent as POST so that its criteria can travel in a body.
   */
  readonly v1AssociatedPersonsFindSimilarPost = this.operation('POST /v1/associated-persons/find-similar', json(), body(), clientId);
  readonly v1AssociatedPersonsForPatientPatientUidGet = this.operation('GET /v1/associated-persons/for-patient/{patientUid}', json(), path('patientUid'), clientId);
  /**
   * Addressed by patient and role type, not by person id. For patient `p1` and role `r1` the path
   * is `/v1/associated-persons/for-patient/p1/role-type/r1/primary`.
   */
  readonly v1AssociatedPersonsForPatientPatientUidRoleTypeRoleTypePrimaryDelete = this.operation('DELETE /v1/associated-persons/for-patient/{patientUid}/role-type/{roleType}/primary', noAccept(), path('patientUid'), path('roleType'), clientId);
  readonly v1AssociatedPersonsGet = this.operation('GET /v1/associated-persons', json(), clientId);
  readonly v1AssociatedPersonsIdGet = this.operation('GET /v1/associated-persons/{id}', json(), path('id'), clientId);
  readonly v1AssociatedPersonsPortalStatusesGet = this.operation('GET /v1/associated-persons/portal-statuses', json(), clientId);
  readonly v1AssociatedPersonsPost = this.operation('POST /v1/associated-persons', json(), body(), clientId);
  /**
   * Same URL as the create POST; the person's identity is not in the path.
   */
  readonly v1AssociatedPersonsPut = this.operation('PUT /v1/associated-persons', json(), body(), clientId);
  readonly v1AssociatedPersonsSchemaHintPortalStatusGet = this.operation('GET /v1/associated-persons/schema-hint/portal-status', json(), clientId);
}
