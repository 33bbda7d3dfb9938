import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query, type Value } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeTasksApi extends PracticeV1Client {
  readonly v1TasksAuditObjectUidAuditGet = this.operation('GET /v1/tasks/{auditObjectUid}/audit', json(), path('auditObjectUid'), clientId);
  readonly v1TasksBatchPut = this.operation('PUT /v1/tasks/batch', json(), body(), clientId);
  readonly v1TasksByCareTeamGet = this.operation('GET /v1/tasks/by-care-team', json(), query('assigneeUserId'), query<Value[]>('patientUid'), clientId);
  readonly v1TasksByRemindersReminderRidDelete = this.operation('DELETE /v1/tasks/by-reminders/{reminderRid}', noAccept(), path('reminderRid'), clientId);
  readonly v1TasksByRemindersReminderRidGet = this.operation('GET /v1/tasks/by-reminders/{reminderRid}', json(), path('reminderRid'), clientId);
  readonly v1TasksGet = this.operation('GET /v1/tasks', json(), query('ViewPreset'), clientId);
  readonly v1TasksIdDelete = this.operation('DELETE /v1/tasks/{id}', noAccept(), path('id'), clientId);
  readonly v1TasksIdGet = this.operation('GET /v1/tasks/{id}', json(), path('id'), clientId);
  readonly v1TasksIdPut = this.operation('PUT /v1/tasks/{id}', noAccept(), path('id'), body(), clientId);
  readonly v1TasksPost = this.operation('POST /v1/tasks', json(), body(), clientId);
}
