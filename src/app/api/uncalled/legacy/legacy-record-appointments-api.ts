/*
 * Declares the calls that list, record, bypass and edit appointments. Recording and bypassing take
 * the same selectedAppointments body and differ in their route.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, leadingApiVersion, noAccept, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyRecordAppointmentsApi extends LegacyClient {
  readonly recordAppointmentsApiBypass = this.operation('POST /api/record-appointments/bypass', noAccept(), required(body('selectedAppointments')), apiVersion);
  readonly recordAppointmentsApiEdit = this.operation('POST /api/record-appointments/edit', json(), required(body('editedAppointment')), apiVersion);
  /**
   * Four query values under the appointmentIdentifier prefix together describe one appointment.
   * None is wrapped in required, so each can be left out, and leadingApiVersion stands before them
   * where the other calls put apiVersion last.
   */
  readonly recordAppointmentsApiEditForm = this.operation('GET /api/record-appointments/edit-form', json(), leadingApiVersion, query('appointmentIdentifier.key'), query('appointmentIdentifier.schedulerAppointmentType'), query('appointmentIdentifier.exceptionDate'), query('appointmentIdentifier.parentId'));
  readonly recordAppointmentsApiGet = this.operation('GET /api/record-appointments', json(), apiVersion);
  readonly recordAppointmentsApiPost = this.operation('POST /api/record-appointments', noAccept(), required(body('selectedAppointments')), apiVersion);
}
