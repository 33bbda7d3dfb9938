import { Injectable } from '@angular/core';
import { clientId, json, noAccept, query, type Value } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeRcxApi extends PracticeV1Client {
  readonly v1RcxLogoutPost = this.operation('POST /v1/rcx/logout', noAccept(), clientId);
  readonly v1RcxProcessLogGet = this.operation('GET /v1/rcx/process-log', json(), query('end'), query('start'), query<Value[]>('status'), clientId);
  readonly v1RcxTasksGet = this.operation('GET /v1/rcx/tasks', json(), clientId);
  readonly v1RcxUnsentGet = this.operation('GET /v1/rcx/unsent', json(), query('end'), query('start'), query('process'), clientId);
}
