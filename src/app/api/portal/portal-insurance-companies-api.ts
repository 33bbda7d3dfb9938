/*
 * Describes two reads of a patient's insurance companies, the whole list or a single entry.
 */
import { Injectable } from '@angular/core';
import { json, path } from '../../base/api/rest-client';
import type { InsuranceCompany } from './insurance';
import type { ItemList } from './paged-result';
import { PortalClient } from './portal-client';

@Injectable({ providedIn: 'root' })
export class PortalInsuranceCompaniesApi extends PortalClient {
  readonly v1PatientsPatientUidInsuranceCompaniesGet = this.operation('GET /v1/patients/{patientUid}/insurance-companies', json<ItemList<InsuranceCompany>>(), path('patientUid'));
  /**
   * `id` is declared before `patientUid`, though it comes later in the address: the names, not the
   * order, tie them to the placeholders.
   */
  readonly v1PatientsPatientUidInsuranceCompaniesIdGet = this.operation('GET /v1/patients/{patientUid}/insurance-companies/{id}', json<InsuranceCompany>(), path('id'), path('patientUid'));
}
