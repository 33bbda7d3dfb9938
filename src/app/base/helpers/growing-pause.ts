import { type Observable, throwError, timer } from 'rxjs';
import { isPassing } from '../errors/errors';

const longestMs = 30_000;

/** How long to wait after a failure: 1, 2, 4 seconds and so on, at most half a minute. */
export function growingPauseMs(_failure: unknown, attempt: number): number {
  return Math.min(1000 * 2 ** (attempt - 1), longestMs);
}

/** `growingPauseMs` for the `delay` of RxJS's `retry`. */
export function growingPause(failure: unknown, attempt: number): Observable<unknown> {
  return timer(growingPauseMs(failure, attempt));
}

/** `growingPause`, but gives up at once where the same request can't work later. */
export function whilePassing(failure: unknown, attempt: number): Observable<unknown> {
  return isPassing(failure) ? growingPause(failure, attempt) : throwError(() => failure);
}

/** The delay for a few tries: 1, 4 and 9 seconds. */
export function squaredPause(_failure: unknown, attempt: number): Observable<unknown> {
  return timer(1000 * attempt ** 2);
}
