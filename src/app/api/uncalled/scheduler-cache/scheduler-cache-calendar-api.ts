/*
 * Declares the scheduler cache's calendar request, a POST whose criteria go in the body and whose
 * client id goes in a header.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json } from '../../../base/api/rest-client';
import { SchedulerCacheClient } from '../../scheduler-cache/scheduler-cache-client';

@Injectable({ providedIn: 'root' })
export class SchedulerCacheCalendarApi extends SchedulerCacheClient {
  readonly v1SchedulerCacheCalendarPost = this.operation('POST /v1/scheduler-cache/calendar', json(), body(), clientId);
}
