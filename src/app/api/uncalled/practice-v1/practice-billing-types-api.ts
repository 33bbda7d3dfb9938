/*
 * Declares read, create and update operations on one billing types URL.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeBillingTypesApi extends PracticeV1Client {
  readonly v1BillingTypesGet = this.operation('GET /v1/billingTypes', json(), clientId);
  /**
   * Neither write declares a JSON result, so updated data has to come from the GET above.
   */
  readonly v1BillingTypesPost = this.operation('POST /v1/billingTypes', noAccept(), body(), clientId);
  readonly v1BillingTypesPut = this.operation('PUT /v1/billingTypes', noAccept(), body(), clientId);
}
