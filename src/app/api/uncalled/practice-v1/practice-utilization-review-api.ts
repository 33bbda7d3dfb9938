/*
 * Declares utilization review calls on the shared V1 client: two reports requested by POST, with
 * their criteria in the body, and one document download.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeUtilizationReviewApi extends PracticeV1Client {
  readonly v1UtilizationReviewAuthorizationOverviewPost = this.operation('POST /v1/utilization-review/authorization-overview', json(), body(), clientId);
  /**
   * The document is picked by a query value, not by a path segment.
   */
  readonly v1UtilizationReviewDownloadGet = this.operation('GET /v1/utilization-review/download', json(), query('documentId'), clientId);
  readonly v1UtilizationReviewWeeklyAttendancePost = this.operation('POST /v1/utilization-review/weekly-attendance', json(), body(), clientId);
}
