/*
 * Lists, reads, audits, creates and updates form types. The POST declares a JSON answer but the
 * PUT doesn't, so read the form type again to see its stored state.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path, query } from '../../../base/api/rest-client';
import { FormsClient } from '../../forms/forms-client';

@Injectable({ providedIn: 'root' })
export class FormFormTypesApi extends FormsClient {
  /**
   * `Inactive` is not wrapped in `required`, so the list can be asked for without it.
   */
  readonly v1FormTypesGet = this.operation('GET /v1/form-types', json(), query('Inactive'));
  readonly v1FormTypesIdAuditGet = this.operation('GET /v1/form-types/{id}/audit', json(), path('id'));
  readonly v1FormTypesIdGet = this.operation('GET /v1/form-types/{id}', json(), path('id'));
  readonly v1FormTypesIdPut = this.operation('PUT /v1/form-types/{id}', noAccept(), path('id'), body());
  readonly v1FormTypesPost = this.operation('POST /v1/form-types', json(), body());
}
