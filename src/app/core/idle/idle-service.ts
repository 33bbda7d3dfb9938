import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { defer, firstValueFrom, fromEvent, merge, ReplaySubject, retry, skip, Subject } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { isVisit } from '../routes/app-route-paths';
import { ForeignForm } from '../session/foreign-form';
import { InactivityWatch } from '../session/inactivity-watch';
import { JwtHelper } from '../session/jwt-helper';
import { SessionLoader } from '../session/session-loader';
import { StorageHelper } from '../storage/storage-helper';
import { IdleWatch } from './idle-watch';

const patienceMs = 5 * 60_000;
const patienceWithFormMs = 10 * 60_000;
const patienceInPauseMs = 60 * 60_000;
/** How long somebody is asked before. */
const warningMs = 15_000;
const retryMs = 1000;

/** Signs out a patient who has left the phone alone, after asking. Each session starts it. */
@Injectable({ providedIn: 'root' })
export class IdleService extends InactivityWatch {
  private readonly foreignForm = inject(ForeignForm);
  private readonly overlays = inject(Overlays);
  private readonly router = inject(Router);
  private readonly session = inject(SessionLoader);
  private readonly storage = inject(StorageHelper);
  private readonly watch = new IdleWatch(warningMs);
  private signedOut$ = new ReplaySubject<void>(1);
  private hasEnded = Promise.resolve(false);
  /**
   * When the hour of silence is over, in milliseconds since 1970. In a form of others and in a visit the app hears no touch:
   * each `pause` gives the patient an hour from then on, and an `endPause` after it signs them out.
   */
  private endOfPause = Infinity;
  private arrival: Promise<unknown> = Promise.resolve();

  /** The session may end within seconds: what is being written has to be saved now. */
  readonly warned$ = new Subject<void>();

  /** Counts in a visit, too. */
  forceIdle = false;

  constructor() {
    super();
    this.watch.idle$.subscribe(() => void this.warn());
    this.watch.timeOut$.subscribe(() => {
      this.hasEnded = this.signOut();
    });
    // A phone tells the first, a browser on it only the second.
    merge(inject(Platform).resume, fromEvent(document, 'visibilitychange')).subscribe(this.watch.check);
    this.foreignForm.isOpen$.pipe(skip(1)).subscribe(() => {
      this.start();
    });
  }

  /** In a visit nobody touches the phone for long. */
  get shouldIgnore(): boolean {
    return isVisit(this.router.url) && !this.forceIdle;
  }

  start(): void {
    this.hasEnded = Promise.resolve(false);
    this.endOfPause = Infinity;
    this.watch.start(this.foreignForm.isOpen$.value ? patienceWithFormMs : patienceMs);
  }

  /** A visit gives no new hour when the last one is over: somebody may have found the phone, and went in from the form. */
  pause(): void {
    this.watch.stop();
    const isTooLate = this.shouldIgnore && Date.now() >= this.endOfPause;
    if (!isTooLate) this.endOfPause = Date.now() + patienceInPauseMs;
  }

  /** A form that closes on the way into a visit doesn't end the pause: the visit does, once the patient has left it. */
  async endPause(): Promise<boolean> {
    await this.arrival;
    if (!(await this.maySignOut())) return true;
    if (Date.now() < this.endOfPause) this.start();
    else this.hasEnded = this.signOut();
    return !(await this.hasEnded);
  }

  holdUntil(arrival: Promise<unknown>): void {
    this.arrival = arrival.catch(() => undefined); // whoever goes there hears of it
  }

  endOverdue(): Promise<boolean> {
    this.watch.check();
    return this.hasEnded;
  }

  private async warn(): Promise<void> {
    this.watch.ignoreInput(); // only the warning's buttons count now
    if (!(await this.maySignOut())) return;
    this.warned$.next();
    this.signedOut$ = new ReplaySubject(1);
    const answer = await this.overlays.presentNotice<{ dismissed: boolean }>(
      () => import('./idle-warning-component').then((m) => m.IdleWarningComponent),
      { currentUrl: this.router.url, expiry: this.watch.expiry, signedOut$: this.signedOut$ },
      { animated: false },
    );
    if (answer?.dismissed) this.goOn();
  }

  /** Whoever comes back too late may find the warning still there. */
  private goOn(): void {
    if (Date.now() < this.watch.expiry) this.start();
    else this.watch.check();
  }

  private async signOut(): Promise<boolean> {
    if (!(await this.maySignOut())) return false;
    // Without a line a browser may lack the code for it. Whoever finds the page later must not find the session.
    const session = await firstValueFrom(defer(() => this.session.load()).pipe(retry({ delay: retryMs })));
    await session.logOut();
    this.signedOut$.next();
    return true;
  }

  /** Whether a patient is signed in, and not in a visit. */
  private async maySignOut(): Promise<boolean> {
    if (this.shouldIgnore) return false;
    const token = await firstValueFrom(this.storage.get(StorageHelper.tokenKey));
    return token !== null && !JwtHelper.isGuest(token);
  }
}
