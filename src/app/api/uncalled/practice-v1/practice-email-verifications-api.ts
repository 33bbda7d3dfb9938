import { Injectable } from '@angular/core';
import { json, noAccept, path, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeEmailVerificationsApi extends PracticeV1Client {
  readonly v1EmailVerificationsIntiateWithKeyPost = this.operation('POST /v1/email-verifications/intiateWithKey', noAccept(), query('key'), query('email'));
  readonly v1EmailVerificationsPost = this.operation('POST /v1/email-verifications', noAccept(), query('userId'), query('email'), query('userRid'));
  readonly v1EmailVerificationsUsersUserIdGet = this.operation('GET /v1/email-verifications/users/{userId}', json(), path('userId'));
}
