/*
 * Declares the V2 insurance company calls: listing, reading and creating companies, handling their
 * providers, and reaching the claims and patients tied to a payer. The same URL position is called
 * insuranceCompanyUid, payerUid or uid depending on the call, so the argument name changes with
 * the operation.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2InsuranceCompaniesApi extends PracticeV2Client {
  readonly v2InsuranceCompaniesGet = this.operation('GET /v2/insurance-companies', json(), clientId);
  readonly v2InsuranceCompaniesInsuranceCompanyUidHistoryGet = this.operation('GET /v2/insurance-companies/{insuranceCompanyUid}/history', json(), path('insuranceCompanyUid'), clientId);
  /**
   * The path segment is singular "provider" for this write but plural "providers" for the read
   * below.
   */
  readonly v2InsuranceCompaniesInsuranceCompanyUidProviderPost = this.operation('POST /v2/insurance-companies/{insuranceCompanyUid}/provider', noAccept(), path('insuranceCompanyUid'), body(), clientId);
  readonly v2InsuranceCompaniesInsuranceCompanyUidProvidersGet = this.operation('GET /v2/insurance-companies/{insuranceCompanyUid}/providers', json(), path('insuranceCompanyUid'), clientId);
  readonly v2InsuranceCompaniesPayerUidClaimsGet = this.operation('GET /v2/insurance-companies/{payerUid}/claims', json(), path('payerUid'), clientId);
  readonly v2InsuranceCompaniesPayerUidPatientsGet = this.operation('GET /v2/insurance-companies/{payerUid}/patients', json(), path('payerUid'), clientId);
  /**
   * Concerns claims; the next call is its counterpart for patient insurance records. They are
   * separate requests, so using one does not send the other.
   */
  readonly v2InsuranceCompaniesPayerUidUpdateClaimPatientResponsibilityTypePost = this.operation('POST /v2/insurance-companies/{payerUid}/update-claim-patient-responsibility-type', noAccept(), path('payerUid'), body(), clientId);
  readonly v2InsuranceCompaniesPayerUidUpdatePatientInsurancePatientResponsibilityTypePost = this.operation('POST /v2/insurance-companies/{payerUid}/update-patient-insurance-patient-responsibility-type', noAccept(), path('payerUid'), body(), clientId);
  readonly v2InsuranceCompaniesPost = this.operation('POST /v2/insurance-companies', json(), body(), clientId);
  /**
   * No company uid is in the URL, so the body has to say which companies the overrides concern.
   */
  readonly v2InsuranceCompaniesProviderOverridesPost = this.operation('POST /v2/insurance-companies/provider-overrides', noAccept(), body(), clientId);
  readonly v2InsuranceCompaniesUidGet = this.operation('GET /v2/insurance-companies/{uid}', json(), path('uid'), clientId);
}
