/*
 * Declares the calls that list, fetch, delete, mark and move queued reports. Those acting on one
 * report take its id from the path.
 */
import { Injectable } from '@angular/core';
import { apiVersion, json, noAccept, path, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyReportQueueApi extends LegacyClient {
  readonly reportQueueDelete = this.operation('DELETE /api/ReportQueue/{id}', noAccept(), path('id'), apiVersion);
  readonly reportQueueGet = this.operation('GET /api/ReportQueue', json(), apiVersion);
  /**
   * Fetching one item goes through report-queue, while listing and deleting go through
   * ReportQueue, so the two spellings are separate strings to maintain.
   */
  readonly reportQueueGetItem = this.operation('GET /api/report-queue/{id}', json(), path('id'), apiVersion);
  readonly reportQueueMarkDaysheetPrinted = this.operation('POST /api/report-queue/{id}/mark-daysheet-printed', noAccept(), path('id'), required(query('documentName')), apiVersion);
  /**
   * Needs sendToPortal as well as documentName; the daysheet counterpart needs the name alone.
   */
  readonly reportQueueMarkStatementsPrinted = this.operation('POST /api/report-queue/{id}/mark-statements-printed', noAccept(), path('id'), required(query('documentName')), required(query('sendToPortal')), apiVersion);
  readonly reportQueueMoveToPracticeDocuments = this.operation('POST /api/report-queue/{id}/move-to-practice-documents', noAccept(), path('id'), required(query('newDocumentName')), apiVersion);
}
