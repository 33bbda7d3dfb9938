import { catchError, type Observable, of, throwError } from 'rxjs';

/** Whether a request failed because its object doesn't exist any more. */
export function isGone(failure: unknown): boolean {
  return (failure as { status?: unknown } | null | undefined)?.status === 404;
}

/** Emits null if the requested object doesn't exist any more. */
export function unlessGone(): <T>(request: Observable<T>) => Observable<T | null> {
  return catchError((failure: unknown) => (isGone(failure) ? of(null) : throwError(() => failure)));
}
