/*
 * Declares read-only patient list operations. Each is a GET answered as JSON and includes the
 * `clientId` descriptor; the patient-specific ones add a `patientUid` path value.
 */
import { Injectable } from '@angular/core';
import { clientId, json, path, query } from '../../../base/api/rest-client';
import { PatientListClient } from './patient-list-client';

@Injectable({ providedIn: 'root' })
export class PatientListApi extends PatientListClient {
  readonly v1PatientsGridGet = this.operation('GET /v1/patients/grid', json(), clientId);
  /**
   * Takes an `inactivePatients` query value, whereas the `/inactive` route below fixes that choice
   * in its URL.
   */
  readonly v1PatientsListGet = this.operation('GET /v1/patients/list', json(), query('inactivePatients'), clientId);
  readonly v1PatientsListInactiveGet = this.operation('GET /v1/patients/list/inactive', json(), clientId);
  readonly v1PatientsPatientUidAppointmentTooltipGet = this.operation('GET /v1/patients/{patientUid}/appointment-tooltip', json(), path('patientUid'), clientId);
  readonly v1PatientsPatientUidClaimInfoGet = this.operation('GET /v1/patients/{patientUid}/claim-info', json(), path('patientUid'), clientId);
  /**
   * The path segment is camel case, unlike the hyphenated routes above.
   */
  readonly v1PatientsUltraLiteByUidPatientUidGet = this.operation('GET /v1/patients/ultraLiteByUid/{patientUid}', json(), path('patientUid'), clientId);
}
