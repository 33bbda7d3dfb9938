import { Injectable } from '@angular/core';
import { apiVersion, body, json, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyAuthApi extends LegacyClient {
  readonly authAuthenticate = this.operation('POST /api/Auth', json(), required(body('logonRequest')), apiVersion);
  readonly authSignOut = this.operation('POST /api/auth/signout', json(), apiVersion);
}
