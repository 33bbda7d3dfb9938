/*
 * Declares the V2 financial class calls: list, create, delete, history, and file transfer.
 * Download and upload exist both for the whole collection and for a single class, so picking the
 * variant without an id widens the scope.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2FinancialClassApi extends PracticeV2Client {
  readonly v2FinancialClassDownloadGet = this.operation('GET /v2/financial-class/download', noAccept(), clientId);
  readonly v2FinancialClassGet = this.operation('GET /v2/financial-class', json(), clientId);
  /**
   * A POST that expects JSON back and takes a body, although its path reads like a query for
   * affected appointments.
   */
  readonly v2FinancialClassIdAppointmentsToUpdatePost = this.operation('POST /v2/financial-class/{id}/appointments-to-update', json(), path('id'), body(), clientId);
  readonly v2FinancialClassIdDelete = this.operation('DELETE /v2/financial-class/{id}', noAccept(), path('id'), clientId);
  readonly v2FinancialClassIdDownloadGet = this.operation('GET /v2/financial-class/{id}/download', noAccept(), path('id'), clientId);
  readonly v2FinancialClassIdHistoryGet = this.operation('GET /v2/financial-class/{id}/history', json(), path('id'), clientId);
  readonly v2FinancialClassIdUploadPost = this.operation('POST /v2/financial-class/{id}/upload', noAccept(), path('id'), body(), clientId);
  readonly v2FinancialClassPost = this.operation('POST /v2/financial-class', json(), body(), clientId);
  /**
   * Expects JSON back, unlike the upload for a single class, which uses noAccept().
   */
  readonly v2FinancialClassUploadPost = this.operation('POST /v2/financial-class/upload', json(), body(), clientId);
}
