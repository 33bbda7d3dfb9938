import { Injectable } from '@angular/core';
import { apiVersion, body, json, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyBillingApi extends LegacyClient {
  readonly billingGetChargesForCurrentInsurance = this.operation('GET /api/billing/charges-for-current-insurance', json(), required(query('patientUid')), apiVersion);
  readonly billingGetChargesForRebillingInsurance = this.operation('GET /api/billing/charges-for-rebilling-insurance', json(), required(query('patientUid')), required(query('tier')), apiVersion);
  readonly billingPerformEligibilityCheck = this.operation('PUT /api/billing/eligibility-check', json(), required(body('request')), apiVersion);
  readonly billingRebillInsurance = this.operation('POST /api/billing/rebill-insurance', json(), required(body('billingInfoIds')), required(query('tier')), apiVersion);
}
