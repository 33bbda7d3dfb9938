/*
 * Declares the request for an appointment's patients; its two query names are sent with the
 * capital letters they have here.
 */
import { Injectable } from '@angular/core';
import { json, query } from '../../../base/api/rest-client';
import { TelehealthClient } from '../../telehealth/telehealth-client';

@Injectable({ providedIn: 'root' })
export class AppointmentPatientsService extends TelehealthClient {
  readonly v1AppointmentsPatientsGet = this.operation('GET /v1/appointments/patients', json(), query('AppointmentRid'), query('IsGroup'));
}
