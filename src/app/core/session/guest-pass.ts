import type { Observable } from 'rxjs';

/** Knows the link by which a guest came in: it takes the place of the refresh token, which guests don't get. */
export abstract class GuestPass {
  /** False when the link is refused: the guest's session is over then. Fails when the service couldn't be asked. */
  abstract renew(): Observable<boolean>;
}
