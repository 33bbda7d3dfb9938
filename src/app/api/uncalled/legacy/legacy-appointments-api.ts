/*
 * Groups the legacy calls around appointments: group attendance, copay, upcoming and previous
 * visits, and skipping a note. Path parameters stand bare, while queries and bodies are wrapped in
 * `required`.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, path, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyAppointmentsApi extends LegacyClient {
  readonly appointmentsCalculateForNewPatientWithBillingDetails = this.operation('GET /api/appointments/{key}/calculate-group-attendance/{patientUid}', json(), path('key'), path('patientUid'), apiVersion);
  /**
   * Asks for a total, yet is a POST that takes the appointment as its body besides the key in the
   * path.
   */
  readonly appointmentsGetAppointmentTotalCopay = this.operation('POST /api/appointments/{key}/total-copay', json(), path('key'), required(body('appointment')), apiVersion);
  /**
   * All four queries are required, so callers must set both dates and a maximum.
   */
  readonly appointmentsGetUpcomingAndPrevious = this.operation('GET /api/appointments/upcoming-previous', json(), required(query('patientUid')), required(query('fromStartDate')), required(query('toEndDate')), required(query('maxAppointments')), apiVersion);
  /**
   * Identified by `rid`, where the attendance and copay routes use `key`.
   */
  readonly appointmentsSkipNote = this.operation('POST /api/appointments/{rid}/skip-note', json(), path('rid'), required(body('exception')), apiVersion);
}
