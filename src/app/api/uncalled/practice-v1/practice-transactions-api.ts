import { Injectable } from '@angular/core';
import { clientId, json, path, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeTransactionsApi extends PracticeV1Client {
  readonly v1TransactionsCodesGet = this.operation('GET /v1/transactions/codes', json(), clientId);
  readonly v1TransactionsCodesUidGet = this.operation('GET /v1/transactions/codes/{uid}', json(), path('uid'), clientId);
  readonly v1TransactionsTrackingAppointmentsAppointmentUidGet = this.operation('GET /v1/transactions/tracking/appointments/{appointmentUid}', json(), path('appointmentUid'), clientId);
  readonly v1TransactionsTrackingExceptionsExceptionUidGet = this.operation('GET /v1/transactions/tracking/exceptions/{exceptionUid}', json(), path('exceptionUid'), clientId);
  readonly v1TransactionsTrackingTransactionTrackingTrackingUidTransactionTrackingRcxGet = this.operation('GET /v1/transactions/tracking/transaction-tracking/{trackingUid}/transaction-tracking-rcx', json(), path('trackingUid'), clientId);
  readonly v1TransactionsTrackingTransactionTrackingTransactionTrackingUidRcxBillingDetailsGet = this.operation('GET /v1/transactions/tracking/transaction-tracking/{transactionTrackingUid}/rcx-billing-details', json(), path('transactionTrackingUid'), query('patientUid'), clientId);
  readonly v1TransactionsTrackingTransactionTrackingUidGet = this.operation('GET /v1/transactions/tracking/transaction-tracking/{uid}', json(), path('uid'), clientId);
  readonly v1TransactionsTransactionRidGet = this.operation('GET /v1/transactions/{transactionRid}', json(), path('transactionRid'), clientId);
}
