import { Injectable } from '@angular/core';
import { clientId, json, noAccept, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeDocumentSessionsApi extends PracticeV1Client {
  readonly v1DocumentSessionsGet = this.operation('GET /v1/document-sessions', json(), clientId);
  readonly v1DocumentSessionsSkipNoteGet = this.operation('GET /v1/document-sessions/skip-note', noAccept(), query('rId'), clientId);
}
