import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, required } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeDocumentsApi extends PracticeV1Client {
  readonly v1DocumentsBatchSharePut = this.operation('PUT /v1/documents/batch-share', noAccept(), body(), clientId);
  readonly v1DocumentsBatchUnsharePut = this.operation('PUT /v1/documents/batch-unshare', noAccept(), body(), clientId);
  readonly v1DocumentsDocumentIdContentsPut = this.operation('PUT /v1/documents/{documentId}/contents', noAccept(), path('documentId'), body(), clientId);
  readonly v1DocumentsDocumentIdDownloadGet = this.operation('GET /v1/documents/{documentId}/download', json(), path('documentId'), clientId);
  readonly v1DocumentsDocumentIdFeedbackDelete = this.operation('DELETE /v1/documents/{documentId}/feedback', noAccept(), path('documentId'), clientId);
  readonly v1DocumentsDocumentIdFeedbackGet = this.operation('GET /v1/documents/{documentId}/feedback', noAccept(), path('documentId'), clientId);
  readonly v1DocumentsDocumentIdFeedbackPost = this.operation('POST /v1/documents/{documentId}/feedback', noAccept(), required(body()), path('documentId'), clientId);
  readonly v1DocumentsDocumentIdFinalizePut = this.operation('PUT /v1/documents/{documentId}/finalize', noAccept(), path('documentId'), body(), clientId);
  readonly v1DocumentsDocumentIdGet = this.operation('GET /v1/documents/{documentId}', noAccept(), path('documentId'), clientId);
  readonly v1DocumentsDocumentIdSharePut = this.operation('PUT /v1/documents/{documentId}/share', noAccept(), path('documentId'), clientId);
  readonly v1DocumentsDocumentIdUnsharePut = this.operation('PUT /v1/documents/{documentId}/unshare', noAccept(), path('documentId'), clientId);
  readonly v1DocumentsDocumentIdUpdateDocumentSignerStatusWhenTreatmentPlanChangeSignerPut = this.operation('PUT /v1/documents/{documentId}/update-document-signer-status-when-treatment-plan-change-signer', noAccept(), path('documentId'), body(), clientId);
  readonly v1DocumentsDocumentIdUpdateDocumentSignerStatusWhenTreatmentPlanInternalSignPut = this.operation('PUT /v1/documents/{documentId}/update-document-signer-status-when-treatment-plan-internal-sign', noAccept(), path('documentId'), body(), clientId);
  readonly v1DocumentsIdDelete = this.operation('DELETE /v1/documents/{id}', noAccept(), path('id'), clientId);
  readonly v1DocumentsPost = this.operation('POST /v1/documents', noAccept(), body(), clientId);
  readonly v1DocumentsStartMobileNoteUrlPost = this.operation('POST /v1/documents/start-mobile-note-url', json(), body(), clientId);
  readonly v1DocumentsTypesGet = this.operation('GET /v1/documents/types', noAccept(), clientId);
  readonly v1DocumentsUploadPatientDocumentPost = this.operation('POST /v1/documents/uploadPatientDocument', noAccept(), body(), clientId);
}
