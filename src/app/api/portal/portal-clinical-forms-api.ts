import { Injectable } from '@angular/core';
import { json, path, query } from '../../base/api/rest-client';
import type { ClinicalFormItem, ClinicalFormType } from './clinical-form';
import type { PagedResult } from './paged-result';
import { PortalClient } from './portal-client';

@Injectable({ providedIn: 'root' })
export class PortalClinicalFormsApi extends PortalClient {
  readonly v1PatientsPatientUidClinicalFormsGet = this.operation('GET /v1/patients/{patientUid}/clinical-forms', json<PagedResult<ClinicalFormItem>>(), path('patientUid'), query<ClinicalFormType>('Type'), query<number>('PageNumber'), query<number>('PageSize'));
  readonly v1PatientsPatientUidClinicalFormsSignatureNeededGet = this.operation('GET /v1/patients/{patientUid}/clinical-forms/signature-needed', json<PagedResult<ClinicalFormItem>>(), path('patientUid'), query<ClinicalFormType>('Type'), query<number>('PageNumber'), query<number>('PageSize'));
}
