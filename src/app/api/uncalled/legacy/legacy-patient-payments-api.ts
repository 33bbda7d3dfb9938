import { Injectable } from '@angular/core';
import { apiVersion, body, json, query, required, type Value } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyPatientPaymentsApi extends LegacyClient {
  readonly patientPaymentsAcceptPrepayment = this.operation('PATCH /api/patient/payments/accept-prepayment', json(), required(body('request')), apiVersion);
  readonly patientPaymentsGetPrepaymentBalance = this.operation('GET /api/patient/payments/prepayment-credit-balance', json(), required(query('patientRid')), apiVersion);
  readonly patientPaymentsGetPrepaymentHistory = this.operation('GET /api/patient/payments/prepayment-history', json(), required(query('patientRid')), apiVersion, query('eligibleForTransfer'));
  readonly patientPaymentsPrintReceipt = this.operation('GET /api/patient/payments/receipt', json(), apiVersion, query('rid'), query('transactionType'), query('ccid'), query('prepayment'), query('caller'), query<Value[]>('transactionIds'));
}
