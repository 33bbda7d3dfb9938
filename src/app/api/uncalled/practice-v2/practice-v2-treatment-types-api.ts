/*
 * Declares V2 calls to list, read, create and update treatment types and to read their history.
 * Both writes use noAccept() and put the record in the body, with no uid in the URL.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2TreatmentTypesApi extends PracticeV2Client {
  /**
   * The query names are capitalised, including the inner capital in IncludeInActive.
   */
  readonly v2TreatmentTypesGet = this.operation('GET /v2/treatment-types', json(), query('IncludeInActive'), query('Name'), clientId);
  readonly v2TreatmentTypesPost = this.operation('POST /v2/treatment-types', noAccept(), body(), clientId);
  readonly v2TreatmentTypesPut = this.operation('PUT /v2/treatment-types', noAccept(), body(), clientId);
  readonly v2TreatmentTypesTreatmentTypeUidGet = this.operation('GET /v2/treatment-types/{treatmentTypeUid}', json(), path('treatmentTypeUid'), clientId);
  readonly v2TreatmentTypesTreatmentTypeUidHistoryGet = this.operation('GET /v2/treatment-types/{treatmentTypeUid}/history', json(), path('treatmentTypeUid'), clientId);
}
