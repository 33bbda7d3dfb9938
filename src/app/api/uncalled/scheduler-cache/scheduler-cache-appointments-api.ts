/*
 * Declares requests for appointments in the scheduler cache, by uid, rid, provider or date, and
 * one that flushes the cache. Each field holds a function that takes its arguments in the order of
 * the listed parameters. The client id comes last and travels as a header, not in the address.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query } from '../../../base/api/rest-client';
import { SchedulerCacheClient } from '../../scheduler-cache/scheduler-cache-client';

@Injectable({ providedIn: 'root' })
export class SchedulerCacheAppointmentsApi extends SchedulerCacheClient {
  readonly v1SchedulerCacheAppointmentsAppointmentUidGet = this.operation('GET /v1/scheduler-cache/appointments/{appointmentUid}', json(), path('appointmentUid'), clientId);
  /**
   * Both ends may be null, and a null one is left out of the query.
   */
  readonly v1SchedulerCacheAppointmentsByDateRangeGet = this.operation('GET /v1/scheduler-cache/appointments/by-date-range', json(), query('start'), query('end'), clientId);
  readonly v1SchedulerCacheAppointmentsByProviderAndDateGet = this.operation('GET /v1/scheduler-cache/appointments/by-provider-and-date', json(), query('providerUid'), query('date'), clientId);
  readonly v1SchedulerCacheAppointmentsByProviderProviderUidEnrichedGet = this.operation('GET /v1/scheduler-cache/appointments/by-provider/{providerUid}/enriched', json(), path('providerUid'), query('startDate'), query('endDate'), clientId);
  readonly v1SchedulerCacheAppointmentsByProviderProviderUidGet = this.operation('GET /v1/scheduler-cache/appointments/by-provider/{providerUid}', json(), path('providerUid'), clientId);
  readonly v1SchedulerCacheAppointmentsByRidRidGet = this.operation('GET /v1/scheduler-cache/appointments/by-rid/{rid}', json(), path('rid'), clientId);
  /**
   * The body carries the selection, so the address stays short however many rids are asked for.
   */
  readonly v1SchedulerCacheAppointmentsByRidsPost = this.operation('POST /v1/scheduler-cache/appointments/by-rids', json(), body(), clientId);
  readonly v1SchedulerCacheFlushPost = this.operation('POST /v1/scheduler-cache/flush', noAccept(), clientId);
}
