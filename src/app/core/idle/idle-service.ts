import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { defer, firstValueFrom, fromEvent, merge, ReplaySubject, retry, skip, Subject } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { isBehindSignIn } from '../../base/helpers/route-url-helpers';
import { wait } from '../../base/helpers/wait';
import { isVisit } from '../routes/app-route-paths';
import { LoadAhead } from '../routes/load-ahead';
import { ForeignForm } from '../session/foreign-form';
import { InactivityWatch } from '../session/inactivity-watch';
import { SessionLoader } from '../session/session-loader';
import { UserContextService } from '../session/user-context-service';
import { IdleWatch } from './idle-watch';

/** In milliseconds: after how long without a touch the patient is signed out. */
const idleMs = 5 * 60_000;
const idleWithFormMs = 10 * 60_000;
const longestPauseMs = 60 * 60_000;
/** In milliseconds: how long the warning is shown before the sign-out. */
const warningMs = 15_000;
const retryMs = 1000;
/** How long a browser's page may be left for another site: after that, another person may press "Back". */
const longestAbsenceMs = 60_000;
/** In milliseconds: how long unsaved input may take to be saved when a patient is signed out without a warning. */
const savingMs = 2000;
/** In milliseconds: how long the page before may still be seen while the sign-in page opens. */
const openingMs = 1000;

/** Signs out a patient who hasn't touched the phone for a while, after a warning. */
@Injectable({ providedIn: 'root' })
export class IdleService extends InactivityWatch {
  private readonly foreignForm = inject(ForeignForm);
  private readonly loadAhead = inject(LoadAhead);
  private readonly overlays = inject(Overlays);
  private readonly router = inject(Router);
  private readonly session = inject(SessionLoader);
  private readonly userContext = inject(UserContextService);
  private readonly watch = new IdleWatch(warningMs);
  private signedOut$ = new ReplaySubject<void>(1);
  private hasEnded = Promise.resolve(false);
  /**
   * When the hour that `pause` allows ends, in milliseconds since 1970. If it is over at `endPause`, the patient is
   * signed out.
   */
  private endOfPause = Infinity;
  private arrival: Promise<unknown> = Promise.resolve();
  /** When the page was last left, in milliseconds since 1970, and the token at that time. */
  private left = { at: 0, token: this.userContext.token };

  /** Emits when the warning opens, or in place of it: unsaved input must be saved now. */
  readonly warned$ = new Subject<void>();

  /** Whether the patient has been mailed a code, and may be reading mails in this very tab. */
  awaitsCode = false;

  /** Makes the sign-out happen even in a visit. */
  forceIdle = false;

  constructor() {
    super();
    this.watch.idle$.subscribe(() => void this.warn());
    this.watch.timeOut$.subscribe(() => {
      this.hasEnded = this.signOut();
    });
    // A phone reports a return to the app by the first event, a browser by the second.
    merge(inject(Platform).resume, fromEvent(document, 'visibilitychange')).subscribe(this.watch.check);
    addEventListener('pagehide', () => {
      this.left = { at: Date.now(), token: this.userContext.token };
    });
    addEventListener('pageshow', ({ persisted }) => {
      if (persisted) void this.takeUpPage();
    });
    this.foreignForm.isOpen$.pipe(skip(1)).subscribe(() => {
      this.start();
    });
  }

  /** Whether a visit is on screen. */
  get shouldIgnore(): boolean {
    return isVisit(this.router.url) && !this.forceIdle;
  }

  start(): void {
    // Loads the code that signs out while there is a connection: if it fails once, Firefox never asks for it again.
    void this.loadAhead.next(() => this.session.load());
    this.hasEnded = Promise.resolve(false);
    this.endOfPause = Infinity;
    this.watch.start(this.foreignForm.isOpen$.value ? idleWithFormMs : idleMs);
  }

  /** Begins a pause or restarts its hour, unless that is over already: another person may be there by now. */
  pause(): void {
    this.watch.stop();
    if (Date.now() < this.endOfPause) this.endOfPause = Date.now() + longestPauseMs;
  }

  /**
   * Ends a pause. If a form closes on the way into a visit, the pause goes on until the visit is left. False after a
   * sign-out.
   */
  async endPause(): Promise<boolean> {
    await this.arrival;
    this.hasEnded = this.resume();
    return !(await this.hasEnded);
  }

  holdUntil(arrival: Promise<unknown>): void {
    this.arrival = arrival.catch(() => undefined); // a failure is handled by the caller
  }

  endOverdue(): Promise<boolean> {
    this.watch.check();
    return this.shouldIgnore ? Promise.resolve(false) : this.hasEnded; // a guest may have come since that end
  }

  /** Starts the watch again, or signs the patient out if the hour is over. True after a sign-out. */
  private async resume(): Promise<boolean> {
    if (!this.maySignOut()) return false;
    if (Date.now() >= this.endOfPause) return this.signOut();
    this.start();
    return false;
  }

  private async warn(): Promise<void> {
    this.watch.ignoreInput(); // from now on only the warning's buttons count as a touch
    if (!this.maySignOut()) return;
    this.warned$.next();
    this.signedOut$ = new ReplaySubject(1);
    const answer = await this.overlays.presentNotice<{ dismissed: boolean }>(
      () => import('./idle-warning-component').then((m) => m.IdleWarningComponent),
      { currentUrl: this.router.url, expiry: this.watch.expiry, signedOut$: this.signedOut$ },
      { animated: false },
    );
    if (answer?.dismissed) this.goOn();
  }

  /** Restarts the watch, unless the time ran out while the app was in the background. */
  private goOn(): void {
    if (Date.now() < this.watch.expiry) this.start();
    else this.watch.check();
  }

  /**
   * Signs out if the browser has kept this page for long and shows it again as it was, or if its session has ended
   * meanwhile. Doesn't restart the app for that: another "Back" would stop the restart.
   */
  private async takeUpPage(): Promise<void> {
    const isSameSession = this.left.token === this.userContext.token;
    const absence = Math.abs(Date.now() - this.left.at); // somebody may have set the clock back
    const isReadingMails = this.awaitsCode && !isBehindSignIn(this.router.url); // then the usual five minutes hold
    if (isSameSession && (absence <= longestAbsenceMs || isReadingMails)) return;
    this.endOfPause = 0; // a visit stays on screen, and the patient is signed out after it
    if (isSameSession && !this.maySignOut()) return;
    hidePage(true);
    if (isSameSession && this.warned$.observed) {
      this.warned$.next();
      await wait(savingMs);
    }
    this.overlays.endSession();
    await this.endSession();
    await wait(openingMs);
    hidePage(false);
  }

  private async signOut(): Promise<boolean> {
    if (!this.maySignOut()) return false;
    await this.endSession();
    return true;
  }

  private async endSession(): Promise<void> {
    // Tries until the code can be loaded: a browser may lack it and be offline, and the session must not stay open.
    const session = await firstValueFrom(defer(() => this.session.load()).pipe(retry({ delay: retryMs })));
    await session.logOut();
    this.signedOut$.next();
  }

  /** Whether a patient is signed in and not in a visit. */
  private maySignOut(): boolean {
    return !this.shouldIgnore && this.userContext.token !== null && !this.userContext.isGuest;
  }
}

function hidePage(isHidden: boolean): void {
  document.body.inert = isHidden;
  document.body.style.opacity = isHidden ? '0' : '';
}
