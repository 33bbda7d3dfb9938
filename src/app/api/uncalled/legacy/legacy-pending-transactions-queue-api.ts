/*
 * Declares the calls that list, inspect, edit, process and inactivate queued transactions.
 * Fetching by ids and inactivating carry transactionIds in the body, while processing takes
 * transactionId from the query.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, path, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyPendingTransactionsQueueApi extends LegacyClient {
  readonly pendingTransactionsQueueEditQueuedTransaction = this.operation('POST /api/ptq/edit-queued-transaction', json(), required(body('transactionDto')), apiVersion);
  readonly pendingTransactionsQueueGetPendingTransactions = this.operation('GET /api/ptq/get-pending-transactions', json(), required(query('startDate')), required(query('endDate')), apiVersion);
  /**
   * A read sent as a POST, which lets the ids travel in the body instead of the URL.
   */
  readonly pendingTransactionsQueueGetPendingTransactionsByKey = this.operation('POST /api/ptq/get-pending-by-ids', json(), required(body('transactionIds')), apiVersion);
  readonly pendingTransactionsQueueGetTransactionAppointmentData = this.operation('GET /api/ptq/appointment-data/{appointmentRid}', json(), path('appointmentRid'), apiVersion);
  readonly pendingTransactionsQueueGetTransactionBillingDiagnoses = this.operation('GET /api/ptq/{transactionId}/billing-diagnoses', json(), path('transactionId'), apiVersion);
  /**
   * The placeholder sits where other GET routes have a fixed word, so a rid of
   * get-pending-transactions would give the same path as the list call.
   */
  readonly pendingTransactionsQueueGetTransactionDetails = this.operation('GET /api/ptq/{rid}', json(), path('rid'), apiVersion);
  readonly pendingTransactionsQueueHistory = this.operation('POST /api/ptq/history', json(), required(query('key')), apiVersion);
  /**
   * doValidationOnly is required, so a caller has to choose explicitly; the route is the same for
   * either value.
   */
  readonly pendingTransactionsQueueProcessQueuedTransactions = this.operation('POST /api/ptq/process-queued-transactions', json(), required(query('transactionId')), required(query('doValidationOnly')), apiVersion);
  /**
   * The ids go in the body and the inactive flag in the query, so one flag value applies to the
   * whole list.
   */
  readonly pendingTransactionsQueueSetQueuedTransactionsInactive = this.operation('POST /api/ptq/set-queued-transactions-inactive', json(), required(body('transactionIds')), required(query('inactive')), apiVersion);
}
