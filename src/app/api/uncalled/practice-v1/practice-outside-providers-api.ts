import { Injectable } from '@angular/core';
import { body, clientId, json, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeOutsideProvidersApi extends PracticeV1Client {
  readonly v1OutsideProvidersPost = this.operation('POST /v1/outside-providers', json(), body(), clientId);
  readonly v1OutsideProvidersProviderUidHistoryGet = this.operation('GET /v1/outside-providers/{providerUid}/history', json(), path('providerUid'), clientId);
  readonly v1OutsideProvidersUidGet = this.operation('GET /v1/outside-providers/{uid}', json(), path('uid'), clientId);
}
