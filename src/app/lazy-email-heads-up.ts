import { inject, Injectable, Injector } from '@angular/core';
import { defer, type Observable, switchMap } from 'rxjs';
import { EmailHeadsUp } from './core/guards/email-heads-up';

/** Brings the question about the e-mail with the first signed-in page. */
@Injectable({ providedIn: 'root' })
export class LazyEmailHeadsUp extends EmailHeadsUp {
  private readonly injector = inject(Injector);
  private isToReset = false;

  reset(): void {
    this.isToReset = true;
  }

  showHeadsUpIfNeeded(): Observable<boolean> {
    return defer(() => import('./features/sign-in/verify-email/email-heads-up-service')).pipe(
      switchMap(({ EmailHeadsUpService }) => {
        const headsUp = this.injector.get(EmailHeadsUpService);
        if (this.isToReset) headsUp.reset();
        this.isToReset = false;
        return headsUp.showHeadsUpIfNeeded();
      }),
    );
  }
}
