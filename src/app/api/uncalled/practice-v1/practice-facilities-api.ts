import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query, type Value } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeFacilitiesApi extends PracticeV1Client {
  readonly v1FacilitiesAvailabilityGet = this.operation('GET /v1/facilities/availability', json(), query<Value[]>('facilities'), clientId);
  readonly v1FacilitiesFacilityIdProviderGet = this.operation('GET /v1/facilities/{facilityId}/provider', json(), path('facilityId'), clientId);
  readonly v1FacilitiesFacilityUidAvailabilityGet = this.operation('GET /v1/facilities/{facilityUid}/availability', json(), path('facilityUid'), clientId);
  readonly v1FacilitiesFacilityUidGet = this.operation('GET /v1/facilities/{facilityUid}', json(), path('facilityUid'), clientId);
  readonly v1FacilitiesFacilityUidHistoryGet = this.operation('GET /v1/facilities/{facilityUid}/history', json(), path('facilityUid'), clientId);
  readonly v1FacilitiesGridGet = this.operation('GET /v1/facilities/grid', json(), clientId);
  readonly v1FacilitiesLocationGet = this.operation('GET /v1/facilities/location', json(), clientId);
  readonly v1FacilitiesPatientFacilityGet = this.operation('GET /v1/facilities/patient-facility', json(), query('patientUid'), clientId);
  readonly v1FacilitiesPost = this.operation('POST /v1/facilities', json(), body(), clientId);
  readonly v1FacilitiesProviderPost = this.operation('POST /v1/facilities/provider', noAccept(), body(), clientId);
}
