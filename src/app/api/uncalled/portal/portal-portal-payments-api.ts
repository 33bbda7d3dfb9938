/*
 * Declares a balance read and a payment submission for one patient, both addressed by
 * `patientUid`.
 */
import { Injectable } from '@angular/core';
import { body, json, path, required } from '../../../base/api/rest-client';
import { PortalClient } from '../../portal/portal-client';

@Injectable({ providedIn: 'root' })
export class PortalPortalPaymentsApi extends PortalClient {
  readonly v1PatientsPatientUidPortalPaymentsBalancesGet = this.operation('GET /v1/patients/{patientUid}/portal-payments/balances', json(), path('patientUid'));
  /**
   * The body is `required` and precedes `patientUid` in the descriptor list.
   */
  readonly v1PatientsPatientUidPortalPaymentsPost = this.operation('POST /v1/patients/{patientUid}/portal-payments', json(), required(body()), path('patientUid'));
}
