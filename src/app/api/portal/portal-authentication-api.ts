import { Injectable } from '@angular/core';
import { body, json, noAccept, query, required } from '../../base/api/rest-client';
import { PortalClient } from './portal-client';
import type { EmailLoginTokenRequest, GuestTokenRequest, LoginResultDto, PatientPortalInfoDto, PreLoginDto, RefreshTokenRequest, ResetPasswordTokenRequest, SelectAccountRequest, UserApiToken } from './sign-in';

@Injectable({ providedIn: 'root' })
export class PortalAuthenticationApi extends PortalClient {
  readonly apiOauthJwksGet = this.operation('GET /api/oauth/jwks', noAccept());
  readonly v1OauthGetPatientPortalGet = this.operation('GET /v1/oauth/get-patient-portal', json<PatientPortalInfoDto>(), query<string>('practiceRoute'));
  readonly v1OauthGetTokenFromPasswordKeyPost = this.operation('POST /v1/oauth/get-token-from-password-key', json<LoginResultDto>(), query<string>('key'));
  readonly v1OauthGetTokenFromUsernamePasswordPost = this.operation('POST /v1/oauth/get-token-from-username-password', json<LoginResultDto>(), body<PreLoginDto>());
  readonly v1OauthGuestTokenPost = this.operation('POST /v1/oauth/guest-token', noAccept<UserApiToken>(), body<GuestTokenRequest>());
  readonly v1OauthJwksGet = this.operation('GET /v1/oauth/jwks', noAccept());
  readonly v1OauthPut = this.operation('PUT /v1/oauth', json<UserApiToken>(), required(body<RefreshTokenRequest>()));
  readonly v1OauthResetPasswordTokenPost = this.operation('POST /v1/oauth/reset-password-token', json<UserApiToken>(), body<ResetPasswordTokenRequest>());
  readonly v1OauthSelectAccountPost = this.operation('POST /v1/oauth/select-account', json<UserApiToken | null>(), body<SelectAccountRequest>());
  readonly v1OauthSendEmailLoginTokenPost = this.operation('POST /v1/oauth/send-email-login-token', noAccept(), body<EmailLoginTokenRequest>());
}
