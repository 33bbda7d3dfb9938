/*
 * Declares two scheduler cache requests, an availability search and a conflict check, which carry
 * their criteria in the body, take the client id second and expect JSON back.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json } from '../../../base/api/rest-client';
import { SchedulerCacheClient } from '../../scheduler-cache/scheduler-cache-client';

@Injectable({ providedIn: 'root' })
export class SchedulerCacheAvailabilitySearchApi extends SchedulerCacheClient {
  readonly v1SchedulerCacheAvailabilitySearchPost = this.operation('POST /v1/scheduler-cache/availability-search', json(), body(), clientId);
  readonly v1SchedulerCacheCheckConflictsPut = this.operation('PUT /v1/scheduler-cache/check-conflicts', json(), body(), clientId);
}
