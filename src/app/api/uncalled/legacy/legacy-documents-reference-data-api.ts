import { Injectable } from '@angular/core';
import { apiVersion, json, path, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyDocumentsReferenceDataApi extends LegacyClient {
  readonly documentsReferenceDataGetDocumentTemplates = this.operation('GET /api/documents-data/document-templates', json(), apiVersion);
  readonly documentsReferenceDataGetDocumentTypes = this.operation('GET /api/documents-data/document-types', json(), apiVersion);
  readonly documentsReferenceDataGetDocumentationDataForPatient = this.operation('GET /api/documents-data/patient/{patientUid}', json(), path('patientUid'), required(query('date')), apiVersion);
  readonly documentsReferenceDataGetParticipants = this.operation('GET /api/documents-data/document-participants', json(), apiVersion);
}
