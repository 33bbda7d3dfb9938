import type { IRetryPolicy } from '@microsoft/signalr';
import {
  catchError,
  defer,
  EMPTY,
  exhaustMap,
  interval,
  type MonoTypeOperatorFunction,
  type Observable,
  retry,
  timer,
} from 'rxjs';
import { minutesToMs, secondsToMs } from '../../../base/helpers/date-helpers';

const maxRetryAttempts = 6;
const maxDelayMs = 120_000;

/** How long to wait before the next try: 1, 2, 4 … 32 seconds. Null: no more tries. */
export function reconnectDelayMs(triesBefore: number): number | null {
  return triesBefore < maxRetryAttempts ? Math.min(secondsToMs(2 ** triesBefore), maxDelayMs) : null;
}

/** Tries again 1, 2, 4 … 32 seconds after a failure. Completes without an error after the last try. */
export function retryForAMinute<T>(): MonoTypeOperatorFunction<T> {
  return retry({
    delay: (_, tries) => {
      const delayMs = reconnectDelayMs(tries - 1);
      return delayMs === null ? EMPTY : timer(delayMs);
    },
  });
}

/** Calls `open` every minute, as no phone tells when the practice can be reached again. An open connection stays. */
export function reopenConnection(open: () => Promise<unknown>): Observable<unknown> {
  return interval(minutesToMs(1)).pipe(exhaustMap(() => defer(open).pipe(catchError(() => EMPTY))));
}

export const reconnectPolicy: IRetryPolicy = {
  nextRetryDelayInMilliseconds: ({ previousRetryCount }) => reconnectDelayMs(previousRetryCount),
};
