import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeTaskTypesApi extends PracticeV1Client {
  readonly v1TaskTypesGet = this.operation('GET /v1/task-types', json());
  readonly v1TaskTypesPost = this.operation('POST /v1/task-types', noAccept(), body(), clientId);
  readonly v1TaskTypesPut = this.operation('PUT /v1/task-types', noAccept(), body(), clientId);
  readonly v1TaskTypesUidGet = this.operation('GET /v1/task-types/{uid}', json(), path('uid'));
  readonly v1TaskTypesUidHistoryGet = this.operation('GET /v1/task-types/{uid}/history', json(), path('uid'), clientId);
}
