import { computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, finalize, lastValueFrom, type ObservableInput } from 'rxjs';
import { withLoader } from '../../base/feedback/with-loader';

/** The running steps of a screen: its buttons wait for them, and they end with it. */
export class BusySteps {
  private readonly running = signal(0);
  private readonly destroyRef = inject(DestroyRef);

  readonly hasActionInProcess = computed(() => this.running() > 0);

  /** With a `loaderText`, a loader covers the screen. Answers undefined if the screen closes meanwhile. */
  run<T>(work: () => ObservableInput<T>, loaderText?: string): Promise<T | undefined> {
    this.running.update((count) => count + 1);
    const step = defer(work).pipe(
      takeUntilDestroyed(this.destroyRef),
      finalize(() => {
        this.running.update((count) => count - 1);
      }),
    );
    return lastValueFrom<T, undefined>(loaderText === undefined ? step : step.pipe(withLoader(loaderText)), {
      defaultValue: undefined,
    });
  }
}
