import { Injectable } from '@angular/core';
import { apiVersion, json } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyPatientPaymentTypesApi extends LegacyClient {
  readonly patientPaymentTypesGetPaymentTypes = this.operation('GET /api/patient-payment-types', json(), apiVersion);
}
