import { Injectable } from '@angular/core';
import { apiVersion, json } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyClientContextApi extends LegacyClient {
  readonly clientContextGet = this.operation('GET /api/ClientContext', json(), apiVersion);
}
