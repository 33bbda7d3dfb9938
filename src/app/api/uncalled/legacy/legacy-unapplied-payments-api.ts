/*
 * Declares the calls that list unapplied payments, read one payment's history and change its
 * review status.
 */
import { Injectable } from '@angular/core';
import { apiVersion, json, path, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyUnappliedPaymentsApi extends LegacyClient {
  readonly unappliedPaymentsGetHistory = this.operation('GET /api/unapplied-payments/{paymentId}/history', json(), path('paymentId'), apiVersion);
  /**
   * Both dates are required, so the list cannot be asked for with an open range.
   */
  readonly unappliedPaymentsGetUnappliedPayments = this.operation('GET /api/UnappliedPayments', json(), required(query('startDate')), required(query('endDate')), apiVersion);
  /**
   * The new status travels in the query, and this PATCH declares no body.
   */
  readonly unappliedPaymentsUpdateReviewStatus = this.operation('PATCH /api/unapplied-payments/{paymentId}/review-status', json(), path('paymentId'), required(query('status')), apiVersion);
}
