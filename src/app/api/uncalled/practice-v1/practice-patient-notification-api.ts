import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticePatientNotificationApi extends PracticeV1Client {
  readonly v1PatientNotificationGet = this.operation('GET /v1/patient-notification', json(), clientId);
  readonly v1PatientNotificationPost = this.operation('POST /v1/patient-notification', json(), body(), clientId);
  readonly v1PatientNotificationPut = this.operation('PUT /v1/patient-notification', noAccept(), body(), clientId);
  readonly v1PatientNotificationUidHistoryGet = this.operation('GET /v1/patient-notification/{uid}/history', json(), path('uid'), clientId);
}
