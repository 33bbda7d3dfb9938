import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticePatientMeasurementsApi extends PracticeV1Client {
  readonly v1PatientMeasurementsInterpretationCodeListGet = this.operation('GET /v1/patient/measurements/interpretation-code-list', noAccept(), clientId);
  readonly v1PatientMeasurementsRidHistoryGet = this.operation('GET /v1/patient/measurements/{rid}/history', json(), path('rid'), clientId);
  readonly v1PatientPatientUidMeasurementsGet = this.operation('GET /v1/patient/{patientUid}/measurements', json(), path('patientUid'), clientId);
  readonly v1PatientPatientUidMeasurementsMeasurementTypeIdActivateRidPatch = this.operation('PATCH /v1/patient/{patientUid}/measurements/{measurementTypeId}/activate/{rid}', noAccept(), path('patientUid'), path('measurementTypeId'), path('rid'), clientId);
  readonly v1PatientPatientUidMeasurementsMeasurementTypeIdGet = this.operation('GET /v1/patient/{patientUid}/measurements/{measurementTypeId}', json(), path('measurementTypeId'), path('patientUid'), clientId);
  readonly v1PatientPatientUidMeasurementsMeasurementTypeIdInactivateRidPatch = this.operation('PATCH /v1/patient/{patientUid}/measurements/{measurementTypeId}/inactivate/{rid}', noAccept(), path('patientUid'), path('measurementTypeId'), path('rid'), clientId);
  readonly v1PatientPatientUidMeasurementsPost = this.operation('POST /v1/patient/{patientUid}/measurements', json(), path('patientUid'), body(), clientId);
  readonly v1PatientPatientUidMeasurementsPut = this.operation('PUT /v1/patient/{patientUid}/measurements', noAccept(), path('patientUid'), body(), clientId);
}
