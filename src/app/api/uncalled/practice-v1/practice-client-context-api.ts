/*
 * Declares one JSON read of the client context, whose only input is the `clientId` descriptor.
 */
import { Injectable } from '@angular/core';
import { clientId, json } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeClientContextApi extends PracticeV1Client {
  readonly v1ClientContextGet = this.operation('GET /v1/client/context', json(), clientId);
}
