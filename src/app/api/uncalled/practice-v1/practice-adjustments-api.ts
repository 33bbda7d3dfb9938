/*
 * Declares read, create and update operations on a single adjustments URL, told apart by HTTP
 * method.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeAdjustmentsApi extends PracticeV1Client {
  readonly v1AdjustmentsGet = this.operation('GET /v1/adjustments', json(), clientId);
  readonly v1AdjustmentsPost = this.operation('POST /v1/adjustments', json(), body(), clientId);
  /**
   * Unlike the POST, this uses `noAccept()`, so it declares no JSON result.
   */
  readonly v1AdjustmentsPut = this.operation('PUT /v1/adjustments', noAccept(), body(), clientId);
}
