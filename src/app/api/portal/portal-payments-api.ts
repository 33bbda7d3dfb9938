/*
 * Describes making a payment for a patient and reading the receipts, either page by page or one at
 * a time.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path, query } from '../../base/api/rest-client';
import type { PaymentReceiptDto } from './billing';
import type { PagedResult } from './paged-result';
import type { PaymentRequestDto, PaymentResultDto } from './payment';
import { PortalClient } from './portal-client';

@Injectable({ providedIn: 'root' })
export class PortalPaymentsApi extends PortalClient {
  /**
   * The capitals in `PageNumber` and `PageSize` are part of the query names. Neither is marked as
   * required.
   */
  readonly v1PatientsPatientUidPaymentReceiptsGet = this.operation('GET /v1/patients/{patientUid}/payment-receipts', json<PagedResult<PaymentReceiptDto>>(), path('patientUid'), query<number>('PageNumber'), query<number>('PageSize'));
  readonly v1PatientsPatientUidPaymentReceiptsReceiptIdGet = this.operation('GET /v1/patients/{patientUid}/payment-receipts/{receiptId}', json<PaymentReceiptDto>(), path('receiptId'), path('patientUid'));
  /**
   * Declared with `noAccept`, yet the answer is typed: the outcome is in `PaymentResultDto`.
   */
  readonly v1PatientsPatientUidPaymentsPost = this.operation('POST /v1/patients/{patientUid}/payments', noAccept<PaymentResultDto>(), path('patientUid'), body<PaymentRequestDto>());
}
