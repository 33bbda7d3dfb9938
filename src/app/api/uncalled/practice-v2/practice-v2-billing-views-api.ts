/*
 * Declares two bodyless V2 POSTs that request a transaction state calculation, one for a whole
 * patient and one for a single billing id. Both use noAccept(), so neither is declared to return
 * the calculated state as JSON.
 */
import { Injectable } from '@angular/core';
import { clientId, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2BillingViewsApi extends PracticeV2Client {
  readonly v2BillingViewsPatientsPatientUidCalculateTransactionStatePost = this.operation('POST /v2/billing-views/patients/{patientUid}/calculate-transaction-state', noAccept(), path('patientUid'), clientId);
  readonly v2BillingViewsTransactionsBillingIdCalculateTransactionStatePost = this.operation('POST /v2/billing-views/transactions/{billingId}/calculate-transaction-state', noAccept(), path('billingId'), clientId);
}
