import { Injectable } from '@angular/core';
import { noAccept, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeForgotPasswordApi extends PracticeV1Client {
  readonly v1ForgotPasswordPost = this.operation('POST /v1/forgot-password', noAccept(), query('email'));
}
