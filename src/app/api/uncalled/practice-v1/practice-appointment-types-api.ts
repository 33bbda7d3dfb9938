/*
 * Declares reads and writes for appointment types, all with JSON results, plus a history lookup
 * for one `rid`.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeAppointmentTypesApi extends PracticeV1Client {
  /**
   * The only operation here without the `clientId` descriptor.
   */
  readonly v1AppointmentTypesGet = this.operation('GET /v1/appointment-types', json());
  readonly v1AppointmentTypesPost = this.operation('POST /v1/appointment-types', json(), body(), clientId);
  /**
   * The URL holds no `rid`, so the type being updated must be identified in the body.
   */
  readonly v1AppointmentTypesPut = this.operation('PUT /v1/appointment-types', json(), body(), clientId);
  readonly v1AppointmentTypesRidHistoryGet = this.operation('GET /v1/appointment-types/{rid}/history', json(), path('rid'), clientId);
}
