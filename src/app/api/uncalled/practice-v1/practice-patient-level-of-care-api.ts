import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticePatientLevelOfCareApi extends PracticeV1Client {
  readonly v1PatientLevelOfCareGet = this.operation('GET /v1/patient-level-of-care', json(), query('patientUid'), clientId);
  readonly v1PatientLevelOfCarePatientUidActiveGet = this.operation('GET /v1/patient-level-of-care/{patientUid}/active', json(), path('patientUid'), query('dateOfService'), clientId);
  readonly v1PatientLevelOfCarePost = this.operation('POST /v1/patient-level-of-care', noAccept(), body(), clientId);
}
