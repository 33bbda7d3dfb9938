import { Injectable, type OnDestroy } from '@angular/core';
import { AsyncSubject, catchError, concatMap, defer, EMPTY, type Observable, Subject, Subscription, tap } from 'rxjs';

/** Runs tasks strictly one after another. Besides the app's instance, whoever needs an order of its own makes one. */
@Injectable({ providedIn: 'root' })
export class TaskQueueService implements OnDestroy {
  private readonly tasks = new Subject<Observable<unknown>>();
  private readonly completions = new Subject<void>();
  private readonly failures = new Subject<unknown>();
  private runner = Subscription.EMPTY;
  private listeners = new Subscription();

  /** Tasks are taken from now on; earlier ones are dropped. */
  initialize(): void {
    if (!this.runner.closed) return; // a second runner would do everything twice
    this.runner = this.tasks.pipe(concatMap((task) => task)).subscribe();
  }

  /** Gives the task's first value or its failure, however late the caller listens. */
  enqueue<T>(task: () => Observable<T>): Observable<T> {
    const result = new AsyncSubject<T>();
    const run = defer(task).pipe(
      tap({
        next: (value) => {
          result.next(value);
          result.complete();
          this.completions.next();
        },
        error: (failure: unknown) => {
          this.failures.next(failure);
          result.error(failure);
          this.completions.next();
        },
        complete: () => {
          result.complete();
        },
      }),
      catchError(() => EMPTY),
    );
    this.tasks.next(run);
    return result.asObservable();
  }

  onCompleteSubscribe(listener: () => void): void {
    this.listeners.add(this.completions.subscribe(listener));
  }

  onErrorSubscribe(listener: (failure: unknown) => void): void {
    this.listeners.add(this.failures.subscribe(listener));
  }

  /** Drops what waits and everybody who listens. */
  cleanup(): void {
    this.runner.unsubscribe();
    this.listeners.unsubscribe();
    this.listeners = new Subscription();
  }

  ngOnDestroy(): void {
    this.cleanup();
  }
}
