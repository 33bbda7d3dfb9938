/*
 * Declares the recording workflow of an appointment, along with writes for its context and
 * transcript. Every route starts from `appointmentUid`, and the routes that act on an existing
 * recording also need `sessionId`. The two operations that return JSON are the recording read and
 * the start.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeAppointmentsRecordingApi extends PracticeV1Client {
  readonly v1AppointmentsAppointmentUidContextPut = this.operation('PUT /v1/appointments/{appointmentUid}/context', noAccept(), path('appointmentUid'), body(), clientId);
  readonly v1AppointmentsAppointmentUidRecordingGet = this.operation('GET /v1/appointments/{appointmentUid}/recording', json(), path('appointmentUid'), clientId);
  /**
   * A `sessionId` must already be known here, so a recording has to exist before it can be ended.
   */
  readonly v1AppointmentsAppointmentUidRecordingSessionIdEndPut = this.operation('PUT /v1/appointments/{appointmentUid}/recording/{sessionId}/end', noAccept(), path('appointmentUid'), path('sessionId'), body(), clientId);
  /**
   * Takes no body, unlike `end` and `upload`; the two path values are the whole input.
   */
  readonly v1AppointmentsAppointmentUidRecordingSessionIdInactivatePut = this.operation('PUT /v1/appointments/{appointmentUid}/recording/{sessionId}/inactivate', noAccept(), path('appointmentUid'), path('sessionId'), clientId);
  readonly v1AppointmentsAppointmentUidRecordingSessionIdUploadPut = this.operation('PUT /v1/appointments/{appointmentUid}/recording/{sessionId}/upload', noAccept(), path('appointmentUid'), path('sessionId'), body(), clientId);
  /**
   * Has no `sessionId` in its path and returns JSON, unlike the session updates above.
   */
  readonly v1AppointmentsAppointmentUidRecordingStartPost = this.operation('POST /v1/appointments/{appointmentUid}/recording/start', json(), path('appointmentUid'), body(), clientId);
  readonly v1AppointmentsAppointmentUidTranscriptPut = this.operation('PUT /v1/appointments/{appointmentUid}/transcript', noAccept(), path('appointmentUid'), body(), clientId);
}
