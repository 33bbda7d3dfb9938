import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeTaskStatusesApi extends PracticeV1Client {
  readonly v1TaskStatusesGet = this.operation('GET /v1/task-statuses', json());
  readonly v1TaskStatusesPost = this.operation('POST /v1/task-statuses', noAccept(), body(), clientId);
  readonly v1TaskStatusesPut = this.operation('PUT /v1/task-statuses', noAccept(), body(), clientId);
  readonly v1TaskStatusesUidGet = this.operation('GET /v1/task-statuses/{uid}', json(), path('uid'));
  readonly v1TaskStatusesUidHistoryGet = this.operation('GET /v1/task-statuses/{uid}/history', json(), path('uid'), clientId);
}
