import { Injectable } from '@angular/core';
import { json, path } from '../../base/api/rest-client';
import type { ClinicalFormItem } from '../portal/clinical-form';
import { PortalV2Client } from './portal-v2-client';

@Injectable({ providedIn: 'root' })
export class PortalV2ClinicalFormsApi extends PortalV2Client {
  readonly v2PatientsPatientUidClinicalFormsGet = this.operation('GET /v2/patients/{patientUid}/clinical-forms', json<ClinicalFormItem[]>([]), path('patientUid'));
}
