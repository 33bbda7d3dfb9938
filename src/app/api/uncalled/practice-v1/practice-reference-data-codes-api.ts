import { Injectable } from '@angular/core';
import { clientId, json, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeReferenceDataCodesApi extends PracticeV1Client {
  readonly v1ReferenceDataClaimFrequencyTypeCodesGet = this.operation('GET /v1/reference-data/claim-frequency-type-codes', json(), clientId);
  readonly v1ReferenceDataNationalDrugCodeQuantityTypesGet = this.operation('GET /v1/reference-data/national-drug-code-quantity-types', json(), clientId);
  readonly v1ReferenceDataNationalDrugCodesSearchGet = this.operation('GET /v1/reference-data/national-drug-codes/search', json(), query('searchFilter'), clientId);
  readonly v1ReferenceDataProviderSpecialtiesGet = this.operation('GET /v1/reference-data/provider-specialties', json(), clientId);
}
