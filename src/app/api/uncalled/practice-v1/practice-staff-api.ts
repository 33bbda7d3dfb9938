import { Injectable } from '@angular/core';
import { body, clientId, json, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeStaffApi extends PracticeV1Client {
  readonly v1StaffAllGet = this.operation('GET /v1/staff/all', json(), clientId);
  readonly v1StaffAllowedGet = this.operation('GET /v1/staff/allowed', json(), clientId);
  readonly v1StaffGet = this.operation('GET /v1/staff', json(), clientId);
  readonly v1StaffPost = this.operation('POST /v1/staff', json(), body(), clientId);
  readonly v1StaffUserRidGet = this.operation('GET /v1/staff/{userRid}', json(), path('userRid'), clientId);
  readonly v1StaffUserRidHistoryGet = this.operation('GET /v1/staff/{userRid}/history', json(), path('userRid'), clientId);
}
