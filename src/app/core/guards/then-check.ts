import { type Observable, of, type OperatorFunction, switchMap } from 'rxjs';

/** Runs a guard's next check if the one before has allowed the page. */
export function thenCheck(check: () => Observable<boolean> | Promise<boolean>): OperatorFunction<boolean, boolean> {
  return switchMap((isAllowed) => (isAllowed ? check() : of(false)));
}
