/*
 * Declares one POST that sends a documentRequest body together with two query flags, isException
 * and createException, which both have to be given.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyTemplatedDocumentsApi extends LegacyClient {
  readonly templatedDocumentsPost = this.operation('POST /api/TemplatedDocuments', json(), required(body('documentRequest')), required(query('isException')), required(query('createException')), apiVersion);
}
