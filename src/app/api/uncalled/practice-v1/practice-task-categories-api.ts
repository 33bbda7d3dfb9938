import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeTaskCategoriesApi extends PracticeV1Client {
  readonly v1TaskCategoriesGet = this.operation('GET /v1/task-categories', json());
  readonly v1TaskCategoriesPost = this.operation('POST /v1/task-categories', noAccept(), body(), clientId);
  readonly v1TaskCategoriesPut = this.operation('PUT /v1/task-categories', noAccept(), body(), clientId);
  readonly v1TaskCategoriesUidGet = this.operation('GET /v1/task-categories/{uid}', json(), path('uid'));
  readonly v1TaskCategoriesUidHistoryGet = this.operation('GET /v1/task-categories/{uid}/history', json(), path('uid'), clientId);
}
