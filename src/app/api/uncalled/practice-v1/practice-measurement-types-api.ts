import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeMeasurementTypesApi extends PracticeV1Client {
  readonly v1MeasurementTypesGet = this.operation('GET /v1/measurement-types', json(), clientId);
  readonly v1MeasurementTypesPost = this.operation('POST /v1/measurement-types', noAccept(), body(), clientId);
  readonly v1MeasurementTypesPut = this.operation('PUT /v1/measurement-types', noAccept(), body(), clientId);
  readonly v1MeasurementTypesRidHistoryGet = this.operation('GET /v1/measurement-types/{rid}/history', json(), path('rid'), clientId);
}
