/*
 * Declares two POSTs, one that submits a payment as its body and one that prints the receipt for
 * the rid given in the query.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyStandAlonePaymentApi extends LegacyClient {
  readonly standAlonePaymentApiPost = this.operation('POST /api/stand-alone-payment', json(), required(body('payment')), apiVersion);
  readonly standAlonePaymentApiPrintReceipt = this.operation('POST /api/stand-alone-payment/print', json(), required(query('rid')), apiVersion);
}
