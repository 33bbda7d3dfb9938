import { catchError, type Observable, of, throwError } from 'rxjs';

/** Nothing instead of a failure when the service doesn't find what is asked for or should go: then it is deleted already. */
export function unlessGone(): <T>(request: Observable<T>) => Observable<T | null> {
  return catchError((failure: unknown) =>
    (failure as { status?: unknown } | null)?.status === 404 ? of(null) : throwError(() => failure),
  );
}
