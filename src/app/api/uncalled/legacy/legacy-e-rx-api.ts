import { Injectable } from '@angular/core';
import { apiVersion, body, json, path, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyERxApi extends LegacyClient {
  readonly eRxGetManageAllergiesSSoUrl = this.operation('GET /api/erx/manage-allergies/{patientRid}/url', json(), path('patientRid'), apiVersion);
  readonly eRxGetManageMedicationsSSoUrl = this.operation('GET /api/erx/manage-medications/{patientRid}/url', json(), path('patientRid'), apiVersion);
  readonly eRxGetMessagesSSoUrl = this.operation('GET /api/erx/messages/url', json(), apiVersion);
  readonly eRxGetPatientSSoUrl = this.operation('GET /api/erx/patients/{patientRid}/url', json(), path('patientRid'), apiVersion);
  readonly eRxGetReportsSSoUrl = this.operation('GET /api/erx/reports/url', json(), apiVersion);
  readonly eRxSyncMedsAndAllergies = this.operation('POST /api/erx/sync-meds-allergies', json(), required(body('request')), apiVersion);
}
