import { inject, Injectable } from '@angular/core';
import { defer, map, type Observable, of, Subject, switchMap, takeUntil, tap } from 'rxjs';
import { PortalAuthenticationApi } from '../../../api/portal/portal-authentication-api';
import { PortalUsersApi } from '../../../api/portal/portal-users-api';
import type { ResetPasswordTokenRequest } from '../../../api/portal/sign-in';
import type { NewPasswordRequest, PasswordResetRequest } from '../../../api/portal/user-password';
import { AuthService } from '../../../core/session/auth-service';
import { SessionTokens } from '../../../core/session/session-tokens';
import { SignOut } from '../../../core/session/sign-out';
import { UserContextService } from '../../../core/session/user-context-service';

/** Replaces a forgotten password, by a key that the practice mails. */
@Injectable({ providedIn: 'root' })
export class ResetPasswordService {
  private readonly authentication = inject(PortalAuthenticationApi);
  private readonly users = inject(PortalUsersApi);
  private readonly auth = inject(AuthService);
  private readonly tokens = inject(SessionTokens);
  private readonly signOut = inject(SignOut);
  private readonly userContext = inject(UserContextService);
  private readonly left$ = new Subject<void>();
  private hasSession = false;

  requestResetPassword(request: PasswordResetRequest): Observable<unknown> {
    return this.users.v1UsersPasswordResetPost(request);
  }

  getPracticeName(practiceRoute: string): Observable<string> {
    return this.authentication.v1OauthGetPatientPortalGet(practiceRoute).pipe(map(({ homeHeader }) => homeHeader));
  }

  /** Opens the session in which the new password can be set. */
  getResetPasswordToken(request: ResetPasswordTokenRequest): Observable<unknown> {
    return this.authentication.v1OauthResetPasswordTokenPost(request).pipe(
      takeUntil(this.signOut.begun$),
      // Signs out anybody else first: what is kept of them can only be found with their own token. Deferred: begun at
      // once, this sign-out would end the stream.
      switchMap((pair) => {
        this.hasSession = true;
        return defer(() => this.auth.logOut$(false)).pipe(
          tap(() => {
            this.tokens.open(pair);
          }),
        );
      }),
      takeUntil(this.left$),
    );
  }

  /** Ends the session that a key has opened. If there is none, somebody else who is signed in stays signed in. */
  leave(): Observable<true> {
    this.left$.next();
    if (!this.hasSession) return of(true);
    this.hasSession = false;
    return this.auth.logOut$(false).pipe(map(() => true));
  }

  resetPassword(request: NewPasswordRequest): Observable<unknown> {
    return this.userContext.forUser((userId) => this.users.v1UsersUserIdPasswordResetPut(userId, request));
  }
}
