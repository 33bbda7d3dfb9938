/*
 * Declares two V2 calls for batch eligibility reports: a POST that submits a body to the
 * collection and a GET that reads one report by id.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, path } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2BatchEligibilityReportsApi extends PracticeV2Client {
  readonly v2BatchEligibilityReportsIdGet = this.operation('GET /v2/batch-eligibility-reports/{id}', json(), path('id'), clientId);
  readonly v2BatchEligibilityReportsPost = this.operation('POST /v2/batch-eligibility-reports', json(), body(), clientId);
}
