import { Injectable } from '@angular/core';
import { apiVersion, json } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyKeepAliveApi extends LegacyClient {
  readonly keepAliveKeepAlive = this.operation('GET /api/KeepAlive', json(), apiVersion);
}
