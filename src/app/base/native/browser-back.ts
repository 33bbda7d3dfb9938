import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter, take } from 'rxjs';
import { overlaysOnScreen } from '../feedback/overlays-on-screen';
import { exclusive } from '../helpers/exclusive';
import { isBehindSignIn } from '../helpers/route-url-helpers';
import { pressBackKey } from './back-key';

/** The number that the router gives each entry of the browser's history. */
const placeOf = (state: unknown) => (state as { ɵrouterPageId?: number } | null)?.ɵrouterPageId;

let hear: (event: PopStateEvent) => void = () => undefined;
// Added when this file loads, because it must run before the router's own listener.
addEventListener('popstate', (event) => {
  hear(event);
});

/**
 * Gives the browser's Back to the handlers of the phone's back key. If one handles it, the page stays. On sign-in pages
 * Back always leaves the page, which ends the sign-in.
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
      // the router needs to know of a return to the page on screen only while it is leaving that page
      const isMoving = this.router.currentNavigation()?.trigger === 'popstate';
      if (to === from ? isMoving : this.mayLeave(to < from)) return;
      event.stopImmediatePropagation();
      if (to !== from) history.go(from - to);
    };
  }

  /** Goes to the page before, without asking the handlers. Resolves when it is open. */
  readonly goBack = exclusive(() => {
    history.back();
    return this.pages$.pipe(take(1));
  });

  private mayLeave(isBack: boolean): boolean {
    if (this.goBack.isRunning() || !isBehindSignIn(this.router.url)) return true;
    return isBack ? !pressBackKey() : overlaysOnScreen().length === 0;
  }
}
