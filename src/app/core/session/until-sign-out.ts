import { inject } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { SessionTokens } from './session-tokens';

/**
 * Something of the patient's that a service keeps in memory. It is empty again as soon as the patient is signed out or
 * opens another account, though a page that is just closing may still want to keep something there.
 */
export class UntilSignOut<T> extends BehaviorSubject<T> {
  private readonly tokens = inject(SessionTokens);

  constructor(makeEmpty: () => T) {
    super(makeEmpty());
    this.tokens.forgotten$.subscribe(() => {
      super.next(makeEmpty());
    });
  }

  override next(value: T): void {
    if (this.tokens.areStored()) super.next(value);
  }
}
