/*
 * Declares the request that has the scheduler cache look for conflicts; the body is the first
 * argument, the client id the second.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json } from '../../../base/api/rest-client';
import { SchedulerCacheClient } from '../../scheduler-cache/scheduler-cache-client';

@Injectable({ providedIn: 'root' })
export class SchedulerCacheFindConflictsApi extends SchedulerCacheClient {
  readonly v1SchedulerCacheFindConflictsPut = this.operation('PUT /v1/scheduler-cache/find-conflicts', json(), body(), clientId);
}
