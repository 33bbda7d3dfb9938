import { Injectable } from '@angular/core';
import { json, path, query, type Value } from '../../base/api/rest-client';
import { FormsClient } from './forms-client';

@Injectable({ providedIn: 'root' })
export class FormRequestTemplatesApi extends FormsClient {
  readonly v1RequestTemplatesGet = this.operation('GET /v1/request-templates', json(), query('PracticeUserId'), query('RequestId'), query<Value[]>('FormStatuses'), query<Value[]>('RequestStatuses'), query<Value[]>('SignerStatuses'), query('FilterByZUNASigningMethod'));
  readonly v1RequestTemplatesIdFormsPost = this.operation('POST /v1/request-templates/{id}/forms', json<string>(), path('id'));
  readonly v1RequestTemplatesIdGet = this.operation('GET /v1/request-templates/{id}', json(), path('id'));
}
