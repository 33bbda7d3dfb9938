import { Injectable, type OnDestroy } from '@angular/core';
import { AsyncSubject, catchError, concatMap, defer, EMPTY, type Observable, Subject, Subscription, tap } from 'rxjs';

/** Runs tasks strictly one after another. */
@Injectable({ providedIn: 'root' })
export class TaskQueueService implements OnDestroy {
  private readonly tasks = new Subject<Observable<unknown>>();
  private readonly completions = new Subject<void>();
  private readonly failures = new Subject<unknown>();
  private runner = Subscription.EMPTY;
  private listeners = new Subscription();

  /** Starts the queue. Tasks added before are lost. */
  initialize(): void {
    if (!this.runner.closed) return; // a second runner would run each task twice
    this.runner = this.tasks.pipe(concatMap((task) => task)).subscribe();
  }

  /** Adds a task. Emits its first value or its failure, also to late subscribers. */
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

  /** @uncalled */
  onCompleteSubscribe(listener: () => void): void {
    this.listeners.add(this.completions.subscribe(listener));
  }

  onErrorSubscribe(listener: (failure: unknown) => void): void {
    this.listeners.add(this.failures.subscribe(listener));
  }

  /** Drops waiting tasks and all listeners. */
  cleanup(): void {
    this.runner.unsubscribe();
    this.listeners.unsubscribe();
    this.listeners = new Subscription();
  }

  ngOnDestroy(): void {
    this.cleanup();
  }
}
