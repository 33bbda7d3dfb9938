/*
 * Describes the calls about a user's password, security questions and user name. A forgotten
 * password takes two of them: one asks for the reset, the other sets the new password.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path } from '../../base/api/rest-client';
import { PortalClient } from './portal-client';
import type { ChangePasswordRequest, NewPasswordRequest, PasswordResetRequest } from './user-password';

@Injectable({ providedIn: 'root' })
export class PortalUsersApi extends PortalClient {
  /**
   * Has no user id in the address, as the body identifies the user by name and email.
   */
  readonly v1UsersPasswordResetPost = this.operation('POST /v1/users/password-reset', noAccept(), body<PasswordResetRequest>());
  readonly v1UsersUserIdPasswordPut = this.operation('PUT /v1/users/{userId}/password', noAccept(), path('userId'), body<ChangePasswordRequest>());
  /**
   * Takes the new password once, whereas `ChangePasswordRequest` also carries a confirmation.
   */
  readonly v1UsersUserIdPasswordResetPut = this.operation('PUT /v1/users/{userId}/password-reset', noAccept(), path('userId'), body<NewPasswordRequest>());
  readonly v1UsersUserIdSecurityQuestionsGet = this.operation('GET /v1/users/{userId}/security-questions', json(), path('userId'));
  readonly v1UsersUserIdSecurityQuestionsPut = this.operation('PUT /v1/users/{userId}/security-questions', noAccept(), path('userId'), body());
  readonly v1UsersUsernameAvailabilityAccountUserNameGet = this.operation('GET /v1/users/username-availability/{accountUserName}', noAccept(), path('accountUserName'));
}
