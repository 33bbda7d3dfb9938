import { Injectable } from '@angular/core';
import { apiVersion, json, noAccept, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyImpersonationApi extends LegacyClient {
  readonly impersonationEndImpersonation = this.operation('POST /api/impersonation/stop', noAccept(), apiVersion);
  readonly impersonationGetProviders = this.operation('GET /api/impersonation/available-providers', json(), apiVersion);
  readonly impersonationImpersonate = this.operation('POST /api/impersonation/start', noAccept(), required(query('providerUserId')), apiVersion);
}
