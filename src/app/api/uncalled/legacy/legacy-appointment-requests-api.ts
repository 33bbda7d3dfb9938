/*
 * Lists appointment requests, completes one and lists the appointment types, through legacy
 * endpoints.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyAppointmentRequestsApi extends LegacyClient {
  /**
   * Posts to the same route that the list is read from, so only the verb tells the two apart.
   */
  readonly appointmentRequestsCompleteAppointmentRequest = this.operation('POST /api/AppointmentRequests', json(), required(body('request')), apiVersion);
  readonly appointmentRequestsGet = this.operation('GET /api/AppointmentRequests', json(), apiVersion);
  readonly appointmentRequestsGetAppointmentTypes = this.operation('GET /api/appointmentTypesScheduler', json(), apiVersion);
}
