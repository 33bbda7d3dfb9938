import { computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, finalize, lastValueFrom, type ObservableInput } from 'rxjs';
import { withLoader } from '../../base/feedback/with-loader';

/** Runs the steps of a screen. Its buttons are disabled meanwhile, and steps end when the screen closes. */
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
