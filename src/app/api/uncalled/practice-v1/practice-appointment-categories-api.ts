/*
 * Declares the list and create operations for appointment categories on one shared URL.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeAppointmentCategoriesApi extends PracticeV1Client {
  readonly v1AppointmentCategoriesGet = this.operation('GET /v1/appointment-categories', json(), clientId);
  /**
   * Uses `noAccept()`, so a caller wanting the stored categories has the GET above.
   */
  readonly v1AppointmentCategoriesPost = this.operation('POST /v1/appointment-categories', noAccept(), body(), clientId);
}
