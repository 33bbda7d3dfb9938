/*
 * Declares the calls that create, fetch, preview, save, sign and unlock web editor documents.
 * Apart from creation the changes are PUTs, so it is the route that tells them apart.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, path, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyWebEditorDocumentsApi extends LegacyClient {
  readonly webEditorDocumentsGet = this.operation('GET /api/web-editor-documents/{documentId}', json(), path('documentId'), apiVersion);
  /**
   * Both flags are required next to the body, while saving takes the body alone.
   */
  readonly webEditorDocumentsPost = this.operation('POST /api/WebEditorDocuments', json(), required(body('documentRequest')), required(query('isException')), required(query('createException')), apiVersion);
  readonly webEditorDocumentsPreview = this.operation('PUT /api/web-editor-documents/preview', json(), required(body('documentRequest')), apiVersion);
  /**
   * Shares the WebEditorDocuments route with creation, with PUT in place of POST.
   */
  readonly webEditorDocumentsSave = this.operation('PUT /api/WebEditorDocuments', json(), required(body('documentRequest')), apiVersion);
  readonly webEditorDocumentsSaveCustomForm = this.operation('PUT /api/web-editor-documents/custom-form', json(), required(body('request')), apiVersion);
  readonly webEditorDocumentsSign = this.operation('PUT /api/web-editor-documents/sign', json(), required(body('request')), apiVersion);
  /**
   * The one PUT here without a body: documentId and patientUid both go in the query.
   */
  readonly webEditorDocumentsUnlock = this.operation('PUT /api/web-editor-documents/unlock', json(), required(query('documentId')), required(query('patientUid')), apiVersion);
}
