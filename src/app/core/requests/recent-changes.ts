import { inject, Injectable } from '@angular/core';
import { type DateValue, isBefore, minutesToMs } from '../../base/helpers/date-helpers';
import { SessionTokens } from '../session/session-tokens';

/** How long a change stands in for the practice's answers. */
const holdMs = minutesToMs(1);

/**
 * What the patient has changed since the sign-in. For a while the practice may answer as if nothing had happened: what
 * is kept here then stands in for its answers.
 */
@Injectable({ providedIn: 'root' })
export class RecentChanges {
  /** By a name such as "card 42". */
  private readonly changes = new Map<string, { readonly values: object; readonly at: number }>();

  constructor() {
    inject(SessionTokens).signedOut$.subscribe(() => {
      this.changes.clear();
    });
  }

  /** Keeps changed values. */
  add(values: object, name: string): void {
    this.changes.set(name, { values: { ...this.of(name), ...values }, at: Date.now() });
  }

  /** The values that were changed `since` then. */
  of<T extends object>(name: string, since: DateValue = Date.now() - holdMs): Partial<T> {
    const change = this.changes.get(name);
    return change && isBefore(since, change.at) ? change.values : {};
  }
}
