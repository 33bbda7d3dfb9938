import { Injectable } from '@angular/core';
import { clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeErxApi extends PracticeV1Client {
  readonly v1ErxManageAllergiesPatientUidUrlGet = this.operation('GET /v1/erx/manage-allergies/{patientUid}/url', json(), path('patientUid'), clientId);
  readonly v1ErxManageMedicationsPatientUidUrlGet = this.operation('GET /v1/erx/manage-medications/{patientUid}/url', json(), path('patientUid'), clientId);
  readonly v1ErxPatientsPatientUidUrlGet = this.operation('GET /v1/erx/patients/{patientUid}/url', json(), path('patientUid'), clientId);
  readonly v1ErxSyncMedsAllergiesPatientUidPost = this.operation('POST /v1/erx/sync-meds-allergies/{patientUid}', noAccept(), path('patientUid'), clientId);
}
