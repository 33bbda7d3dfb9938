import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticePatientDocumentsApi extends PracticeV1Client {
  readonly v1PatientDocumentsArchivePost = this.operation('POST /v1/patient-documents/archive', noAccept(), query('documentId'), query('archived'), clientId);
  readonly v1PatientDocumentsBatchArchivePost = this.operation('POST /v1/patient-documents/batch-archive', noAccept(), body(), clientId, query('archived'));
  readonly v1PatientDocumentsBatchInactivatePost = this.operation('POST /v1/patient-documents/batch-inactivate', noAccept(), body(), clientId);
  readonly v1PatientDocumentsBatchPreviewPost = this.operation('POST /v1/patient-documents/batch-preview', noAccept(), body(), clientId);
  readonly v1PatientDocumentsBatchReactivatePost = this.operation('POST /v1/patient-documents/batch-reactivate', noAccept(), body(), clientId);
  readonly v1PatientDocumentsGet = this.operation('GET /v1/patient-documents', json(), query('patientUid'), query('statuses'), clientId);
  readonly v1PatientDocumentsHistoryGet = this.operation('GET /v1/patient-documents/history', noAccept(), query('patientDocumentId'), clientId);
  readonly v1PatientDocumentsInactivePost = this.operation('POST /v1/patient-documents/inactive', noAccept(), query('documentId'), query('inactive'), clientId);
}
