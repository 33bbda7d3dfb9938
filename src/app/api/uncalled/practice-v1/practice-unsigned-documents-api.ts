/*
 * Declares a single GET listing unsigned documents, with no filter or paging input besides the
 * client id.
 */
import { Injectable } from '@angular/core';
import { clientId, json } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeUnsignedDocumentsApi extends PracticeV1Client {
  readonly v1UnsignedDocumentsGet = this.operation('GET /v1/unsigned-documents', json(), clientId);
}
