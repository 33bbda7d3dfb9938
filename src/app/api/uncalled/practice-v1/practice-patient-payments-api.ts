import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticePatientPaymentsApi extends PracticeV1Client {
  readonly v1PatientPaymentsGet = this.operation('GET /v1/patientPayments', json(), clientId);
  readonly v1PatientPaymentsPost = this.operation('POST /v1/patientPayments', json(), body(), clientId);
  readonly v1PatientPaymentsPut = this.operation('PUT /v1/patientPayments', noAccept(), body(), clientId);
}
