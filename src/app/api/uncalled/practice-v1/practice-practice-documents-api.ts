import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticePracticeDocumentsApi extends PracticeV1Client {
  readonly v1PracticeDocumentsArchivePost = this.operation('POST /v1/practice-documents/archive', noAccept(), body(), clientId, query('archived'));
  readonly v1PracticeDocumentsBatchInactivatePost = this.operation('POST /v1/practice-documents/batch-inactivate', noAccept(), body(), clientId, query('inactive'));
  readonly v1PracticeDocumentsBatchPreviewPost = this.operation('POST /v1/practice-documents/batch-preview', noAccept(), body(), clientId);
  readonly v1PracticeDocumentsGet = this.operation('GET /v1/practice-documents', json(), query('statuses'), clientId);
  readonly v1PracticeDocumentsHistoryGet = this.operation('GET /v1/practice-documents/history', noAccept(), query('documentId'), clientId);
  readonly v1PracticeDocumentsInactivePost = this.operation('POST /v1/practice-documents/inactive', noAccept(), query('documentId'), query('inactive'), clientId);
}
