import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query, type Value } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeProvidersApi extends PracticeV1Client {
  readonly v1ProvidersAllGet = this.operation('GET /v1/providers/all', json(), clientId);
  readonly v1ProvidersAllowedGet = this.operation('GET /v1/providers/allowed', json(), clientId);
  readonly v1ProvidersAvailabilityGet = this.operation('GET /v1/providers/availability', json(), query<Value[]>('providers'), clientId);
  readonly v1ProvidersPost = this.operation('POST /v1/providers', json(), body(), clientId);
  readonly v1ProvidersProviderRidGetGet = this.operation('GET /v1/providers/{providerRid}/get', json(), path('providerRid'), clientId);
  readonly v1ProvidersProviderUidAdminHistoryGet = this.operation('GET /v1/providers/{providerUid}/admin-history', json(), path('providerUid'), query('userRid'), clientId);
  readonly v1ProvidersProviderUidAppointmentsToUpdateOnSupervisorChangePost = this.operation('POST /v1/providers/{providerUid}/appointments-to-update-on-supervisor-change', json(), path('providerUid'), body(), clientId);
  readonly v1ProvidersProviderUidAvailabilityGet = this.operation('GET /v1/providers/{providerUid}/availability', json(), path('providerUid'), clientId);
  readonly v1ProvidersProviderUidAvailabilityRulesGet = this.operation('GET /v1/providers/{providerUid}/availability-rules', json(), path('providerUid'), clientId);
  readonly v1ProvidersProviderUidGet = this.operation('GET /v1/providers/{providerUid}', json(), path('providerUid'), clientId);
  readonly v1ProvidersProviderUidHistoryGet = this.operation('GET /v1/providers/{providerUid}/history', json(), path('providerUid'), clientId);
  readonly v1ProvidersProviderUidInsurancesGet = this.operation('GET /v1/providers/{providerUid}/insurances', json(), path('providerUid'), clientId);
  readonly v1ProvidersProviderUidTreatmentProfileGet = this.operation('GET /v1/providers/{providerUid}/treatment-profile', json(), path('providerUid'), clientId);
  readonly v1ProvidersProviderUidUpdateAppointmentSupervisorPost = this.operation('POST /v1/providers/{providerUid}/update-appointment-supervisor', noAccept(), path('providerUid'), body(), clientId);
}
