import { DestroyRef, EnvironmentInjector, inject, Injector, linkedSignal, type Signal, signal } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, filter, fromEvent, type Observable, tap, throwIfEmpty } from 'rxjs';
import { AppLogger } from '../../core/logging/app-logger';

/** Something that a page fetches and shows. */
export interface PageData<T> {
  /** The last answer. It stays while the next one loads. */
  readonly value: Signal<T | undefined>;
  readonly isLoading: Signal<boolean>;
  /** Why the last request failed. */
  readonly error: Signal<Error | undefined>;
  /** Fetches again, and gives up a request that is still running. */
  refresh(): void;
}

/**
 * Fetches when the page comes into view, again on `refresh`, and after a failure when the connection comes back. Leaving
 * the page ends a running request.
 */
export function pageData<T>(isOnScreen: Signal<boolean>, fetch: () => Observable<T>): PageData<T> {
  const logger = inject(AppLogger);
  const trigger = signal({});
  const answer = rxResource({
    // Each new `trigger` starts a request. The resource's own `reload` does nothing while one runs.
    params: () => (isOnScreen() ? { trigger: trigger() } : undefined),
    stream: () =>
      defer(fetch).pipe(
        throwIfEmpty(),
        tap({
          error: (failure: unknown) => {
            logger.error('Error loading a page', failure);
          },
        }),
      ),
    // Not the page's own injector: Ionic stops change detection for a left page, whose request would go on.
    injector: inject(EnvironmentInjector).get(Injector),
  });
  inject(DestroyRef).onDestroy(() => {
    answer.destroy();
  });
  const refresh = () => {
    trigger.set({});
  };
  fromEvent(window, 'online')
    .pipe(
      filter(() => !!answer.error()),
      takeUntilDestroyed(),
    )
    .subscribe(refresh);
  const value = linkedSignal<T | undefined, T | undefined>({
    source: () => (answer.hasValue() ? answer.value() : undefined), // `value` throws after a failure
    computation: (latest, previous) => (latest === undefined ? previous?.value : latest),
  });
  return {
    value: value.asReadonly(),
    isLoading: answer.isLoading,
    error: answer.error,
    refresh,
  };
}
