import { Injectable } from '@angular/core';
import { apiVersion, json, path, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyChargesApi extends LegacyClient {
  readonly chargesCreateBillingDetail = this.operation('POST /api/billing-details', json(), required(query('isCredit')), required(query('transactionCodeId')), required(query('providerUid')), apiVersion);
  readonly chargesGetBillingHeadersHistory = this.operation('GET /api/billing-headers/{billingId}/history', json(), path('billingId'), apiVersion);
  readonly chargesGetInfoOnlyAdjustments = this.operation('GET /api/billing-headers/{billingId}/info-only-adjustments', json(), path('billingId'), apiVersion);
}
