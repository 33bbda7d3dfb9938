/*
 * Declares a single read of the patient types, which takes no input besides apiVersion.
 */
import { Injectable } from '@angular/core';
import { apiVersion, json } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyPatientsTypeApi extends LegacyClient {
  readonly patientsTypeGet = this.operation('GET /api/PatientsType', json(), apiVersion);
}
