import { Injectable } from '@angular/core';
import {
  catchError,
  concat,
  EMPTY,
  merge,
  type Observable,
  repeat,
  Subject,
  Subscription,
  switchMap,
  takeLast,
  takeWhile,
  tap,
  throwIfEmpty,
  timer,
} from 'rxjs';
import { secondsToMs } from '../../base/helpers/date-helpers';
import { UntilSignOut } from '../session/until-sign-out';

/** When pages look again after a change, in seconds: most practices lag for a moment, some for a minute. */
const looks = [2, 5, 12, 30, 75];
/** How long a changed value stands in for the practice's answers: until after the last look. */
export const holdMs = secondsToMs(80);

interface Change {
  readonly value: unknown;
  readonly at: number;
}

/**
 * What the patient has changed since the sign-in. For a while the practice may answer as if nothing had happened: what
 * is kept here then stands in for its answers, and pages look again.
 */
@Injectable({ providedIn: 'root' })
export class RecentChanges {
  /** By a name such as "card 42", and then by the name of the value. */
  private readonly changes = new UntilSignOut(() => new Map<string, Map<string, Change>>());
  /** Emits when pages should read again what they show. */
  readonly lookAgain$ = new Subject<unknown>();
  private nextLooks = Subscription.EMPTY;

  /** Keeps changed values, also under another name if the change has given it one. */
  add(values: object, name: string, newName = name): void {
    const kept = this.changes.value.get(name) ?? new Map<string, Change>();
    for (const [key, value] of Object.entries(values)) kept.set(key, { value, at: Date.now() });
    this.changes.next(new Map(this.changes.value).set(name, kept).set(newName, kept));
  }

  /** Keeps values once the practice has saved them. */
  whenSaved<T>(values: object, name: string) {
    return tap<T>(() => {
      this.add(values, name);
    });
  }

  /** The values that were changed a short while ago. */
  of<T extends object>(name: string): Partial<T> {
    const kept = [...(this.changes.value.get(name) ?? [])].filter(([, { at }]) => at > Date.now() - holdMs);
    return Object.fromEntries(kept.map(([key, { value }]) => [key, value])) as Partial<T>;
  }

  /** Makes pages look again a few times, counted from the last change. */
  noteChange(): void {
    this.nextLooks.unsubscribe();
    this.nextLooks = merge(...looks.map((seconds) => timer(secondsToMs(seconds)))).subscribe((look) => {
      this.lookAgain$.next(look);
    });
  }

  /** For what a page shows: reads it again after each change. If that fails, the last answer stays. */
  readonly follow = <T>(answer$: Observable<T>): Observable<T> =>
    concat(answer$.pipe(throwIfEmpty()), this.lookAgain$.pipe(switchMap(() => answer$.pipe(catchError(() => EMPTY)))));
}

/** Asks again after 1, 2 and 3 seconds, while the answer lacks a change. */
export function whileLate<T>(isLate: (answer: T) => boolean) {
  return (answer$: Observable<T>): Observable<T> =>
    answer$.pipe(
      repeat({ count: 4, delay: (times) => timer(secondsToMs(times)) }),
      takeWhile(isLate, true),
      takeLast(1),
    );
}
