/*
 * Declares one availability search, sent as POST with its criteria in a body and without
 * `clientId`.
 */
import { Injectable } from '@angular/core';
import { body, json } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeAvailabilitySearchApi extends PracticeV1Client {
  readonly v1AvailabilitySearchPost = this.operation('POST /v1/availability-search', json(), body());
}
