import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeEdiConfigsApi extends PracticeV1Client {
  readonly v1EdiConfigsConfigIdAuditGet = this.operation('GET /v1/edi-configs/{configId}/audit', json(), path('configId'), clientId);
  readonly v1EdiConfigsConfigIdGet = this.operation('GET /v1/edi-configs/{configId}', json(), path('configId'), clientId);
  readonly v1EdiConfigsEdiConfigPost = this.operation('POST /v1/edi-configs/edi-config', noAccept(), body(), clientId);
  readonly v1EdiConfigsEdiGridGet = this.operation('GET /v1/edi-configs/edi-grid', json(), clientId);
  readonly v1EdiConfigsGet = this.operation('GET /v1/edi-configs', json(), clientId);
  readonly v1EdiConfigsGlobalConfigIdGet = this.operation('GET /v1/edi-configs/global/{configId}', json(), path('configId'), clientId);
}
