import { catchError, from, type Observable, switchMap } from 'rxjs';
import { SessionTimedOutError } from '../../base/errors/errors';
import { deviceId } from '../../base/native/device-id';
import type { AuthService } from '../../core/session/auth-service';

/** Asks the practice to mail a sign-in link, and opens the page that says so. */
export function requestLoginLink(auth: AuthService, email: string): Observable<unknown> {
  return from(deviceId()).pipe(
    switchMap((uuid) => auth.requestLoginEmail(email, uuid)),
    catchError((failure: unknown) => {
      // a refusal, since there is no session here that could time out
      throw failure instanceof SessionTimedOutError ? new Error('login.MAGIC_LOGIN_REQUEST_FAILED') : failure;
    }),
  );
}
