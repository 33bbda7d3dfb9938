import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeLevelOfCareApi extends PracticeV1Client {
  readonly v1LevelOfCareGet = this.operation('GET /v1/levelOfCare', json(), clientId);
  readonly v1LevelOfCareIdHistoryGet = this.operation('GET /v1/levelOfCare/{id}/history', json(), path('id'), clientId);
  readonly v1LevelOfCarePost = this.operation('POST /v1/levelOfCare', noAccept(), body(), clientId);
  readonly v1LevelOfCarePut = this.operation('PUT /v1/levelOfCare', noAccept(), body(), clientId);
}
