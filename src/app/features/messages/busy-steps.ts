import { computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, finalize, lastValueFrom, type ObservableInput } from 'rxjs';
import { withLoader } from '../../base/feedback/with-loader';

/** The steps that run in a screen. Its buttons wait for them, and each ends with what it has put up. */
export class BusySteps {
  private readonly running = signal(0);
  private readonly destroyRef = inject(DestroyRef);

  readonly hasActionInProcess = computed(() => this.running() > 0);

  /** A text covers the screen while the step runs. The answer is nothing when the screen goes meanwhile. */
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
