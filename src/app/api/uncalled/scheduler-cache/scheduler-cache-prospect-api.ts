/*
 * Declares the request for one prospect's appointments. The prospect id is required, as it fills a
 * place in the path; type and dates are left out of the query when null.
 */
import { Injectable } from '@angular/core';
import { clientId, json, path, query } from '../../../base/api/rest-client';
import { SchedulerCacheClient } from '../../scheduler-cache/scheduler-cache-client';

@Injectable({ providedIn: 'root' })
export class SchedulerCacheProspectApi extends SchedulerCacheClient {
  readonly v1SchedulerCacheProspectProspectIdAppointmentsGet = this.operation('GET /v1/scheduler-cache/prospect/{prospectId}/appointments', json(), path('prospectId'), query('appointmentType'), query('startDate'), query('endDate'), clientId);
}
