import type { Observable } from 'rxjs';

/** Knows whether the signed-in person's e-mail is verified, and asks them to verify it when it isn't. */
export abstract class EmailHeadsUp {
  /** The next question is answered afresh. */
  abstract reset(): void;
  /** True once it is verified, false when the person gave up. Whoever stops listening ends the asking. */
  abstract showHeadsUpIfNeeded(): Observable<boolean>;
}
