/*
 * Declares a single V2 GET that reads one appointment, addressed by its uid in the path and
 * expecting JSON.
 */
import { Injectable } from '@angular/core';
import { clientId, json, path } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2AppointmentsApi extends PracticeV2Client {
  readonly v2AppointmentsAppointmentUidGet = this.operation('GET /v2/appointments/{appointmentUid}', json(), path('appointmentUid'), clientId);
}
