/*
 * Stands in for the email check and passes calls on to the real service, whose code is imported on
 * subscription.
 */
import { inject, Injectable, Injector } from '@angular/core';
import { defer, type Observable, switchMap } from 'rxjs';
import { EmailHeadsUp } from './core/guards/email-heads-up';

/** Loads the check of the email address only when the first signed-in page asks for it. */
@Injectable({ providedIn: 'root' })
export class LazyEmailHeadsUp extends EmailHeadsUp {
  private readonly injector = inject(Injector);
  /**
   * Remembers a reset without loading the service.
   */
  private shouldReset = false;

  reset(): void {
    this.shouldReset = true;
  }

  showHeadsUpIfNeeded(): Observable<boolean> {
    return defer(() => import('./features/sign-in/verify-email/email-heads-up-service')).pipe(
      switchMap(({ EmailHeadsUpService }) => {
        const headsUp = this.injector.get(EmailHeadsUpService);
        // Applied before the check, then cleared, so one request resets the service only once.
        if (this.shouldReset) headsUp.reset();
        this.shouldReset = false;
        return headsUp.showHeadsUpIfNeeded();
      }),
    );
  }
}
