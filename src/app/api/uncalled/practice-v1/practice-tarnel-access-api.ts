import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeTarnelAccessApi extends PracticeV1Client {
  readonly v1TarnelAccessGet = this.operation('GET /v1/tarnel-access', json(), clientId);
  readonly v1TarnelAccessPost = this.operation('POST /v1/tarnel-access', noAccept(), body(), clientId);
}
