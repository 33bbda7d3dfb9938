import { Injectable } from '@angular/core';
import { body, clientId, json, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeTasksCommentsApi extends PracticeV1Client {
  readonly v1TasksTaskIdCommentsGet = this.operation('GET /v1/tasks/{taskId}/comments', json(), path('taskId'), clientId);
  readonly v1TasksTaskIdCommentsIdGet = this.operation('GET /v1/tasks/{taskId}/comments/{id}', json(), path('id'), path('taskId'), clientId);
  readonly v1TasksTaskIdCommentsPost = this.operation('POST /v1/tasks/{taskId}/comments', json(), path('taskId'), body(), clientId);
}
