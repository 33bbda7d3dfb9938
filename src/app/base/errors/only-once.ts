import { catchError, concat, defer, EMPTY, type Observable, take, throwIfEmpty } from 'rxjs';
import { isRefusal } from './errors';

/**
 * Keeps a step from being done twice when its answer gets lost. `lookUp` emits what the step has done, or completes
 * without a value.
 */
export class OnlyOnce {
  private mayBeDone = false;

  /** If no clear answer comes, looks up whether the step was done: at once, and again before the next try. */
  run<T>(step: Observable<T>, lookUp: Observable<T>): Observable<T> {
    const attempt = step.pipe(
      catchError((failure: unknown) => {
        if (isRefusal(failure)) throw failure;
        this.mayBeDone = true;
        return lookUp.pipe(
          catchError(() => EMPTY),
          throwIfEmpty(() => failure),
        );
      }),
    );
    return this.unlessDone(attempt, lookUp);
  }

  /** Runs another step, unless the first one turns out to be done. */
  unlessDone<T>(step: Observable<T>, lookUp: Observable<T>): Observable<T> {
    return defer(() => (this.mayBeDone ? concat(lookUp, step).pipe(take(1)) : step));
  }
}
