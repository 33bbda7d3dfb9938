import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticePatientCommunicationsApi extends PracticeV1Client {
  readonly v1PatientCommunicationsReminderRulesAppointmentPut = this.operation('PUT /v1/patient-communications/reminder-rules/appointment', noAccept(), body(), clientId);
  readonly v1PatientCommunicationsReminderRulesAppointmentTypeGet = this.operation('GET /v1/patient-communications/reminder-rules/appointment/{type}', json(), path('type'), clientId);
}
