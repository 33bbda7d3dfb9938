import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticePatientTypesApi extends PracticeV1Client {
  readonly v1PatientTypesGet = this.operation('GET /v1/patientTypes', json(), clientId);
  readonly v1PatientTypesPost = this.operation('POST /v1/patientTypes', noAccept(), body(), clientId);
  readonly v1PatientTypesPut = this.operation('PUT /v1/patientTypes', noAccept(), body(), clientId);
  readonly v1PatientTypesUidHistoryGet = this.operation('GET /v1/patientTypes/{uid}/history', json(), path('uid'), clientId);
}
