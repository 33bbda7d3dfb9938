/*
 * Declares the V2 calls for batch eligibility rules: list, create, update, history, run and
 * switching a rule off or on. Only the reads and the create expect JSON; the others are declared
 * with noAccept().
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2BatchEligibilityRulesApi extends PracticeV2Client {
  readonly v2BatchEligibilityRulesGet = this.operation('GET /v2/batch-eligibility-rules', json(), clientId);
  readonly v2BatchEligibilityRulesIdHistoryGet = this.operation('GET /v2/batch-eligibility-rules/{id}/history', json(), path('id'), clientId);
  /**
   * Bodyless, with reactivate as its counterpart. No DELETE is declared here, so this is how a
   * rule is retired through this class.
   */
  readonly v2BatchEligibilityRulesIdInactivatePut = this.operation('PUT /v2/batch-eligibility-rules/{id}/inactivate', noAccept(), path('id'), clientId);
  readonly v2BatchEligibilityRulesIdPut = this.operation('PUT /v2/batch-eligibility-rules/{id}', noAccept(), path('id'), body(), clientId);
  readonly v2BatchEligibilityRulesIdReactivatePut = this.operation('PUT /v2/batch-eligibility-rules/{id}/reactivate', noAccept(), path('id'), clientId);
  /**
   * Takes only the rule id, so no run options can be passed.
   */
  readonly v2BatchEligibilityRulesIdRunPost = this.operation('POST /v2/batch-eligibility-rules/{id}/run', noAccept(), path('id'), clientId);
  readonly v2BatchEligibilityRulesPost = this.operation('POST /v2/batch-eligibility-rules', json(), body(), clientId);
}
