import {
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  input,
  type OnInit,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonBackdrop } from '@ionic/angular/ion-backdrop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IonText } from '@ionic/angular/ion-text';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { calendarOutline, videocamOutline } from 'ionicons/icons';
import {
  defaultIfEmpty,
  defer,
  fromEvent,
  interval,
  map,
  merge,
  type Observable,
  Subject,
  switchMap,
  tap,
  timeout,
} from 'rxjs';
import type { PatientSessionInfo } from '../../../../api/telehealth/session';
import { isRefusal } from '../../../../base/errors/errors';
import { Overlays } from '../../../../base/feedback/overlays';
import { overlaysOnScreen } from '../../../../base/feedback/overlays-on-screen';
import { minutesToMs, secondsToMs } from '../../../../base/helpers/date-helpers';
import { exclusive } from '../../../../base/helpers/exclusive';
import { toBold } from '../../../../base/helpers/to-bold';
import { onBackKey } from '../../../../base/native/back-key';
import { AppLogger } from '../../../../core/logging/app-logger';
import { AppointmentActions } from '../../../home/appointments/appointment-actions';
import { GuestEntrance } from '../../guest/guest-entrance';
import { TelehealthGuestService } from '../../guest/telehealth-guest-service';
import type { HubCallback, HubEvent } from '../../realtime/hub-event';
import { reopenLine, retryLine } from '../../realtime/reconnect-policy';
import { PatientTelehealthSessionService } from '../../visits/patient-telehealth-session-service';
import { TelehealthHubEvent } from '../../visits/telehealth-hub-event';
import { TelehealthRealtimeNotificationService } from '../../visits/telehealth-realtime-notification-service';
import { TelehealthSessionStatus } from '../../visits/telehealth-session-status';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';

type Visit = Pick<PatientSessionInfo, 'id' | 'providerName'>;

const patienceMs = secondsToMs(10); // with a hub that doesn't answer
const endedDelayMs = 200; // until then the service may still list the visit

/** Says over any page that the provider has started the visit, and leads there. Waved away, it stays as a small button. */
@Component({
  selector: 'kpt-telehealth-notifier',
  templateUrl: './telehealth-notifier-component.html',
  imports: [IonBackdrop, IonButton, IonIcon, IonSpinner, IonText, TranslatePipe],
})
export class TelehealthNotifierComponent implements OnInit {
  /** These three are a guest's. */
  readonly practiceRoute = input('');
  readonly linkId = input('');
  readonly guestId = input('');
  readonly linkInvalid = output();

  private readonly hub = inject(TelehealthRealtimeNotificationService);
  private readonly sessions = inject(PatientTelehealthSessionService);
  private readonly guests = inject(TelehealthGuestService);
  private readonly entrance = inject(GuestEntrance);
  private readonly actions = inject(AppointmentActions);
  private readonly overlays = inject(Overlays);
  private readonly translate = inject(TranslateService);
  private readonly logger = inject(AppLogger);
  private readonly destroyRef = inject(DestroyRef);

  private readonly isGuest = computed(() => this.guestId() !== '');
  private readonly status = inject(TelehealthStore).selectSignal(TelehealthSelectors.status);
  /** The visit that can be joined. */
  private readonly telehealthSession = signal<Visit | null>(null);
  protected readonly isVisible = signal(false);
  protected readonly showTelehealthActionBar = computed(() => !this.isVisible() && this.telehealthSession() !== null);
  protected readonly hasJoinFailed = signal(false);
  protected readonly htmlMessage = signal('');
  private readonly banner = viewChild<ElementRef<HTMLElement>>('banner');
  /** The visit heard of last, until it ends: what is looked up about any other comes too late. */
  private runningSessionId: string | null = null;
  private question: AbortController | undefined;
  private readonly wishes$ = new Subject<void>();
  private readonly notificationCallbacks = new Map<TelehealthHubEvent, HubCallback>();
  protected readonly icons = { calendarOutline, videocamOutline };

  constructor() {
    effect((onCleanup) => {
      const banner = this.banner()?.nativeElement;
      if (!banner) return;
      const { activeElement } = document;
      banner.focus();
      onCleanup(() => {
        if (activeElement instanceof HTMLElement) activeElement.focus();
      });
    });
    onBackKey('visitNotice', (next) => {
      // The menu hides all this from patients without video visits.
      if (this.banner()?.nativeElement.offsetHeight) this.hideNotification();
      else next();
    });
    merge(this.wishes$, this.hub.reconnected$, fromEvent(window, 'online'))
      .pipe(
        switchMap(() => this.openLine()),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.subscribe();
      });
    // Once it is back, `reconnected$` tells.
    reopenLine(() => this.hub.openConnection())
      .pipe(takeUntilDestroyed())
      .subscribe();
    // The hub tells of a start only once, and what was asked then may have got no answer.
    interval(minutesToMs(1))
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (!this.telehealthSession()) this.lookForVisit();
      });
    this.destroyRef.onDestroy(() => {
      this.destroy();
    });
  }

  ngOnInit(): void {
    if (this.isGuest()) this.sessions.knownSessionId = null; // the lobby tells whoever comes back to it
    this.getAvailableTelehealthSessions();
  }

  /** Also when the app comes back to the front: the line may have been given up meanwhile. */
  getAvailableTelehealthSessions(): void {
    this.wishes$.next();
  }

  /** Hears nothing more from the hub. */
  destroy(): void {
    for (const [method, callback] of this.notificationCallbacks) this.hub.unsubscribe(method, callback);
  }

  protected readonly openTelehealth = exclusive(async () => {
    this.hideNotification(); // the way may lead through the check-in
    const session = this.telehealthSession();
    if (!session) return;
    try {
      await (this.isGuest() ? this.openAsGuest(session) : this.actions.openVisit(session.id));
    } catch (failure) {
      if (this.isLinkRefused(failure)) return;
      this.logger.error('Error opening a visit', failure);
      this.hasJoinFailed.set(true);
      this.isVisible.set(this.telehealthSession() !== null);
    }
  });

  protected hideNotification(): void {
    this.isVisible.set(false);
    this.hasJoinFailed.set(false);
  }

  /** Looks for a running visit after each try: nobody may have told of it while there was no line. */
  private openLine(): Observable<void> {
    const lookForVisit = () => {
      this.lookForVisit();
    };
    return defer(() => this.hub.openConnection()).pipe(
      timeout(patienceMs),
      tap({ next: lookForVisit, error: lookForVisit }),
      retryLine(),
    );
  }

  private lookForVisit(): void {
    const { runningSessionId } = this;
    const running$: Observable<Visit | null | undefined> = this.isGuest()
      ? this.guests.getActiveSession(this.linkId())
      : this.sessions.getActiveSessions().pipe(map(({ items }) => items[0]));
    running$.pipe(defaultIfEmpty(null), takeUntilDestroyed(this.destroyRef)).subscribe({
      next: (visit) => {
        if (this.runningSessionId !== runningSessionId) return; // the hub has told of a change since
        if (visit) this.handleTelehealthSessionStarted(visit);
        else if (runningSessionId) this.handleTelehealthSessionEnded({ id: runningSessionId });
      },
      error: this.handleFailedLookUp,
    });
  }

  /** Nobody has asked for it, and the next one comes by itself. */
  private readonly handleFailedLookUp = (failure: unknown) => {
    if (!this.isLinkRefused(failure)) this.logger.error('Error looking for a visit', failure);
  };

  private subscribe(): void {
    if (this.notificationCallbacks.size > 0) return;
    const started: HubCallback = ({ id = '', providerName = '' }) => {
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
    const visit$: Observable<Visit> = this.isGuest()
      ? this.guests.getTelehealthGuestLinkInfo(this.linkId()).pipe(map(() => event))
      : this.sessions.getSessionInfo(event.id);
    visit$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe({
      next: (visit) => {
        if (event.id !== this.runningSessionId) return;
        this.telehealthSession.set(visit);
        this.showActiveSessionNotification(visit);
      },
      error: this.handleFailedLookUp,
    });
  }

  /** Once, and not to somebody who is in a visit, or on the way there. */
  private showActiveSessionNotification({ id, providerName }: Visit): void {
    if (this.status() !== TelehealthSessionStatus.Init || this.isVisible() || id === this.sessions.knownSessionId)
      return;
    this.sessions.knownSessionId = id;
    const tell = (someone: string) =>
      this.translate.instant('telehealth.SOMEONE_STARTED_SESSION', { someone }) as string;
    if (overlaysOnScreen('ion-modal').length > 0) {
      void this.askOverModal(tell(providerName));
      return;
    }
    this.htmlMessage.set(tell(toBold(providerName)));
    this.isVisible.set(true);
  }

  /** The banner would lie below it, and somebody may write a message there for long. */
  private async askOverModal(header: string): Promise<void> {
    this.question = new AbortController();
    const buttons = [
      { text: 'telehealth.NOT_NOW', role: 'cancel' },
      { text: 'telehealth.JOIN_NOW', role: 'join' },
    ];
    const answer = await this.overlays.askAlert({ header, buttons }, this.question.signal);
    if (answer === 'join') await this.openTelehealth();
  }

  private handleTelehealthSessionEnded({ id }: HubEvent): void {
    this.sessions.sessionStartedOrEnded();
    this.logger.log('a session has ended', id);
    if (this.runningSessionId === id) this.runningSessionId = null;
    if (this.telehealthSession()?.id !== id) return; // the next one may have begun
    this.logger.log('session found to remove', id);
    this.telehealthSession.set(null);
    this.sessions.knownSessionId = null;
    this.question?.abort();
    this.hideNotification();
  }

  /** Tells the lobby when it is so. */
  private isLinkRefused(failure: unknown): boolean {
    const isRefused = this.isGuest() && isRefusal(failure);
    if (isRefused) this.linkInvalid.emit();
    return isRefused;
  }

  private async openAsGuest(visit: Visit): Promise<void> {
    const [guestId, linkId, practiceRoute] = [this.guestId(), this.linkId(), this.practiceRoute()];
    const { providerName } = visit;
    const isRunning = await this.entrance.enter({ guestId, linkId, practiceRoute, providerName });
    if (!isRunning) this.handleTelehealthSessionEnded(visit);
  }
}
