/*
 * Declares the requests for scheduling rules, for one provider by path or for several by query.
 */
import { Injectable } from '@angular/core';
import { clientId, json, path, query, type Value } from '../../../base/api/rest-client';
import { SchedulerCacheClient } from '../../scheduler-cache/scheduler-cache-client';

@Injectable({ providedIn: 'root' })
export class SchedulerCacheSchedulingRulesApi extends SchedulerCacheClient {
  readonly v1SchedulerCacheSchedulingRulesByProviderProviderUidGet = this.operation('GET /v1/scheduler-cache/scheduling-rules/by-provider/{providerUid}', json(), path('providerUid'), clientId);
  /**
   * Repeats the key for a list: ['a', 'b'] becomes providerUids=a&providerUids=b, and an empty
   * list adds no key.
   */
  readonly v1SchedulerCacheSchedulingRulesByProvidersGet = this.operation('GET /v1/scheduler-cache/scheduling-rules/by-providers', json(), query<Value[]>('providerUids'), clientId);
}
