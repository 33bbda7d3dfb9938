import { Injectable } from '@angular/core';
import { blob, json, path, query } from '../../base/api/rest-client';
import type { BillingSummaryDto, PatientBalancesDto, PatientBillingInfoDto, StatementBundleDto } from './billing';
import { PortalClient } from './portal-client';

@Injectable({ providedIn: 'root' })
export class PortalBillingApi extends PortalClient {
  readonly v1PatientsPatientUidBalancesGet = this.operation('GET /v1/patients/{patientUid}/balances', json<PatientBalancesDto>(), path('patientUid'));
  readonly v1PatientsPatientUidBillingInfoGet = this.operation('GET /v1/patients/{patientUid}/billing-info', json<PatientBillingInfoDto>(), path('patientUid'));
  readonly v1PatientsPatientUidBillingSummaryGet = this.operation('GET /v1/patients/{patientUid}/billing-summary', json<BillingSummaryDto>({}), path('patientUid'));
  readonly v1PatientsPatientUidStatementBundlesFileNameGet = this.operation('GET /v1/patients/{patientUid}/statement-bundles/{fileName}', blob(), path('patientUid'), path('fileName'));
  readonly v1PatientsPatientUidStatementBundlesPost = this.operation('POST /v1/patients/{patientUid}/statement-bundles', json<StatementBundleDto>(), path('patientUid'), query<number[]>('documentIds'));
  readonly v1PatientsPatientUidStatementsDocumentIdGet = this.operation('GET /v1/patients/{patientUid}/statements/{documentId}', blob(), path('patientUid'), path('documentId'));
}
