/*
 * Describes one read, the documents shared with a patient; `json` is handed an empty list besides
 * the type of the answer.
 */
import { Injectable } from '@angular/core';
import { json, path } from '../../base/api/rest-client';
import type { SharedDocument } from './document';
import { PortalClient } from './portal-client';

@Injectable({ providedIn: 'root' })
export class PortalSharedDocumentsApi extends PortalClient {
  readonly v1PatientsPatientUidSharedDocumentsGet = this.operation('GET /v1/patients/{patientUid}/shared-documents', json<SharedDocument[]>([]), path('patientUid'));
}
