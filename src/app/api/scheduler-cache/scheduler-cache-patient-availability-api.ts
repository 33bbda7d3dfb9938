/*
 * Describes the search for free slots for one patient. It is a POST because the criteria, with
 * their lists of providers, facilities and weekdays, travel in the body.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, path } from '../../base/api/rest-client';
import type { PatientAvailabilityDto, PatientAvailabilityRequest } from './availability';
import { SchedulerCacheClient } from './scheduler-cache-client';

@Injectable({ providedIn: 'root' })
export class SchedulerCachePatientAvailabilityApi extends SchedulerCacheClient {
  readonly v1SchedulerCacheAvailabilityPatientPortalPatientUidPost = this.operation('POST /v1/scheduler-cache/availability/patient-portal/{patientUid}', json<PatientAvailabilityDto>(), path('patientUid'), body<PatientAvailabilityRequest>(), clientId);
}
