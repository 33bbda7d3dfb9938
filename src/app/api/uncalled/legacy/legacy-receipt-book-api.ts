/*
 * Declares the calls that read the receipt book, show a receipt, edit a note and convert an entry
 * to a prepayment. The history call names its key receiptBookEntryId, while viewing and converting
 * use rid.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, leadingApiVersion, noAccept, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyReceiptBookApi extends LegacyClient {
  readonly receiptBookApiConvertToPrepayment = this.operation('PUT /api/receipt-book/convert-to-prepayment', noAccept(), required(query('rid')), apiVersion);
  readonly receiptBookApiGetHistory = this.operation('GET /api/receipt-book/history', json(), required(query('receiptBookEntryId')), apiVersion);
  readonly receiptBookApiGetOnlineBillPay = this.operation('GET /api/receipt-book/online-bill-pay', json(), apiVersion);
  /**
   * The three filters are optional, and the version is declared ahead of them through
   * leadingApiVersion. The receiptBookFilterDto prefix and its dot are part of each query key, so
   * they have to stay in the string.
   */
  readonly receiptBookApiGetReceiptBook = this.operation('GET /api/receipt-book', json(), leadingApiVersion, query('receiptBookFilterDto.startDate'), query('receiptBookFilterDto.endDate'), query('receiptBookFilterDto.wasApplied'));
  readonly receiptBookApiUpdateNote = this.operation('PUT /api/receipt-book/update-note', noAccept(), required(body('noteEdit')), apiVersion);
  readonly receiptBookApiViewReceipt = this.operation('GET /api/receipt-book/view-receipt', json(), required(query('rid')), apiVersion);
}
