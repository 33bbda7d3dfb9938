import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeScheduledMeasuresApi extends PracticeV1Client {
  readonly v1ScheduledMeasuresMeasureRidAuditGet = this.operation('GET /v1/scheduled-measures/{measureRid}/audit', json(), path('measureRid'), clientId);
  readonly v1ScheduledMeasuresMeasureRidGet = this.operation('GET /v1/scheduled-measures/{measureRid}', json(), path('measureRid'), clientId);
  readonly v1ScheduledMeasuresMeasureRidPut = this.operation('PUT /v1/scheduled-measures/{measureRid}', noAccept(), path('measureRid'), body(), clientId);
  readonly v1ScheduledMeasuresMeasureRidRemindersPost = this.operation('POST /v1/scheduled-measures/{measureRid}/reminders', noAccept(), path('measureRid'), clientId);
}
