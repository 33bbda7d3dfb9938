import { Injectable } from '@angular/core';
import { apiVersion, json } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyLabRequestTypesApi extends LegacyClient {
  readonly labRequestTypesGet = this.operation('GET /api/lab-request-types', json(), apiVersion);
}
