import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter, take } from 'rxjs';
import { overlaysOnScreen } from '../feedback/overlays-on-screen';
import { exclusive } from '../helpers/exclusive';
import { isBehindSignIn } from '../helpers/route-url-helpers';
import { pressBackKey } from './back-key';

/** Where an entry of the history stands: the router numbers those that it makes. */
const placeOf = (state: unknown) => (state as { ɵrouterPageId?: number } | null)?.ɵrouterPageId;

let hear: (event: PopStateEvent) => void = () => undefined;
// Listeners of the window are called in the order of their coming: this one must be there before the router's.
addEventListener('popstate', (event) => {
  hear(event);
});

/**
 * What hears a phone's back key hears the browser's Back, too. Who has use for it keeps the page below as it is, and the
 * history returns to where it was. On the pages for signing in, Back always leaves the page, which ends the sign-in.
 */
@Injectable({ providedIn: 'root' })
export class BrowserBack {
  private readonly router = inject(Router);
  private readonly pages$ = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
  private pageOnScreen: number | undefined;

  listen(): void {
    this.pages$.subscribe(() => {
      this.pageOnScreen = placeOf(history.state);
    });
    hear = (event) => {
      const [from, to] = [this.pageOnScreen, placeOf(event.state)];
      if (from === undefined || to === undefined) return;
      const isMoving = this.router.currentNavigation()?.trigger === 'popstate'; // who turns round on the way may do so
      if (to === from ? isMoving : this.mayLeave(to < from)) return;
      event.stopImmediatePropagation();
      if (to !== from) history.go(from - to);
    };
  }

  /** For the app itself: to the page before, whatever lies over this one. Ends when it is there. */
  readonly goBack = exclusive(() => {
    history.back();
    return this.pages$.pipe(take(1));
  });

  private mayLeave(isBack: boolean): boolean {
    if (this.goBack.isRunning() || !isBehindSignIn(this.router.url)) return true;
    return isBack ? !pressBackKey() : overlaysOnScreen().length === 0;
  }
}
