/*
 * Declares a single V2 GET that lists clients as JSON, with no filter besides the client id.
 */
import { Injectable } from '@angular/core';
import { clientId, json } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2ClientsApi extends PracticeV2Client {
  readonly v2ClientsGet = this.operation('GET /v2/clients', json(), clientId);
}
