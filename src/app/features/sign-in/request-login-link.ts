import { from, type Observable, switchMap } from 'rxjs';
import type { AuthService } from '../../core/session/auth-service';
import { deviceId } from '../../shared/native/device-id';

/** Has a sign-in link mailed; the next page says so. */
export function requestLoginLink(auth: AuthService, email: string): Observable<unknown> {
  return from(deviceId()).pipe(switchMap((uuid) => auth.requestLoginEmail(email, uuid)));
}
