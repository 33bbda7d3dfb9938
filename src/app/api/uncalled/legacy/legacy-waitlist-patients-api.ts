/*
 * Declares the calls that list, save and deactivate waitlist patients and read their history.
 * Listing and saving share the WaitlistPatients route, while the others use waitlist-patients.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, noAccept, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyWaitlistPatientsApi extends LegacyClient {
  /**
   * The body holds the ids, so one PUT can cover several entries.
   */
  readonly waitlistPatientsDeactivateWaitlistPatients = this.operation('PUT /api/waitlist-patients/deactivate', noAccept(), required(body('waitlistPatientIds')), apiVersion);
  readonly waitlistPatientsGetHistory = this.operation('GET /api/waitlist-patients/history', json(), required(query('waitlistPatientId')), apiVersion);
  readonly waitlistPatientsGetWaitlistPatients = this.operation('GET /api/WaitlistPatients', json(), apiVersion);
  /**
   * Selects by patientUid, whereas history is selected by waitlistPatientId, so the two keys are
   * not interchangeable.
   */
  readonly waitlistPatientsGetWaitlistPatientsByPatientUid = this.operation('GET /api/waitlist-patients/by-patient', json(), required(query('patientUid')), apiVersion);
  readonly waitlistPatientsSaveWaitlistPatient = this.operation('POST /api/WaitlistPatients', json(), required(body('group')), apiVersion);
}
