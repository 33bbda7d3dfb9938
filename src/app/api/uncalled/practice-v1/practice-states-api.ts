import { Injectable } from '@angular/core';
import { clientId, json } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeStatesApi extends PracticeV1Client {
  readonly apiV1StatesGet = this.operation('GET /api/v1/states', json(), clientId);
  readonly apiV1StatesWithProvincesGet = this.operation('GET /api/v1/states/with-provinces', json(), clientId);
}
