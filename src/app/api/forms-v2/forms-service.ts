import { Injectable } from '@angular/core';
import { type Answer, path, query } from '../../base/api/rest-client';
import { FormV2FormsApi } from './form-v2-forms-api';

const pdf: Answer<Blob> = { accept: ['application/pdf'], responseType: 'blob' };
const html: Answer<string> = { accept: ['text/html'], responseType: 'text' };

/** Can also read a form as a PDF or as HTML. */
@Injectable({ providedIn: 'root' })
export class FormsService extends FormV2FormsApi {
  readonly api_version = 'v2';
  readonly formsIdPdfGet = this.operation(`GET /${this.api_version}/forms/{id}`, pdf, path('id'), query('PracticeUserId'), query('SignerId'));
  readonly formsIdHtmlGet = this.operation(`GET /${this.api_version}/forms/{id}`, html, path('id'), query('PracticeUserId'), query('SignerId'));
}
