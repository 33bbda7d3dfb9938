import { type Signal, signal } from '@angular/core';
import { defer, finalize, type ObservableInput } from 'rxjs';
import { tellFailure } from '../feedback/tell-failure';

/** Starts the run; ends with it, and never fails. */
export interface Exclusive<Args extends unknown[]> {
  (...args: Args): Promise<void>;
  readonly isRunning: Signal<boolean>;
}

/**
 * Lets one run at a time: calls during a run are skipped. For buttons whose second tap must change nothing.
 * A failure is told to the person who tapped, unless the run has dealt with it.
 */
export function exclusive<Args extends unknown[]>(run: (...args: Args) => ObservableInput<unknown>): Exclusive<Args> {
  const isRunning = signal(false);
  const start = async (...args: Args): Promise<void> => {
    if (isRunning()) return;
    isRunning.set(true);
    await new Promise<void>((resolve) => {
      const end = () => {
        isRunning.set(false);
        resolve();
      };
      defer(() => run(...args))
        .pipe(finalize(end))
        .subscribe({ error: tellFailure });
    });
  };
  return Object.assign(start, { isRunning: isRunning.asReadonly() });
}
