/*
 * Declares two reads of a patient's transactions, the paid ones and the total balances, both keyed
 * by patientUid in the path.
 */
import { Injectable } from '@angular/core';
import { apiVersion, json, path, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyPatientTransactionsApi extends LegacyClient {
  /**
   * The start date is required, and no end date is declared.
   */
  readonly patientTransactionsGetPaidTransactions = this.operation('GET /api/patient-transactions/{patientUid}/paid', json(), path('patientUid'), required(query('fromStartDate')), apiVersion);
  readonly patientTransactionsGetPatientTotalBalances = this.operation('GET /api/patient-transactions/{patientUid}/balances', json(), path('patientUid'), apiVersion);
}
