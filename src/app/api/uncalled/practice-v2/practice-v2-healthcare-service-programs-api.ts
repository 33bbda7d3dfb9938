/*
 * Declares V2 calls to read, create and update healthcare service programs and to fetch one
 * program's history.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, path } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2HealthcareServiceProgramsApi extends PracticeV2Client {
  readonly v2HealthcareServiceProgramsIdGet = this.operation('GET /v2/healthcare-service-programs/{id}', json(), path('id'));
  readonly v2HealthcareServiceProgramsIdHistoryGet = this.operation('GET /v2/healthcare-service-programs/{id}/history', json(), path('id'), clientId);
  readonly v2HealthcareServiceProgramsPost = this.operation('POST /v2/healthcare-service-programs', json(), body(), clientId);
  /**
   * The URL carries no id, unlike the reads, so the program to update has to be identified in the
   * body.
   */
  readonly v2HealthcareServiceProgramsPut = this.operation('PUT /v2/healthcare-service-programs', json(), body(), clientId);
}
