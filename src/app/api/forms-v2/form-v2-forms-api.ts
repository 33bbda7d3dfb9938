import { Injectable } from '@angular/core';
import { body, json, noAccept, path, query, required } from '../../base/api/rest-client';
import type { ESignatureForm, FormStatus } from '../forms/e-signature-form';
import { FormsV2Client } from './forms-v2-client';

@Injectable({ providedIn: 'root' })
export class FormV2FormsApi extends FormsV2Client {
  readonly v2FormsGet = this.operation('GET /v2/forms', json<ESignatureForm[]>([]), query('PatientUid'), query('ProviderId'), query('GuarantorId'), query('GuardianId'), query('RelatedPersonId'), query<FormStatus[]>('Status'), query('MessageId'));
  readonly v2FormsIdDelete = this.operation('DELETE /v2/forms/{id}', noAccept(), path('id'));
  readonly v2FormsIdFinalizePut = this.operation('PUT /v2/forms/{id}/finalize', noAccept(), path('id'));
  readonly v2FormsIdGet = this.operation('GET /v2/forms/{id}', json<ESignatureForm>(), path('id'), query('PracticeUserId'), query('SignerId'));
  readonly v2FormsIdPut = this.operation('PUT /v2/forms/{id}', noAccept(), required(body()), path('id'));
  readonly v2FormsPost = this.operation('POST /v2/forms', json(), required(body()));
}
