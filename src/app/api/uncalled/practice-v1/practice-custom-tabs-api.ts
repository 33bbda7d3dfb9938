import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeCustomTabsApi extends PracticeV1Client {
  readonly v1CustomTabsGridGet = this.operation('GET /v1/custom-tabs/grid', json(), clientId);
  readonly v1CustomTabsIdGet = this.operation('GET /v1/custom-tabs/{id}', json(), path('id'), clientId);
  readonly v1CustomTabsIdHistoryGet = this.operation('GET /v1/custom-tabs/{id}/history', json(), path('id'));
  readonly v1CustomTabsPost = this.operation('POST /v1/custom-tabs', noAccept(), body(), clientId);
  readonly v1CustomTabsUidDataEntryGet = this.operation('GET /v1/custom-tabs/{uid}/data-entry', json(), path('uid'), query('area'));
  readonly v1CustomTabsUpdateDisplayOrdersPost = this.operation('POST /v1/custom-tabs/update-display-orders', noAccept(), body(), clientId);
}
