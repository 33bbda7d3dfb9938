import { Injectable } from '@angular/core';
import { apiVersion, json, path } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyELabsLinksApi extends LegacyClient {
  readonly eLabsLinksNewELabRequestUri = this.operation('GET /api/labs/new-request-uri/{patientId}', json(), path('patientId'), apiVersion);
  readonly eLabsLinksPendingRequestsStatusUri = this.operation('GET /api/labs/pending-requests-status-uri', json(), apiVersion);
}
