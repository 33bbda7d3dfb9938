import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeTransactionCodeApi extends PracticeV1Client {
  readonly v1TransactionCodeGet = this.operation('GET /v1/transaction-code', json(), clientId);
  readonly v1TransactionCodePost = this.operation('POST /v1/transaction-code', json(), body(), clientId);
  readonly v1TransactionCodePut = this.operation('PUT /v1/transaction-code', noAccept(), body(), clientId, query('updateAppointmentChanges'));
  readonly v1TransactionCodeTransactionCodeInsurancesGet = this.operation('GET /v1/transaction-code/transaction-code-insurances', json(), query('transactionCodeUid'), clientId);
  readonly v1TransactionCodeTransactionCodeUidHistoryGet = this.operation('GET /v1/transaction-code/{transactionCodeUid}/history', json(), path('transactionCodeUid'), clientId);
}
