import { Injectable } from '@angular/core';
import { apiVersion, body, json, noAccept, path, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyEraApi extends LegacyClient {
  readonly eraApplyPayment = this.operation('POST /api/era/payments/{paymentId}/apply', json(), path('paymentId'), required(body('details')), apiVersion);
  readonly eraBypassPayment = this.operation('POST /api/era/payments/{paymentId}/bypass', noAccept(), path('paymentId'), apiVersion);
  readonly eraDeletePayment = this.operation('POST /api/era/payments/{paymentId}/delete', noAccept(), path('paymentId'), apiVersion);
  readonly eraDownload835File = this.operation('GET /api/era/payments/{paymentId}/835-file', json(), path('paymentId'), apiVersion);
  readonly eraGetAdjustmentReasons = this.operation('GET /api/era/adjustment-reasons', json(), apiVersion);
  readonly eraGetDenialsReportFileName = this.operation('POST /api/era/payments/{paymentId}/denials-report', json(), path('paymentId'), required(body('details')), apiVersion);
  readonly eraGetEobFileName = this.operation('GET /api/era/payments/{paymentId}/eob', json(), path('paymentId'), apiVersion);
  readonly eraGetEraParseRequestStatus = this.operation('GET /api/era/payments/{paymentId}/work-queue-parse-request/{workQueueItemId}', json(), path('paymentId'), path('workQueueItemId'), apiVersion);
  readonly eraGetExceptionReportFileName = this.operation('POST /api/era/payments/{paymentId}/exception-report', json(), path('paymentId'), required(body('details')), apiVersion);
  readonly eraGetInsuranceUidForTransactionAndTier = this.operation('GET /api/era/payments/{paymentId}/transactions/{billingId}/payer-for-tier', json(), path('paymentId'), path('billingId'), required(query('insuranceTier')), apiVersion);
  readonly eraGetManualMatchHeaders = this.operation('GET /api/era/payments/{paymentId}/manual-match', json(), path('paymentId'), required(query('startDate')), required(query('endDate')), required(query('patientUid')), apiVersion);
  readonly eraGetNumberOfClaims = this.operation('GET /api/era/payments/{paymentId}/claims-count', json(), path('paymentId'), apiVersion);
  readonly eraGetPayersWithoutEin = this.operation('GET /api/Era', json(), required(query('ein')), apiVersion);
  readonly eraGetPaymentDetails = this.operation('GET /api/era/payments/{paymentId}', json(), path('paymentId'), apiVersion);
  readonly eraGetPaymentDetailsWithReparse = this.operation('GET /api/era/payments/{paymentId}/reparse', json(), path('paymentId'), apiVersion);
  readonly eraGetPaymentHistory = this.operation('GET /api/era/payments/{paymentId}/history', json(), path('paymentId'), apiVersion);
  readonly eraGetPaymentStatus = this.operation('GET /api/era/payments/{paymentId}/status', json(), path('paymentId'), apiVersion);
  readonly eraGetPayments = this.operation('GET /api/era/payments', json(), required(query('startDate')), required(query('endDate')), apiVersion);
  readonly eraOnClaimManuallyMatched = this.operation('POST /api/era/payments/{paymentId}/manual-match', json(), path('paymentId'), required(query('tier')), required(query('payerEin')), required(body('wrapper')), apiVersion);
  readonly eraOnSelectPayer = this.operation('POST /api/era/payments/{paymentId}/select-payer', json(), path('paymentId'), required(query('payerUid')), required(body('claim')), apiVersion);
  readonly eraResetPaymentDetails = this.operation('POST /api/era/payments/{paymentId}/reset', json(), path('paymentId'), apiVersion);
  readonly eraReverseBypassPayment = this.operation('POST /api/era/payments/{paymentId}/reverse-bypass', noAccept(), path('paymentId'), apiVersion);
  readonly eraSavePaymentDetails = this.operation('POST /api/era/payments/{paymentId}', noAccept(), path('paymentId'), required(body('details')), apiVersion);
  readonly eraUnlockPayment = this.operation('POST /api/era/payments/{paymentId}/unlock', noAccept(), path('paymentId'), required(query('forceUnlock')), apiVersion);
  readonly eraUpdateInsuranceCompanyEins = this.operation('POST /api/Era', noAccept(), required(body('insuranceCompanyUids')), required(query('ein')), apiVersion);
  readonly eraUploadEraFiles = this.operation('POST /api/era/payments/uploadFiles', json(), required(body('files')), apiVersion);
}
