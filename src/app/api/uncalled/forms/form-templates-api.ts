/*
 * Lists, reads, audits and creates templates under v1 and switches them between active and
 * inactive. Updating one by id is not among these calls; `FormV2TemplatesApi` declares that under
 * v2.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path, query, required } from '../../../base/api/rest-client';
import { FormsClient } from '../../forms/forms-client';

@Injectable({ providedIn: 'root' })
export class FormTemplatesApi extends FormsClient {
  readonly v1TemplatesGet = this.operation('GET /v1/templates', json(), query('RefName'), query('Inactive'));
  /**
   * Needs only the id, since the route itself names the new state.
   */
  readonly v1TemplatesIdActivePut = this.operation('PUT /v1/templates/{id}/active', noAccept(), path('id'));
  readonly v1TemplatesIdAuditGet = this.operation('GET /v1/templates/{id}/audit', json(), path('id'));
  readonly v1TemplatesIdGet = this.operation('GET /v1/templates/{id}', json(), path('id'), query('Open'));
  readonly v1TemplatesIdInactivePut = this.operation('PUT /v1/templates/{id}/inactive', noAccept(), path('id'));
  readonly v1TemplatesPost = this.operation('POST /v1/templates', json(), required(body()));
}
