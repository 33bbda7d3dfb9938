import { Injectable } from '@angular/core';
import { apiVersion, body, json, path, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyConditionTypesApi extends LegacyClient {
  readonly conditionTypesAdd = this.operation('POST /api/ConditionTypes', json(), required(body('conditionType')), apiVersion);
  readonly conditionTypesGet = this.operation('GET /api/ConditionTypes', json(), apiVersion);
  readonly conditionTypesGetHistory = this.operation('GET /api/condition-types/{conditionTypeUid}/history', json(), path('conditionTypeUid'), apiVersion);
  readonly conditionTypesUpdate = this.operation('PUT /api/ConditionTypes', json(), required(body('conditionType')), apiVersion);
}
