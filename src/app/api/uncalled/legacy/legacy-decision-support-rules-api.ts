import { Injectable } from '@angular/core';
import { apiVersion, body, json, noAccept, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyDecisionSupportRulesApi extends LegacyClient {
  readonly decisionSupportRulesGetActiveDecisionSupportRules = this.operation('GET /api/decision-support-rules', json(), apiVersion);
  readonly decisionSupportRulesSetProvidersActiveDecisionSupportRules = this.operation('POST /api/decision-support-rules/providers', noAccept(), required(body('rules')), apiVersion);
  readonly decisionSupportRulesSetStaffActiveDecisionSupportRules = this.operation('POST /api/decision-support-rules/staff', noAccept(), required(body('rules')), apiVersion);
}
