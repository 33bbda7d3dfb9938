/*
 * Declares the V2 calls for submitted insurance updates: list, read, annotate, delete and look up
 * a patient's pending changes. Unlike the demographic updates class, it declares no save call.
 */
import { Injectable } from '@angular/core';
import { clientId, json, noAccept, path, query, required } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2PatientInsuranceUpdatesApi extends PracticeV2Client {
  readonly v2PatientInsuranceUpdatesGet = this.operation('GET /v2/patient-insurance-updates', json(), clientId);
  readonly v2PatientInsuranceUpdatesInsuranceInformationIdDelete = this.operation('DELETE /v2/patient-insurance-updates/{insuranceInformationId}', noAccept(), path('insuranceInformationId'), clientId);
  readonly v2PatientInsuranceUpdatesInsuranceInformationIdGet = this.operation('GET /v2/patient-insurance-updates/{insuranceInformationId}', json(), path('insuranceInformationId'), clientId);
  /**
   * The note text is a query value; no body is declared.
   */
  readonly v2PatientInsuranceUpdatesInsuranceInformationIdNotesPost = this.operation('POST /v2/patient-insurance-updates/{insuranceInformationId}/notes', noAccept(), path('insuranceInformationId'), query('notes'), clientId);
  /**
   * The literal "pending-changes" takes the place of insuranceInformationId, and the patient is
   * given by a required query value.
   */
  readonly v2PatientInsuranceUpdatesPendingChangesGet = this.operation('GET /v2/patient-insurance-updates/pending-changes', json(), required(query('patientUid')), clientId);
}
