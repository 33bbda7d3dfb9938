import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeLabRequestTypesApi extends PracticeV1Client {
  readonly v1LabRequestTypesGet = this.operation('GET /v1/labRequestTypes', json(), clientId);
  readonly v1LabRequestTypesPost = this.operation('POST /v1/labRequestTypes', noAccept(), body(), clientId);
  readonly v1LabRequestTypesPut = this.operation('PUT /v1/labRequestTypes', noAccept(), body(), clientId);
  readonly v1LabRequestTypesRidHistoryGet = this.operation('GET /v1/labRequestTypes/{rid}/history', json(), path('rid'), clientId);
}
