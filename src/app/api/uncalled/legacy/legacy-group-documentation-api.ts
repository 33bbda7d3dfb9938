import { Injectable } from '@angular/core';
import { apiVersion, json, noAccept, path, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyGroupDocumentationApi extends LegacyClient {
  readonly groupDocumentationGetGroupDocumentDetail = this.operation('GET /api/group-documentation/get-detail/{id}', json(), path('id'), apiVersion);
  readonly groupDocumentationSkipDocumentation = this.operation('PUT /api/group-documentation/skip-documentation', noAccept(), required(query('id')), apiVersion);
}
