import type { Observable } from 'rxjs';

/** Asks people to verify their email address before they go on. */
export abstract class EmailHeadsUp {
  /** Forgets the last answer. */
  abstract reset(): void;
  /** True once the address is verified, false if the person gives up. Unsubscribing closes the question. */
  abstract showHeadsUpIfNeeded(): Observable<boolean>;
}
