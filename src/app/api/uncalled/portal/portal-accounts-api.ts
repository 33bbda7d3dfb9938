/*
 * Declares one POST that targets a patient's accounts, taking `patientUid` from the path and the
 * details from a body.
 */
import { Injectable } from '@angular/core';
import { body, noAccept, path } from '../../../base/api/rest-client';
import { PortalClient } from '../../portal/portal-client';

@Injectable({ providedIn: 'root' })
export class PortalAccountsApi extends PortalClient {
  readonly v1PatientsPatientUidAccountsPost = this.operation('POST /v1/patients/{patientUid}/accounts', noAccept(), path('patientUid'), body());
}
