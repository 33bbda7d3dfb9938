/*
 * Lists adjustment reasons, reads the history of one and edits them, through legacy endpoints.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, path, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyAdjustmentReasonsApi extends LegacyClient {
  readonly adjustmentReasonsGetAll = this.operation('GET /api/adjustment-reasons', json(), apiVersion);
  readonly adjustmentReasonsGetHistory = this.operation('GET /api/adjustment-reasons/{key}/history', json(), path('key'), apiVersion);
  /**
   * The route carries no key, unlike the one for the history, so the body has to identify the
   * reason.
   */
  readonly adjustmentReasonsUpdate = this.operation('PUT /api/adjustment-reasons/edit', json(), required(body('adjustmentReason')), apiVersion);
}
