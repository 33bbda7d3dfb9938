import { type Observable, timer } from 'rxjs';

const longestMs = 30_000;

/** How long to wait after a failure: 1, 2, 4 seconds and so on, at most half a minute. */
export function growingPauseMs(_failure: unknown, attempt: number): number {
  return Math.min(1000 * 2 ** (attempt - 1), longestMs);
}

/** `growingPauseMs` for the `delay` of RxJS's `retry`. */
export function growingPause(failure: unknown, attempt: number): Observable<unknown> {
  return timer(growingPauseMs(failure, attempt));
}

/** The delay for a few tries: 1, 4 and 9 seconds. */
export function squaredPause(_failure: unknown, attempt: number): Observable<unknown> {
  return timer(1000 * attempt ** 2);
}
