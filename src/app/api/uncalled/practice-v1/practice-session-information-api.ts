import { Injectable } from '@angular/core';
import { clientId, noAccept } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeSessionInformationApi extends PracticeV1Client {
  readonly v1SessionInformationGet = this.operation('GET /v1/session-information', noAccept(), clientId);
}
