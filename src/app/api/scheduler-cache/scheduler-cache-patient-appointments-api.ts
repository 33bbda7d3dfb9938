/*
 * Describes two reads of a patient's appointments from the scheduler cache, with the same
 * parameters but different addresses and answers.
 */
import { Injectable } from '@angular/core';
import { clientId, json, path, query } from '../../base/api/rest-client';
import type { PatientPortalAppointmentsDto } from './appointment';
import { SchedulerCacheClient } from './scheduler-cache-client';

@Injectable({ providedIn: 'root' })
export class SchedulerCachePatientAppointmentsApi extends SchedulerCacheClient {
  /**
   * The answer is untyped here; the patient portal variant below gives the upcoming and previous
   * lists. `clientId` is passed as it is, not called like `path` and `query`.
   */
  readonly v1SchedulerCacheAppointmentsByPatientPatientUidGet = this.operation('GET /v1/scheduler-cache/appointments/by-patient/{patientUid}', json(), path('patientUid'), query('startDate'), query('endDate'), query('maxAppointments'), clientId);
  readonly v1SchedulerCacheAppointmentsPatientPortalPatientUidGet = this.operation('GET /v1/scheduler-cache/appointments/patient-portal/{patientUid}', json<PatientPortalAppointmentsDto>(), path('patientUid'), query('startDate'), query('endDate'), query('maxAppointments'), clientId);
}
