import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query, required } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeMeasuresApi extends PracticeV1Client {
  readonly v1MeasuresGet = this.operation('GET /v1/measures', json(), query('patientRid'), clientId);
  readonly v1MeasuresMeasureRidAuditGet = this.operation('GET /v1/measures/{measureRid}/audit', json(), path('measureRid'), clientId);
  readonly v1MeasuresMeasureRidGet = this.operation('GET /v1/measures/{measureRid}', json(), path('measureRid'), clientId);
  readonly v1MeasuresMeasureRidPut = this.operation('PUT /v1/measures/{measureRid}', noAccept(), path('measureRid'), body(), clientId);
  readonly v1MeasuresMeasureRidRemindersPost = this.operation('POST /v1/measures/{measureRid}/reminders', noAccept(), path('measureRid'), clientId);
  readonly v1MeasuresUpdateStatusPut = this.operation('PUT /v1/measures/update-status', noAccept(), required(body()), clientId);
}
