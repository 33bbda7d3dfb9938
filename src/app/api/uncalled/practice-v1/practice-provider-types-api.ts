import { Injectable } from '@angular/core';
import { clientId, json, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeProviderTypesApi extends PracticeV1Client {
  readonly v1ProviderTypesProviderTypeUidHistoryGet = this.operation('GET /v1/provider-types/{providerTypeUid}/history', json(), path('providerTypeUid'), clientId);
}
