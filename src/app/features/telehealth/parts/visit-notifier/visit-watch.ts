import { DestroyRef, inject, Injectable, type OnDestroy, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  catchError,
  defaultIfEmpty,
  defer,
  filter,
  fromEvent,
  interval,
  map,
  merge,
  type Observable,
  of,
  Subject,
  switchMap,
  tap,
  timeout,
} from 'rxjs';
import type { PatientSessionInfo } from '../../../../api/telehealth/session';
import { isPassing } from '../../../../base/errors/errors';
import { isGone } from '../../../../base/errors/unless-gone';
import { appReturns$ } from '../../../../base/helpers/app-returns';
import { minutesToMs, secondsToMs } from '../../../../base/helpers/date-helpers';
import { EmbeddedBrowserService } from '../../../../base/native/embedded-browser-service';
import { AppLogger } from '../../../../core/logging/app-logger';
import { maxLengthForAppointments } from '../../../appointments/list/max-length-for-appointments';
import type { HubCallback, HubEvent } from '../../realtime/hub-event';
import { reopenConnection, retryForAMinute } from '../../realtime/reconnect-policy';
import { TelehealthHubEvent } from '../../realtime/telehealth-hub-event';
import { isLinkRefused } from '../../visits/is-link-refused';
import { PatientTelehealthSessionService } from '../../visits/patient-telehealth-session-service';
import { TelehealthGuestService } from '../../visits/telehealth-guest-service';
import { TelehealthRealtimeNotificationService } from '../../visits/telehealth-realtime-notification-service';

export type Visit = Pick<PatientSessionInfo, 'id' | 'providerName'>;

const timeoutMs = secondsToMs(10); // for the hub to answer
const endedDelayMs = 200; // the service may still list a visit that has just ended

/**
 * Knows which visit can be joined, from the hub, or from the practice where a message may have been missed. Each
 * notifier has its own instance.
 */
@Injectable()
export class VisitWatch implements OnDestroy {
  private readonly hub = inject(TelehealthRealtimeNotificationService);
  private readonly sessions = inject(PatientTelehealthSessionService);
  private readonly guests = inject(TelehealthGuestService);
  private readonly browser = inject(EmbeddedBrowserService);
  private readonly logger = inject(AppLogger);
  private readonly destroyRef = inject(DestroyRef);

  /** A guest's link. Guests are only told of the visit behind it. */
  linkId: string | undefined;
  /** The visit that can be joined. */
  readonly telehealthSession = signal<Visit | null>(null);
  /** The visit that this notifier has announced last. */
  announcedSessionId: string | null = null;
  /** Emits a visit each time the practice announces it. */
  readonly started$ = new Subject<Visit>();
  readonly ended$ = new Subject<void>();
  readonly linkRefused$ = new Subject<void>();
  /** The visit announced last, until it ends. Later answers about another visit are outdated. */
  private runningSessionId: string | null = null;
  private readonly refreshes$ = new Subject<void>();
  private readonly notificationCallbacks = new Map<TelehealthHubEvent, HubCallback>();

  constructor() {
    // Browsers don't tell when a device has slept. Patients are signed out by then, guests still wait.
    const guestReturns$ = appReturns$.pipe(filter(() => this.linkId !== undefined));
    merge(this.refreshes$, this.hub.reconnected$, fromEvent(window, 'online'), guestReturns$)
      .pipe(
        switchMap(() => this.openConnection()),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.subscribe();
      });
    // Opens a lost connection again; `reconnected$` then emits.
    reopenConnection(this.reopen).pipe(takeUntilDestroyed()).subscribe();
    // Looks every minute: without a connection the hub's news is missed, and the look-up after that may have failed.
    interval(minutesToMs(1))
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (!this.telehealthSession()) this.lookForVisit();
      });
  }

  ngOnDestroy(): void {
    this.telehealthSession.set(null); // if joining still fails, the next patient isn't told
    for (const [method, callback] of this.notificationCallbacks) this.hub.unsubscribe(method, callback);
  }

  /** Looks for a running visit, and connects to the hub again if need be. */
  getAvailableTelehealthSessions(): void {
    this.refreshes$.next();
  }

  handleTelehealthSessionEnded({ id }: HubEvent): void {
    this.sessions.sessionStartedOrEnded();
    this.logger.log('a session has ended', id);
    if (this.runningSessionId === id) this.runningSessionId = null;
    if (this.telehealthSession()?.id !== id) return; // the next visit may have begun
    this.logger.log('session found to remove', id);
    this.telehealthSession.set(null);
    this.ended$.next();
  }

  /** Also makes `linkRefused$` emit. */
  isLinkRefused(failure: unknown): boolean {
    const isRefused = this.linkId !== undefined && isLinkRefused(failure);
    if (isRefused) this.linkRefused$.next();
    return isRefused;
  }

  /** Connects to the hub. Looks for a visit after each try, as one may have started without a connection. */
  private openConnection(): Observable<void> {
    const lookForVisit = () => {
      this.lookForVisit();
    };
    return defer(() => this.hub.openConnection()).pipe(
      timeout(timeoutMs),
      tap({ next: lookForVisit, error: lookForVisit }),
      retryForAMinute(),
    );
  }

  /** The hub refuses an old token. Asking the practice renews it, and tells whether the visit still runs. */
  private readonly reopen = () =>
    this.hub.openConnection().catch((failure: unknown) => {
      if (this.telehealthSession()) this.lookForVisit();
      throw failure;
    });

  private lookForVisit(): void {
    const { runningSessionId } = this;
    const running$: Observable<Visit | null | undefined> =
      this.linkId === undefined ? this.findRunningVisit(runningSessionId) : this.guests.getActiveSession(this.linkId);
    running$.pipe(defaultIfEmpty(null), takeUntilDestroyed(this.destroyRef)).subscribe({
      next: (visit) => {
        if (this.runningSessionId !== runningSessionId) return; // the hub has announced a change since
        if (visit) this.handleTelehealthSessionStarted(visit);
        else if (runningSessionId) this.handleTelehealthSessionEnded({ id: runningSessionId });
      },
      error: this.handleFailedLookUp,
    });
  }

  /** The visit announced last, if it still runs: older ones may be listed, too. */
  private findRunningVisit(heardOfLast: string | null): Observable<Visit | undefined> {
    return this.sessions
      .getActiveSessions(maxLengthForAppointments)
      .pipe(map(({ items }) => items.find(({ id }) => id === heardOfLast) ?? items[0]));
  }

  /** Only logged: the patient hasn't asked for the look-up, and the next one comes by itself. */
  private readonly handleFailedLookUp = (failure: unknown) => {
    if (!this.isLinkRefused(failure)) this.logger.error('Error looking for a visit', failure);
  };

  private subscribe(): void {
    if (this.notificationCallbacks.size > 0) return;
    const started: HubCallback = ({ id = '', providerName = '' }) => {
      // Lets the notifier announce the visit again if the patient has left it: the provider is back. It does so only
      // once, though the hub sends each start twice.
      if (id !== this.announcedSessionId) this.sessions.knownSessionId = null;
      this.handleTelehealthSessionStarted({ id, providerName });
    };
    const ended: HubCallback = (event) => {
      setTimeout(() => {
        this.handleTelehealthSessionEnded(event);
      }, endedDelayMs);
    };
    const callbacks = [
      [TelehealthHubEvent.TelehealthSessionStarted, started],
      [TelehealthHubEvent.ProviderStarted, started],
      [TelehealthHubEvent.TelehealthSessionEnded, ended],
    ] as const;
    for (const [method, callback] of callbacks)
      this.notificationCallbacks.set(method, this.hub.subscribe(method, callback));
  }

  private handleTelehealthSessionStarted(event: Visit): void {
    this.sessions.sessionStartedOrEnded();
    this.runningSessionId = event.id;
    const visit$: Observable<Visit> =
      this.linkId === undefined
        ? this.sessions.getSessionInfo(event.id)
        : this.guests.getTelehealthGuestLinkInfo(this.linkId).pipe(map(() => event));
    const announced$ = visit$.pipe(
      catchError((failure: unknown) => {
        // The session may be over while the patient still fills in a form.
        const mayBeSignedOut = this.browser.isPageInUse && !isGone(failure);
        if (isPassing(failure) || mayBeSignedOut) return of(event);
        throw failure;
      }),
    );
    announced$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe({
      next: (visit) => {
        if (event.id !== this.runningSessionId) return;
        this.telehealthSession.set(visit);
        this.started$.next(visit);
      },
      error: this.handleFailedLookUp,
    });
  }
}
