import { catchError, concat, defer, EMPTY, type Observable, take, throwIfEmpty } from 'rxjs';
import { isRefusal } from './errors';

/**
 * For a step that must not be done twice, though its answer may get lost. What it has done can be looked up: that stream
 * ends without a value when there is nothing.
 */
export class OnlyOnce {
  private mayBeDone = false;

  /** Looks at once after a try without a clear answer, and if that shows nothing, again before the next try. */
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

  /** For another step, which makes no sense after it. */
  unlessDone<T>(step: Observable<T>, lookUp: Observable<T>): Observable<T> {
    return defer(() => (this.mayBeDone ? concat(lookUp, step).pipe(take(1)) : step));
  }
}
