import { type Signal, signal } from '@angular/core';
import { defer, finalize, type ObservableInput } from 'rxjs';
import { tellFailure } from '../feedback/tell-failure';

/** A function made by `exclusive`. Its promise resolves when `run` has ended or failed. */
export interface Exclusive<Args extends unknown[]> {
  (...args: Args): Promise<void>;
  readonly isRunning: Signal<boolean>;
}

/**
 * Ignores calls while `run` is running, for buttons that must not act twice. Shows the patient a failure that `run`
 * doesn't handle.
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
