/*
 * Declares reads of the scheduler cache's waitlist, without a filter or for one patient, whose uid
 * is required because it fills a place in the path.
 */
import { Injectable } from '@angular/core';
import { clientId, json, path } from '../../../base/api/rest-client';
import { SchedulerCacheClient } from '../../scheduler-cache/scheduler-cache-client';

@Injectable({ providedIn: 'root' })
export class SchedulerCacheWaitlistApi extends SchedulerCacheClient {
  readonly v1SchedulerCacheWaitlistByPatientPatientUidGet = this.operation('GET /v1/scheduler-cache/waitlist/by-patient/{patientUid}', json(), path('patientUid'), clientId);
  readonly v1SchedulerCacheWaitlistGet = this.operation('GET /v1/scheduler-cache/waitlist', json(), clientId);
}
