import type { Observable } from 'rxjs';

/** Renews a guest's session with the link that the guest came by: guests have no refresh token. */
export abstract class GuestPass {
  /** False if the link is refused, which ends the guest's session. Fails if the service couldn't be reached. */
  abstract renew(): Observable<boolean>;
}
