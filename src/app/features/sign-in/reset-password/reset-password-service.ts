import { inject, Injectable } from '@angular/core';
import { map, type Observable, switchMap } from 'rxjs';
import { PortalAuthenticationApi } from '../../../api/portal/portal-authentication-api';
import { PortalUsersApi } from '../../../api/portal/portal-users-api';
import type { ResetPasswordTokenRequest } from '../../../api/portal/sign-in';
import type { NewPasswordRequest, PasswordResetRequest } from '../../../api/portal/user-password';
import { AuthService } from '../../../core/session/auth-service';
import { StorageHelper } from '../../../core/storage/storage-helper';

/** Replaces a forgotten password, by a key that the practice mails. */
@Injectable({ providedIn: 'root' })
export class ResetPasswordService {
  private readonly authentication = inject(PortalAuthenticationApi);
  private readonly users = inject(PortalUsersApi);
  private readonly auth = inject(AuthService);
  private readonly storage = inject(StorageHelper);

  requestResetPassword(request: PasswordResetRequest): Observable<unknown> {
    return this.users.v1UsersPasswordResetPost(request);
  }

  getPracticeName(practiceRoute: string): Observable<string> {
    return this.authentication.v1OauthGetPatientPortalGet(practiceRoute).pipe(map(({ homeHeader }) => homeHeader));
  }

  /** Opens the session in which the new password can be set. */
  getResetPasswordToken(request: ResetPasswordTokenRequest): Observable<unknown> {
    return this.authentication.v1OauthResetPasswordTokenPost(request).pipe(
      // What is kept of somebody else who is signed in can only be found with their own token.
      switchMap((pair) => this.auth.logOut$(false).pipe(switchMap(() => this.auth.storeTokenPair(pair)))),
    );
  }

  resetPassword(request: NewPasswordRequest): Observable<unknown> {
    const userId$ = this.storage.get<number>(StorageHelper.UserRidKey) as Observable<number>;
    return userId$.pipe(switchMap((userId) => this.users.v1UsersUserIdPasswordResetPut(userId, request)));
  }
}
