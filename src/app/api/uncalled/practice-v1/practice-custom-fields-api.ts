import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeCustomFieldsApi extends PracticeV1Client {
  readonly v1CustomFieldsGet = this.operation('GET /v1/custom-fields', json(), query('includeInactive'), clientId);
  readonly v1CustomFieldsGridGet = this.operation('GET /v1/custom-fields/grid', json(), clientId);
  readonly v1CustomFieldsIdGet = this.operation('GET /v1/custom-fields/{id}', json(), path('id'), clientId);
  readonly v1CustomFieldsIdHistoryGet = this.operation('GET /v1/custom-fields/{id}/history', json(), path('id'), clientId);
  readonly v1CustomFieldsPost = this.operation('POST /v1/custom-fields', noAccept(), body(), clientId);
}
