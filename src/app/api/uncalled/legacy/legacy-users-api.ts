/*
 * Declares the account calls for users: clearing MFA devices, resetting a password, setting up,
 * unlocking, and reading history and locked users. The POSTs declare no body, so the path alone
 * says which user is meant.
 */
import { Injectable } from '@angular/core';
import { apiVersion, json, noAccept, path } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyUsersApi extends LegacyClient {
  /**
   * The placeholder is userId here and userRid in the other calls on one user.
   */
  readonly usersClearMfaDevices = this.operation('POST /api/users/{userId}/clear-mfa-devices', noAccept(), path('userId'), apiVersion);
  readonly usersGetHistory = this.operation('GET /api/users/{userRid}/history', json(), path('userRid'), apiVersion);
  readonly usersGetLockedUsers = this.operation('GET /api/users/locked', json(), apiVersion);
  readonly usersResetPassword = this.operation('POST /api/users/{userRid}/reset-password', json(), path('userRid'), apiVersion);
  readonly usersSetupAccount = this.operation('POST /api/users/{userRid}/setup-account', json(), path('userRid'), apiVersion);
  readonly usersUnlockUser = this.operation('POST /api/users/{userRid}/unlock', noAccept(), path('userRid'), apiVersion);
}
