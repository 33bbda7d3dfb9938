import { Injectable } from '@angular/core';
import { body, json, noAccept, path, required } from '../../base/api/rest-client';
import type { PatientAccountSummary } from '../portal/sign-in';
import type { AccountSetupRequest } from './account-activation';
import type { PortalAccountDto } from './portal-account';
import { PortalV2Client } from './portal-v2-client';

@Injectable({ providedIn: 'root' })
export class PortalV2PortalAccountApi extends PortalV2Client {
  readonly v2PatientsPatientUidAccountsPost = this.operation('POST /v2/patients/{patientUid}/accounts', noAccept(), required(body<AccountSetupRequest>()), path('patientUid'));
  readonly v2PatientsPatientUidPatientAccountsGet = this.operation('GET /v2/patients/{patientUid}/patient-accounts', json<PatientAccountSummary[]>([]), path('patientUid'));
  readonly v2PatientsPatientUidPortalAccountGet = this.operation('GET /v2/patients/{patientUid}/portal-account', json<PortalAccountDto>(), path('patientUid'));
}
