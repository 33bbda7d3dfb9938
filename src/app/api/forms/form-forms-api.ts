import { Injectable } from '@angular/core';
import { body, noAccept, path, required } from '../../base/api/rest-client';
import type { SignerResponse } from './e-signature-form';
import { FormsClient } from './forms-client';

@Injectable({ providedIn: 'root' })
export class FormFormsApi extends FormsClient {
  readonly v1FormsFormIdSignersSignerIdFinalizePut = this.operation('PUT /v1/forms/{formId}/signers/{signerId}/finalize', noAccept(), path('signerId'), path('formId'), body());
  readonly v1FormsFormIdSignersSignerIdResponsesPost = this.operation('POST /v1/forms/{formId}/signers/{signerId}/responses', noAccept<string>(), required(body<SignerResponse>()), path('signerId'), path('formId'));
  readonly v1FormsFormIdSignersSignerIdSendReminderPut = this.operation('PUT /v1/forms/{formId}/signers/{signerId}/send-reminder', noAccept(), path('formId'), path('signerId'));
  readonly v1FormsFormIdSignersSignerIdSignaturesPost = this.operation('POST /v1/forms/{formId}/signers/{signerId}/signatures', noAccept(), required(body()), path('signerId'), path('formId'));
}
