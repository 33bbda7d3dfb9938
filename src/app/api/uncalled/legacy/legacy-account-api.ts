/*
 * Brings together the legacy account endpoints: log-on and its challenges, password reset, choice
 * of client and the setup of second factors. Each operation ends with `apiVersion`, and each query
 * or body it takes is wrapped in `required`. Nothing is kept between the steps here, so callers
 * carry values from one call to the next.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, noAccept, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyAccountApi extends LegacyClient {
  readonly accountAuthenticateWithToken = this.operation('POST /api/account/log-on-with-token', json(), required(query('accessToken')), apiVersion);
  readonly accountClearMfa = this.operation('POST /api/account/clear-mfa-devices', noAccept(), required(query('email')), required(query('accessToken')), apiVersion);
  readonly accountGetAntiForgeryToken = this.operation('GET /api/account/af-token', json(), apiVersion);
  readonly accountGetAvailableClientIds = this.operation('GET /api/account/client-ids', json(), apiVersion);
  readonly accountIsLoggedIn = this.operation('GET /api/account/is-logged-in-check', json(), apiVersion);
  /**
   * The name given to the body varies by operation: `request` here, `model` for the password
   * reset.
   */
  readonly accountLogOn = this.operation('POST /api/account/log-on', json(), required(body('request')), apiVersion);
  readonly accountResendPhoneVerificationCode = this.operation('POST /api/account/resend-phone-verification-code', noAccept(), required(query('accessToken')), apiVersion);
  readonly accountResetPassword = this.operation('POST /api/account/reset-password', json(), required(body('model')), apiVersion);
  readonly accountRespondToAuthChallenge = this.operation('POST /api/account/respond-to-challenge', json(), required(body('request')), apiVersion);
  /**
   * `isMobileLogin` is required as well, so callers must state it even when it is false.
   */
  readonly accountSelectClient = this.operation('POST /api/account/select-client', json(), required(query('clientId')), required(query('isMobileLogin')), apiVersion);
  readonly accountSetEmailMfa = this.operation('POST /api/account/set-email-mfa', noAccept(), required(query('email')), required(query('accessToken')), apiVersion);
  readonly accountSetupMfaPhoneNumber = this.operation('POST /api/account/setup-phone-number', noAccept(), required(query('accessToken')), required(query('phoneNumber')), apiVersion);
  /**
   * Unlike the phone and email setup calls, this one declares a JSON answer.
   */
  readonly accountSetupMfaPreferences = this.operation('POST /api/account/setup-mfa-device-preferences', json(), required(query('accessToken')), required(query('challengeType')), apiVersion);
  /**
   * Sits on the bare route `/api/Account`, capitalised unlike the others; `data` is its only input
   * beside the version.
   */
  readonly accountVerifyEmail = this.operation('GET /api/Account', json(), required(query('data')), apiVersion);
  /**
   * Goes with `accountSetupMfaPhoneNumber`: that one takes the number, this one the `code`.
   */
  readonly accountVerifyMfaPhoneNumber = this.operation('POST /api/account/verify-phone-number', noAccept(), required(query('accessToken')), required(query('code')), apiVersion);
  /**
   * Has the same inputs as the phone check above, so only the route tells the two apart.
   */
  readonly accountVerifyMfaSoftwareToken = this.operation('POST /api/account/verify-software-token-mfa', noAccept(), required(query('accessToken')), required(query('code')), apiVersion);
}
