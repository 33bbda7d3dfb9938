import { type Observable, timer } from 'rxjs';

const longestMs = 30_000;

/** For `retry`: 1, 2, 4 seconds and so on after a failure, at most half a minute. */
export function growingPause(_failure: unknown, attempt: number): Observable<unknown> {
  return timer(Math.min(1000 * 2 ** (attempt - 1), longestMs));
}
