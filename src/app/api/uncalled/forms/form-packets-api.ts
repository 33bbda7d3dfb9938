/*
 * Lists, reads, audits, creates and updates packets, and switches them between active and
 * inactive.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path, query } from '../../../base/api/rest-client';
import { FormsClient } from '../../forms/forms-client';

@Injectable({ providedIn: 'root' })
export class FormPacketsApi extends FormsClient {
  readonly v1PacketsGet = this.operation('GET /v1/packets', json(), query('TemplateId'), query('Inactive'));
  /**
   * Sends no body: the route itself fixes the new state, with `v1PacketsIdInactivePut` as its
   * opposite.
   */
  readonly v1PacketsIdActivePut = this.operation('PUT /v1/packets/{id}/active', noAccept(), path('id'));
  readonly v1PacketsIdAuditGet = this.operation('GET /v1/packets/{id}/audit', json(), path('id'));
  readonly v1PacketsIdGet = this.operation('GET /v1/packets/{id}', json(), path('id'), query('Open'));
  readonly v1PacketsIdInactivePut = this.operation('PUT /v1/packets/{id}/inactive', noAccept(), path('id'));
  readonly v1PacketsIdPut = this.operation('PUT /v1/packets/{id}', noAccept(), path('id'), body());
  readonly v1PacketsPost = this.operation('POST /v1/packets', json(), body());
  /**
   * Works by its body and not by a packet id, unlike `v1PacketsIdInactivePut`.
   */
  readonly v1PacketsTemplatesInactivePut = this.operation('PUT /v1/packets/templates/inactive', noAccept(), body());
}
