import { type Observable, of, type OperatorFunction, switchMap } from 'rxjs';

/** The next step of a guard, unless one before it has refused. */
export function thenCheck(check: () => Observable<boolean> | Promise<boolean>): OperatorFunction<boolean, boolean> {
  return switchMap((isAllowed) => (isAllowed ? check() : of(false)));
}
