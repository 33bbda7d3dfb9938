import { Injectable } from '@angular/core';
import { json, path } from '../../base/api/rest-client';
import { PortalClient } from './portal-client';

@Injectable({ providedIn: 'root' })
export class PortalElavonCredentialsApi extends PortalClient {
  readonly v1PatientsPatientUidCheckoutjsUrlGet = this.operation('GET /v1/patients/{patientUid}/checkoutjs-url', json<string>(), path('patientUid'));
  readonly v1PatientsPatientUidPaymentCredentialsGet = this.operation('GET /v1/patients/{patientUid}/payment-credentials', json(), path('patientUid'));
  readonly v1PatientsPatientUidPaymentTokensGet = this.operation('GET /v1/patients/{patientUid}/payment-tokens', json<string>(), path('patientUid'));
  readonly v1PatientsPatientUidPaywithconvergejsUrlGet = this.operation('GET /v1/patients/{patientUid}/paywithconvergejs-url', json<string>(), path('patientUid'));
}
