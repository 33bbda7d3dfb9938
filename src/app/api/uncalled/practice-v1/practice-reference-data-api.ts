import { Injectable } from '@angular/core';
import { clientId, json, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeReferenceDataApi extends PracticeV1Client {
  readonly v1ReferenceDataFacilitiesActiveGet = this.operation('GET /v1/reference-data/facilities/active', json(), clientId);
  readonly v1ReferenceDataFacilitiesFacilityUidGet = this.operation('GET /v1/reference-data/facilities/{facilityUid}', json(), path('facilityUid'), clientId);
  readonly v1ReferenceDataFacilitiesGet = this.operation('GET /v1/reference-data/facilities', json(), clientId);
  readonly v1ReferenceDataOutsideProvidersActiveGet = this.operation('GET /v1/reference-data/outside-providers/active', json(), clientId);
  readonly v1ReferenceDataOutsideProvidersGet = this.operation('GET /v1/reference-data/outside-providers', json(), clientId);
  readonly v1ReferenceDataProviderTypesActiveGet = this.operation('GET /v1/reference-data/provider-types/active', json(), clientId);
  readonly v1ReferenceDataProviderTypesGet = this.operation('GET /v1/reference-data/provider-types', json(), clientId);
  readonly v1ReferenceDataProvidersActiveGet = this.operation('GET /v1/reference-data/providers/active', json(), clientId);
  readonly v1ReferenceDataProvidersGet = this.operation('GET /v1/reference-data/providers', json(), clientId);
  readonly v1ReferenceDataProvidersProviderUidGet = this.operation('GET /v1/reference-data/providers/{providerUid}', json(), path('providerUid'), clientId);
  readonly v1ReferenceDataTransactionCodesActiveGet = this.operation('GET /v1/reference-data/transaction-codes/active', json(), clientId);
  readonly v1ReferenceDataTransactionCodesGet = this.operation('GET /v1/reference-data/transaction-codes', json(), clientId);
  readonly v1ReferenceDataTransactionCodesTransactionCodeUidGet = this.operation('GET /v1/reference-data/transaction-codes/{transactionCodeUid}', json(), path('transactionCodeUid'), clientId);
}
