import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationCancel, NavigationCancellationCode, NavigationError, Router } from '@angular/router';
import { filter } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { tellFailure } from '../../base/feedback/tell-failure';
import { pathOf } from '../../base/helpers/route-url-helpers';
import { SignOut } from '../../core/session/sign-out';

/**
 * Handles a page that doesn't open after signing in, where the router would just stay on this page. If a guard refuses
 * the person, shows a toast and runs `goOn`. If the page fails to load, runs `whenNotLoaded`.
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
      filter(() => pathOf(router.url) === ownPath), // for a moment the page is still there beside the next one
      filter(
        (event) =>
          event instanceof NavigationError ||
          (event instanceof NavigationCancel && event.code === NavigationCancellationCode.GuardRejected),
      ),
      filter(() => isWaiting() && !signOut.isUnderWay), // a person who declines the terms is being signed out already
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
