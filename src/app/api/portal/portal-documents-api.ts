import { Injectable } from '@angular/core';
import { blob, json, path, query } from '../../base/api/rest-client';
import type { PortalDocumentDto } from './document';
import type { PagedResult } from './paged-result';
import { PortalClient } from './portal-client';

@Injectable({ providedIn: 'root' })
export class PortalDocumentsApi extends PortalClient {
  readonly v1PatientsPatientUidDocumentsGet = this.operation('GET /v1/patients/{patientUid}/documents', json<PagedResult<PortalDocumentDto>>(), path('patientUid'), query<number>('PageNumber'), query<number>('PageSize'));
  readonly v1PatientsPatientUidDocumentsIdGet = this.operation('GET /v1/patients/{patientUid}/documents/{id}', blob(), path('id'), path('patientUid'));
}
