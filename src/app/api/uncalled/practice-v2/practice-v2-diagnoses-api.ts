/*
 * Declares the V2 diagnosis calls, which fall into two groups: the general diagnosis list, with
 * lookup and search, and the diagnoses held for one patient under /for-patient/{patientUid}.
 * Billing diagnoses can be set at three levels: patient default, several providers at once, or one
 * provider.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2DiagnosesApi extends PracticeV2Client {
  /**
   * Add and edit share one URL; the verb separates them, and only the add expects JSON back.
   */
  readonly addPatientDiagnosis = this.operation('POST /v2/diagnoses/for-patient/{patientUid}', json(), path('patientUid'), body(), clientId);
  readonly editPatientDiagnosis = this.operation('PUT /v2/diagnoses/for-patient/{patientUid}', noAccept(), path('patientUid'), body(), clientId);
  readonly setDefaultBillingDiagnoses = this.operation('PUT /v2/diagnoses/for-patient/{patientUid}/billing-diagnoses', noAccept(), path('patientUid'), body(), clientId);
  /**
   * No provider is in the URL, so the providers concerned have to be named in the body; the
   * single-provider variant below takes providerUid from the path.
   */
  readonly setMultiplePatientProvidersBillingDiagnoses = this.operation('PUT /v2/diagnoses/for-patient/{patientUid}/provider-billing-diagnoses', noAccept(), path('patientUid'), body(), clientId);
  readonly setPatientProviderBillingDiagnoses = this.operation('PUT /v2/diagnoses/for-patient/{patientUid}/provider/{providerUid}/billing-diagnoses', noAccept(), path('patientUid'), path('providerUid'), body(), clientId);
  /**
   * The literal "all" sits where the next call has {diagnosisUid}, so it cannot serve as a uid.
   */
  readonly v2DiagnosesAllGet = this.operation('GET /v2/diagnoses/all', json(), clientId);
  readonly v2DiagnosesDiagnosisUidGet = this.operation('GET /v2/diagnoses/{diagnosisUid}', json(), path('diagnosisUid'), clientId);
  /**
   * The patient goes in the query string here, not in the path.
   */
  readonly v2DiagnosesExternalSyncPut = this.operation('PUT /v2/diagnoses/external-sync', noAccept(), query('patientUid'), clientId);
  /**
   * The diagnosis value itself is sent as a query parameter; there is no body.
   */
  readonly v2DiagnosesForPatientPatientUidAxisVDiagnosisPost = this.operation('POST /v2/diagnoses/for-patient/{patientUid}/axis-v-diagnosis', noAccept(), path('patientUid'), query('axisVDiagnosis'), clientId);
  readonly v2DiagnosesForPatientPatientUidGet = this.operation('GET /v2/diagnoses/for-patient/{patientUid}', json(), path('patientUid'), clientId);
  readonly v2DiagnosesForPatientPatientUidHistoryGet = this.operation('GET /v2/diagnoses/for-patient/{patientUid}/history', json(), path('patientUid'), clientId);
  readonly v2DiagnosesFromIcd10Icd10DiagnosisRidPost = this.operation('POST /v2/diagnoses/from-icd10/{icd10DiagnosisRid}', json(), path('icd10DiagnosisRid'), clientId);
  /**
   * A read made by POST so that the search criteria can travel in the body.
   */
  readonly v2DiagnosesSearchPost = this.operation('POST /v2/diagnoses/search', json(), body(), clientId);
}
