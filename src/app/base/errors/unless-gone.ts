import { catchError, type Observable, of, throwError } from 'rxjs';

/** Whether the service doesn't find what is asked for or should change: then it is deleted already. */
export function isGone(failure: unknown): boolean {
  return (failure as { status?: unknown } | null | undefined)?.status === 404;
}

/** Nothing instead of such a failure. */
export function unlessGone(): <T>(request: Observable<T>) => Observable<T | null> {
  return catchError((failure: unknown) => (isGone(failure) ? of(null) : throwError(() => failure)));
}
