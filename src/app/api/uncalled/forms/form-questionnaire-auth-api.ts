/*
 * Deals with access to a questionnaire: one endpoint reads a session's type of authentication as
 * JSON, the other posts a security code.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path } from '../../../base/api/rest-client';
import { FormsClient } from '../../forms/forms-client';

@Injectable({ providedIn: 'root' })
export class FormQuestionnaireAuthApi extends FormsClient {
  readonly v1QuestionnaireAuthSessionAuthTypeSessionIdGet = this.operation('GET /v1/questionnaireAuth/session-auth-type/{sessionId}', json(), path('sessionId'));
  /**
   * The path holds no session id, so whatever the check needs goes in the body.
   */
  readonly v1QuestionnaireAuthVerifySecurityCodePost = this.operation('POST /v1/questionnaireAuth/verify-security-code', noAccept(), body());
}
