import { type MonoTypeOperatorFunction, retry, switchMap, throwError, timer } from 'rxjs';
import { isUnanswered } from '../../../base/errors/errors';
import { squaredPause } from '../../../base/helpers/growing-pause';

/** Tries again 1, 4 and 9 seconds after a failure. */
export function retryEvent<T>(): MonoTypeOperatorFunction<T> {
  return retry({
    delay: (failure: unknown, attempt) =>
      attempt <= 3 ? squaredPause(failure, attempt) : timer(1000).pipe(switchMap(() => throwError(() => failure))),
  });
}

/** Like `retryEvent`, but only if no answer came: a refusal fails at once. */
export function retryQuestion<T>(): MonoTypeOperatorFunction<T> {
  return retry({
    delay: (failure: unknown, attempt) =>
      isUnanswered(failure) && attempt <= 3 ? squaredPause(failure, attempt) : throwError(() => failure),
  });
}
