/*
 * Declares the calls that list, preview, sign, unlock and delete unsigned documents, and those
 * that handle amendments and signer statuses. Deleting and unlocking name their document in the
 * query, while listing and signing send ids in the body.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, noAccept, query, required, type Value } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyUnsignedDocumentsApi extends LegacyClient {
  /**
   * Accepting and denying take the same two required query values and differ in their route, so a
   * change to one set of parameters usually concerns both.
   */
  readonly unsignedDocumentsAcceptAmendment = this.operation('POST /api/unsigned-documents/accept-amendent', noAccept(), required(query('documentAmendmentStatusId')), required(query('source')), apiVersion);
  /**
   * Value[] makes id a multi-valued query parameter, so the ids travel in the URL and the DELETE
   * declares no body.
   */
  readonly unsignedDocumentsBatchDelete = this.operation('DELETE /api/unsigned-documents/batch-delete', json(), required(query<Value[]>('id')), apiVersion);
  readonly unsignedDocumentsDeleteDocument = this.operation('DELETE /api/unsigned-documents/delete', json(), required(query('documentId')), apiVersion);
  readonly unsignedDocumentsDenyAmendment = this.operation('POST /api/unsigned-documents/deny-amendent', noAccept(), required(query('documentAmendmentStatusId')), required(query('source')), apiVersion);
  readonly unsignedDocumentsGetDocumentSignerStatuses = this.operation('GET /api/unsigned-documents/document-signer-statuses', json(), required(query('documentId')), apiVersion);
  readonly unsignedDocumentsGetTreatmentPlanDraftUrlForPatient = this.operation('GET /api/unsigned-documents/treatment-plan-draft-url-for-patient', json(), required(query('patientRid')), apiVersion);
  /**
   * A POST that reads, since the documentRids to look up are sent as the body.
   */
  readonly unsignedDocumentsGetUnsignedDocuments = this.operation('POST /api/unsigned-documents', json(), required(body('documentRids')), apiVersion);
  /**
   * The key is documentRid here, not the documentId that the signer status and unlock calls
   * expect.
   */
  readonly unsignedDocumentsOpenMergeDocument = this.operation('GET /api/unsigned-documents/open-merge-document', json(), required(query('documentRid')), apiVersion);
  readonly unsignedDocumentsPreviewDocument = this.operation('POST /api/unsigned-documents/preview', json(), required(body('model')), apiVersion);
  readonly unsignedDocumentsSignDocument = this.operation('POST /api/unsigned-documents/sign-document', json(), required(body('documentIds')), apiVersion);
  /**
   * Needs patientUid as well as documentId; the practice document call needs documentId alone.
   */
  readonly unsignedDocumentsUnlockPatientDocument = this.operation('POST /api/unsigned-documents/unlock-patient-document', json(), required(query('documentId')), required(query('patientUid')), apiVersion);
  readonly unsignedDocumentsUnlockPracticeDocument = this.operation('POST /api/unsigned-documents/unlock-practice-document', json(), required(query('documentId')), apiVersion);
  /**
   * The document is named in the query and its new status is the body. This call uses noAccept,
   * while the matching read of signer statuses uses json.
   */
  readonly unsignedDocumentsUpdateDocumentSignerStatuses = this.operation('POST /api/unsigned-documents/update-document-signer-statuses', noAccept(), required(query('documentId')), required(body('newStatus')), apiVersion);
}
