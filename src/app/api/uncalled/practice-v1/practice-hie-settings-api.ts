import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeHieSettingsApi extends PracticeV1Client {
  readonly v1HieSettingsEnabledGet = this.operation('GET /v1/hie-settings/enabled', json(), clientId);
  readonly v1HieSettingsGet = this.operation('GET /v1/hie-settings', json(), clientId);
  readonly v1HieSettingsHieFacilitiesFacilityUidGet = this.operation('GET /v1/hie-settings/{hie}/facilities/{facilityUid}', json(), path('hie'), path('facilityUid'), clientId);
  readonly v1HieSettingsHieFacilitiesFacilityUidPut = this.operation('PUT /v1/hie-settings/{hie}/facilities/{facilityUid}', noAccept(), path('hie'), path('facilityUid'), body(), clientId);
  readonly v1HieSettingsHieFacilitiesGet = this.operation('GET /v1/hie-settings/{hie}/facilities', json(), path('hie'), clientId);
  readonly v1HieSettingsHieGet = this.operation('GET /v1/hie-settings/{hie}', json(), path('hie'), clientId);
  readonly v1HieSettingsHieInsurancesGet = this.operation('GET /v1/hie-settings/{hie}/insurances', json(), path('hie'), clientId);
  readonly v1HieSettingsHieInsurancesInsuranceUidGet = this.operation('GET /v1/hie-settings/{hie}/insurances/{insuranceUid}', json(), path('hie'), path('insuranceUid'), clientId);
  readonly v1HieSettingsHieInsurancesInsuranceUidPut = this.operation('PUT /v1/hie-settings/{hie}/insurances/{insuranceUid}', noAccept(), path('hie'), path('insuranceUid'), body(), clientId);
  readonly v1HieSettingsHiePatientsGet = this.operation('GET /v1/hie-settings/{hie}/patients', json(), path('hie'), query('sendOnlyOverride'), clientId);
  readonly v1HieSettingsHiePatientsPatientUidGet = this.operation('GET /v1/hie-settings/{hie}/patients/{patientUid}', json(), path('hie'), path('patientUid'), clientId);
  readonly v1HieSettingsHiePatientsPatientUidPut = this.operation('PUT /v1/hie-settings/{hie}/patients/{patientUid}', noAccept(), path('hie'), path('patientUid'), body(), clientId);
  readonly v1HieSettingsHieProvidersGet = this.operation('GET /v1/hie-settings/{hie}/providers', json(), path('hie'), query('sendOnlyOverride'), clientId);
  readonly v1HieSettingsHieProvidersProviderUidGet = this.operation('GET /v1/hie-settings/{hie}/providers/{providerUid}', json(), path('hie'), path('providerUid'), clientId);
  readonly v1HieSettingsHieProvidersProviderUidPut = this.operation('PUT /v1/hie-settings/{hie}/providers/{providerUid}', noAccept(), path('hie'), path('providerUid'), body(), clientId);
  readonly v1HieSettingsHiePut = this.operation('PUT /v1/hie-settings/{hie}', noAccept(), path('hie'), body(), clientId);
}
