/*
 * Updates a template by id through one v2 endpoint; its body is wrapped in `required`, and no JSON
 * answer is declared.
 */
import { Injectable } from '@angular/core';
import { body, noAccept, path, required } from '../../../base/api/rest-client';
import { FormsV2Client } from '../../forms-v2/forms-v2-client';

@Injectable({ providedIn: 'root' })
export class FormV2TemplatesApi extends FormsV2Client {
  readonly v2TemplatesIdPut = this.operation('PUT /v2/templates/{id}', noAccept(), required(body()), path('id'));
}
