import type { Observable } from 'rxjs';

/** Renews a guest's session with the link that the guest came by: guests have no refresh token. */
export abstract class GuestPass {
  /** Fails with a `SessionTimedOutError` if the link is refused, with another error if the service can't be reached. */
  abstract renew(): Observable<boolean>;
}
