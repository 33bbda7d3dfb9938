import { Injectable } from '@angular/core';
import { body, json, noAccept } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticePasswordApi extends PracticeV1Client {
  readonly v1PasswordChangePost = this.operation('POST /v1/password/change', noAccept(), body());
  readonly v1PasswordValidatePost = this.operation('POST /v1/password/validate', json(), body());
}
