/*
 * Declares V2 calls that list, read and create authorizations. They all sit below a patient in the
 * URL, so a patient uid is needed even when the authorization uid is known.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, path } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2AuthorizationsApi extends PracticeV2Client {
  readonly v2PatientsPatientUidAuthorizationsAuthorizationUidGet = this.operation('GET /v2/patients/{patientUid}/authorizations/{authorizationUid}', json(), path('patientUid'), path('authorizationUid'), clientId);
  readonly v2PatientsPatientUidAuthorizationsGet = this.operation('GET /v2/patients/{patientUid}/authorizations', json(), path('patientUid'), clientId);
  /**
   * Posts to the same URL the list is read from; only the verb and the body differ.
   */
  readonly v2PatientsPatientUidAuthorizationsPost = this.operation('POST /v2/patients/{patientUid}/authorizations', json(), path('patientUid'), body(), clientId);
}
