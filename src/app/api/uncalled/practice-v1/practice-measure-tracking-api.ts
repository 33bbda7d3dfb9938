import { Injectable } from '@angular/core';
import { clientId, json, query, type Value } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeMeasureTrackingApi extends PracticeV1Client {
  readonly v1MeasureTrackingGet = this.operation('GET /v1/measure-tracking', json(), query<Value[]>('status'), query('startDate'), query('endDate'), clientId);
}
