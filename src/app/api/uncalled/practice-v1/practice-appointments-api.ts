/*
 * Declares the appointment operations of the practice API: lookups, scheduling changes,
 * attendance, reminders and related data. Each one is set up for a JSON result and includes
 * `clientId`. Single-appointment routes carry a `key` in the path, while many writes use a fixed
 * URL and identify their target in the body. Flags and date ranges go in the query, even for
 * writes.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, path, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeAppointmentsApi extends PracticeV1Client {
  /**
   * Both identifiers are query values because this route has no `key` placeholder.
   */
  readonly v1AppointmentsAnyGroupAppointmentAttendanceDetailsGet = this.operation('GET /v1/appointments/any-group-appointment-attendance-details', json(), query('groupUid'), query('appointmentRid'), clientId);
  /**
   * The `appointments` segment really occurs twice in the URL. Query names mix `patientUid` with
   * capitalised ones, so copy the spelling exactly.
   */
  readonly v1AppointmentsAppointmentsLastReminderGet = this.operation('GET /v1/appointments/appointments/last-reminder', json(), query('patientUid'), query('FacilityUid'), query('ProviderUid'), query('AppointmentTime'), clientId);
  readonly v1AppointmentsAppointmentsTriggerReminderPost = this.operation('POST /v1/appointments/appointments/trigger-reminder', json(), body(), clientId);
  /**
   * A lookup sent as POST: the body is available for the keys, while the date range stays in the
   * query.
   */
  readonly v1AppointmentsByKeysPost = this.operation('POST /v1/appointments/by-keys', json(), body(), clientId, query('fromDate'), query('toDate'));
  /**
   * A PUT to its own route, distinct from the PUT that updates an appointment.
   */
  readonly v1AppointmentsCheckConflictsPut = this.operation('PUT /v1/appointments/check-conflicts', json(), body(), clientId);
  readonly v1AppointmentsCheckInPatch = this.operation('PATCH /v1/appointments/check-in', json(), body(), clientId);
  readonly v1AppointmentsCreateExceptionPost = this.operation('POST /v1/appointments/create-exception', json(), body(), clientId);
  readonly v1AppointmentsDetachPost = this.operation('POST /v1/appointments/detach', json(), body(), clientId);
  readonly v1AppointmentsForProspectPost = this.operation('POST /v1/appointments/for-prospect', json(), body(), clientId);
  /**
   * The three flags are query values, separate from the attendance data in the body.
   */
  readonly v1AppointmentsGroupAppointmentAttendancesPut = this.operation('PUT /v1/appointments/group-appointment-attendances', json(), body(), clientId, query('returnUpdatedAttendance'), query('refetchRecurringAppointment'), query('isException'));
  /**
   * This DELETE has a body as well as a path key. `createException` and `isException` are
   * independent query values, so setting one does not set the other.
   */
  readonly v1AppointmentsKeyDelete = this.operation('DELETE /v1/appointments/{key}', json(), path('key'), body(), clientId, query('createException'), query('isException'));
  /**
   * Adds a date range to the keyed lookup; the plain GET below takes the key alone.
   */
  readonly v1AppointmentsKeyExpandedGet = this.operation('GET /v1/appointments/{key}/expanded', json(), path('key'), query('fromDate'), query('toDate'), clientId);
  readonly v1AppointmentsKeyGet = this.operation('GET /v1/appointments/{key}', json(), path('key'), clientId);
  /**
   * Takes a `dateOfService` in addition to the key, unlike the similarly named `group-attendance`
   * route below.
   */
  readonly v1AppointmentsKeyGroupAppointmentAttendancesGet = this.operation('GET /v1/appointments/{key}/group-appointment-attendances', json(), path('key'), query('dateOfService'), clientId);
  readonly v1AppointmentsKeyGroupAttendanceGet = this.operation('GET /v1/appointments/{key}/group-attendance', json(), path('key'), clientId);
  readonly v1AppointmentsKeyHistoryGet = this.operation('GET /v1/appointments/{key}/history', json(), path('key'), query('isException'), clientId);
  readonly v1AppointmentsKeyIsTelehealthGet = this.operation('GET /v1/appointments/{key}/is-telehealth', json(), path('key'), clientId);
  /**
   * Needs two path values, since the billing details are addressed by appointment and patient
   * together.
   */
  readonly v1AppointmentsKeyRcxBillingDetailsPatientUidGet = this.operation('GET /v1/appointments/{key}/rcx-billing-details/{patientUid}', json(), path('key'), path('patientUid'), clientId);
  readonly v1AppointmentsMobileNotesUrlPut = this.operation('PUT /v1/appointments/mobile-notes-url', json(), body(), clientId, query('continueEditing'));
  readonly v1AppointmentsPatientDataPost = this.operation('POST /v1/appointments/patient-data', json(), body(), clientId);
  readonly v1AppointmentsPost = this.operation('POST /v1/appointments', json(), body(), clientId);
  /**
   * Shares its URL with the create POST above. The body identifies the appointment, and two query
   * flags describe exceptions and recurrence changes.
   */
  readonly v1AppointmentsPut = this.operation('PUT /v1/appointments', json(), body(), clientId, query('isException'), query('recurrencePatternWasChanged'));
  readonly v1AppointmentsSchedulerPost = this.operation('POST /v1/appointments/scheduler', json(), body(), clientId);
}
