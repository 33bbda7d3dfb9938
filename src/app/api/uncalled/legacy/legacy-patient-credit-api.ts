import { Injectable } from '@angular/core';
import { apiVersion, body, json, path, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyPatientCreditApi extends LegacyClient {
  readonly patientCreditApplyPatientCredit = this.operation('POST /api/credit/apply', json(), required(body('request')), apiVersion);
  readonly patientCreditPrintReceipt = this.operation('GET /api/credit/receipt/{ccid}', json(), required(query('transactionType')), path('ccid'), apiVersion);
}
