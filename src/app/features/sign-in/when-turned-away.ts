import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationCancel, NavigationCancellationCode, NavigationError, Router } from '@angular/router';
import { filter } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { tellFailure } from '../../base/feedback/tell-failure';
import { pathOf } from '../../base/helpers/route-url-helpers';
import { SignOut } from '../../core/session/sign-out';

/**
 * Who has signed in correctly may still not be let in: the router stands still on this page, and nobody says why. The next
 * page may also just not have loaded: that is told as a failure, unless this page has words of its own for it.
 */
export function whenTurnedAway(
  isWaiting: () => boolean,
  goOn: () => void,
  whenNotLoaded = (failure: unknown) => {
    tellFailure(failure);
    goOn();
  },
): void {
  const overlays = inject(Overlays);
  const router = inject(Router);
  const signOut = inject(SignOut);
  const ownPath = pathOf(String(router.currentNavigation()?.finalUrl ?? router.url)); // the router is still on its way here
  router.events
    .pipe(
      filter(() => pathOf(router.url) === ownPath), // the page is still there for a moment when the next one has come
      filter(
        (event) =>
          event instanceof NavigationError ||
          (event instanceof NavigationCancel && event.code === NavigationCancellationCode.GuardRejected),
      ),
      filter(() => isWaiting() && !signOut.isUnderWay), // who declines the terms is shown out already
      takeUntilDestroyed(),
    )
    .subscribe((event) => {
      if (event instanceof NavigationError) {
        whenNotLoaded(event.error);
        return;
      }
      void overlays.showDismissToast('login.NO_ACCESS', 'error');
      goOn();
    });
}
