import { ErrorHandler, inject } from '@angular/core';
import { BehaviorSubject, catchError, defaultIfEmpty, filter, map, Observable, of, take } from 'rxjs';
import type { FeatureToggle } from '../../api/portal/feature-flags';
import { defaultFeatureFlag, isFeatureEnabledForClient } from './feature-toggles';

/**
 * The feature flags of one area, fetched once. If that fails, all are off, and the next call of `read` fetches again.
 */
export abstract class FlagDocument<T extends object> {
  /** Null until the flags have arrived. */
  readonly featureFlags$ = new BehaviorSubject<T | null>(null);
  private readonly errorHandler = inject(ErrorHandler);
  private isLoading = false;

  protected abstract fetch(): Observable<T | null>;
  /** The practice whose flags are fetched. */
  protected abstract getClientId(): Observable<number>;

  load(): void {
    this.featureFlags$.next(null);
    this.isLoading = true;
    this.fetch()
      .pipe(
        catchError((failure: unknown) => {
          this.errorHandler.handleError(failure);
          return of(null);
        }),
        defaultIfEmpty(null),
        take(1),
      )
      .subscribe((flags) => {
        this.isLoading = false;
        this.featureFlags$.next(flags ?? ({} as T)); // after a failure, waiting readers get an empty document
        if (!flags) this.featureFlags$.next(null); // the next call of `read` fetches again
      });
  }

  read(): Observable<T> {
    const flags$ = this.featureFlags$.pipe(
      filter((flags) => flags !== null),
      take(1),
    );
    return new Observable((reader) => {
      const reading = flags$.subscribe(reader);
      if (!this.featureFlags$.value && !this.isLoading) this.load();
      return reading;
    });
  }

  isOn(pick: (flags: T) => FeatureToggle | null | undefined): Observable<boolean> {
    const toggle$ = this.read().pipe(map((flags) => pick(flags) ?? defaultFeatureFlag));
    return isFeatureEnabledForClient(this.getClientId(), toggle$);
  }
}
