/*
 * Declares one JSON read of a patient's information, addressed by `patientUid` in the path without
 * `clientId`.
 */
import { Injectable } from '@angular/core';
import { json, path } from '../../../base/api/rest-client';
import { PortalClient } from '../../portal/portal-client';

@Injectable({ providedIn: 'root' })
export class PortalPatientInfoApi extends PortalClient {
  readonly v1PatientsPatientUidInfoGet = this.operation('GET /v1/patients/{patientUid}/info', json(), path('patientUid'));
}
