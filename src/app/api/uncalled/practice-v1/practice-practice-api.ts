import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticePracticeApi extends PracticeV1Client {
  readonly v1PracticeAutomatedPaymentGet = this.operation('GET /v1/practice/automated-payment', json(), clientId);
  readonly v1PracticeAutomatedPaymentPost = this.operation('POST /v1/practice/automated-payment', json(), body(), clientId);
  readonly v1PracticeEdiConfigGet = this.operation('GET /v1/practice/edi-config', json(), clientId);
  readonly v1PracticeGet = this.operation('GET /v1/practice', json(), clientId);
  readonly v1PracticeHistoryGet = this.operation('GET /v1/practice/history', json(), clientId);
  readonly v1PracticeMobileNotesHeaderGet = this.operation('GET /v1/practice/mobile-notes-header', json(), clientId);
  readonly v1PracticeMobileNotesHeaderPut = this.operation('PUT /v1/practice/mobile-notes-header', noAccept(), body(), clientId);
  readonly v1PracticePut = this.operation('PUT /v1/practice', noAccept(), body(), clientId);
}
