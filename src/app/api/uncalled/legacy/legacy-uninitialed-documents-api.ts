/*
 * Declares the calls that list, preview, initial and delete uninitialed documents. Listing,
 * initialing and deleting one document share a route, so the verb selects the action.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, query, required, type Value } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyUninitialedDocumentsApi extends LegacyClient {
  /**
   * The Value[] type argument lets the id parameter hold several values, whereas the single delete
   * takes one documentId.
   */
  readonly uninitialedDocumentsBatchDelete = this.operation('DELETE /api/uninitialed-documents/batch', json(), required(query<Value[]>('id')), apiVersion);
  readonly uninitialedDocumentsDelete = this.operation('DELETE /api/uninitialed-documents', json(), required(query('documentId')), apiVersion);
  readonly uninitialedDocumentsGetUninitialedDocuments = this.operation('GET /api/uninitialed-documents', json(), apiVersion);
  /**
   * Initialing sends its documentIds in the body, unlike the batch delete, which uses the query.
   */
  readonly uninitialedDocumentsInitialDocuments = this.operation('POST /api/uninitialed-documents', json(), required(body('documentIds')), apiVersion);
  readonly uninitialedDocumentsPreviewDocument = this.operation('POST /api/uninitialed-documents/preview', json(), required(body('model')), apiVersion);
}
