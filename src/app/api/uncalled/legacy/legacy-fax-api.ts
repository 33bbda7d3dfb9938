import { Injectable } from '@angular/core';
import { apiVersion, body, noAccept, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyFaxApi extends LegacyClient {
  readonly faxFaxFiles = this.operation('POST /api/Fax', noAccept(), required(body('faxDocumentsViewModel')), apiVersion);
}
