import { Injectable } from '@angular/core';
import { apiVersion, body, json, noAccept, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyDocumentsApi extends LegacyClient {
  readonly documentsDoesSessionHaveDocumentation = this.operation('GET /api/documents/session-has-documentation', json(), required(query('appointmentRid')), apiVersion);
  readonly documentsDownloadDocument = this.operation('GET /api/documents/download', json(), required(query('documentId')), apiVersion);
  readonly documentsDownloadReportFile = this.operation('GET /api/documents/report-file', json(), required(query('rid')), apiVersion);
  readonly documentsDownloadStatementsFile = this.operation('GET /api/documents/statements-file', json(), required(query('fileName')), apiVersion, query('realName'));
  readonly documentsGetUndocumentedSessions = this.operation('GET /api/documents/undocumented-sessions', json(), required(query('patientUid')), required(query('providerUid')), apiVersion);
  readonly documentsSaveMergeDocuments = this.operation('POST /api/documents/merge', noAccept(), required(body('model')), apiVersion);
  readonly documentsUpload = this.operation('POST /api/documents/upload', json(), required(body('documentRequest')), apiVersion);
  readonly documentsUploadDocument = this.operation('POST /api/documents/uploadDocument', json(), required(body('documentRequest')), apiVersion);
  readonly documentsUploadPatientDocument = this.operation('POST /api/documents/uploadPatientDocument', json(), required(body('documentRequest')), apiVersion);
  readonly documentsUploadSessionDocument = this.operation('POST /api/documents/uploadSessionDocument', noAccept(), required(body('documentRequest')), apiVersion);
}
