import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticePatientsApi extends PracticeV1Client {
  readonly v1PatientsGeneratePatientIdGet = this.operation('GET /v1/patients/generate-patient-id', json(), query('firstName'), query('lastName'), query('birthDate'), clientId);
  readonly v1PatientsPatientDefaultsGet = this.operation('GET /v1/patients/patient-defaults', json(), query('patientUid'), query('providerUid'), clientId);
  readonly v1PatientsPatientRidBillingInfoGet = this.operation('GET /v1/patients/{patientRid}/billing-info', json(), path('patientRid'), clientId);
  readonly v1PatientsPatientUidAlertsGet = this.operation('GET /v1/patients/{patientUid}/alerts', json(), path('patientUid'), query('alertShowType'), clientId);
  readonly v1PatientsPatientUidAppointmentsToUpdatePost = this.operation('POST /v1/patients/{patientUid}/appointments-to-update', json(), path('patientUid'), body(), clientId);
  readonly v1PatientsPatientUidBalancesGet = this.operation('GET /v1/patients/{patientUid}/balances', json(), path('patientUid'), clientId);
  readonly v1PatientsPatientUidCopayExceptionsGet = this.operation('GET /v1/patients/{patientUid}/copay-exceptions', json(), path('patientUid'), clientId);
  readonly v1PatientsPatientUidCopayExceptionsHistoryGet = this.operation('GET /v1/patients/{patientUid}/copay-exceptions/history', json(), path('patientUid'), clientId);
  readonly v1PatientsPatientUidCopayExceptionsPost = this.operation('POST /v1/patients/{patientUid}/copay-exceptions', noAccept(), path('patientUid'), body(), clientId);
  readonly v1PatientsPatientUidDiagnosesGet = this.operation('GET /v1/patients/{patientUid}/diagnoses', json(), path('patientUid'), clientId);
  readonly v1PatientsPatientUidEligibilityCheckHistoryGet = this.operation('GET /v1/patients/{patientUid}/eligibility-check-history', json(), path('patientUid'), clientId);
  readonly v1PatientsPatientUidGet = this.operation('GET /v1/patients/{patientUid}', json(), path('patientUid'), clientId);
  readonly v1PatientsPatientUidHistoryGet = this.operation('GET /v1/patients/{patientUid}/history', json(), path('patientUid'), clientId);
  readonly v1PatientsPatientUidOptionsAlertTypesGet = this.operation('GET /v1/patients/{patientUid}/options/alert-types', json(), path('patientUid'), clientId);
  readonly v1PatientsPatientUidOutreachGet = this.operation('GET /v1/patients/{patientUid}/outreach', json(), path('patientUid'), clientId);
  readonly v1PatientsPatientUidPhotoGet = this.operation('GET /v1/patients/{patientUid}/photo', noAccept(), path('patientUid'), clientId);
  readonly v1PatientsPatientUidPhotoPost = this.operation('POST /v1/patients/{patientUid}/photo', noAccept(), path('patientUid'), body(), clientId);
  readonly v1PatientsPatientUidSmsPaymentLinkPost = this.operation('POST /v1/patients/{patientUid}/sms-payment-link', noAccept(), path('patientUid'), clientId);
  readonly v1PatientsPatientUidStickyNotesGet = this.operation('GET /v1/patients/{patientUid}/sticky-notes', json(), path('patientUid'), clientId);
  readonly v1PatientsPatientUidStickyNotesPost = this.operation('POST /v1/patients/{patientUid}/sticky-notes', noAccept(), path('patientUid'), body(), clientId);
  readonly v1PatientsPatientUidUpdateAppointmentPost = this.operation('POST /v1/patients/{patientUid}/update-appointment', noAccept(), path('patientUid'), body(), clientId);
  readonly v1PatientsPatientUidWriteOffOutstandingBalancesGet = this.operation('GET /v1/patients/{patientUid}/write-off-outstanding-balances', json(), path('patientUid'), clientId);
  readonly v1PatientsPatientUidWriteOffOutstandingBalancesPost = this.operation('POST /v1/patients/{patientUid}/write-off-outstanding-balances', noAccept(), path('patientUid'), body(), clientId, query('note'));
  readonly v1PatientsPost = this.operation('POST /v1/patients', noAccept(), body(), clientId);
  readonly v1PatientsSearchPost = this.operation('POST /v1/patients/search', json(), body(), clientId, query('exactFirstName'), query('exactLastName'));
}
