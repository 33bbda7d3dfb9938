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
import { IonFabButton } from '@ionic/angular/ion-fab-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { calendarOutline, videocamOutline } from 'ionicons/icons';
import { catchError, defaultIfEmpty, EMPTY, firstValueFrom, map, type Observable, of } from 'rxjs';
import type { PatientSessionInfo } from '../../../../api/telehealth/session';
import { CompatibilityChecker } from '../../../../core/device/compatibility-checker';
import { openUnsupportedDeviceNotice } from '../../../../core/device/compatibility-notices';
import { AppLogger } from '../../../../core/logging/app-logger';
import { Overlays } from '../../../../shared/feedback/overlays';
import { toBold } from '../../../../shared/helpers/to-bold';
import { AppointmentActions } from '../../../home/appointments/appointment-actions';
import { DevicePermissionService } from '../../devices/device-permission-service';
import { TelehealthGuestService } from '../../guest/telehealth-guest-service';
import type { HubCallback, HubEvent } from '../../realtime/hub-event';
import { exclusive } from '../../visits/exclusive';
import { PatientTelehealthSessionService } from '../../visits/patient-telehealth-session-service';
import { TelehealthHubEvent } from '../../visits/telehealth-hub-event';
import { TelehealthRealtimeNotificationService } from '../../visits/telehealth-realtime-notification-service';
import { TelehealthSessionStatus } from '../../visits/telehealth-session-status';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';

type Visit = Pick<PatientSessionInfo, 'id' | 'providerName'>;

const backKeyPriority = 45; // before the menu
const endedDelayMs = 200; // until then the service may still list the visit

/** Says over any page that the provider has started the visit, and leads there. Waved away, it stays as a small button. */
@Component({
  selector: 'kpt-telehealth-notifier',
  templateUrl: './telehealth-notifier-component.html',
  imports: [IonBackdrop, IonButton, IonFabButton, IonIcon, TranslatePipe],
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
  private readonly actions = inject(AppointmentActions);
  private readonly compatibility = inject(CompatibilityChecker);
  private readonly permissions = inject(DevicePermissionService);
  private readonly overlays = inject(Overlays);
  private readonly translate = inject(TranslateService);
  private readonly logger = inject(AppLogger);
  private readonly platform = inject(Platform);
  private readonly destroyRef = inject(DestroyRef);

  private readonly isGuest = computed(() => this.guestId() !== '');
  private readonly status = inject(TelehealthStore).selectSignal(TelehealthSelectors.status);
  /** The visit that can be joined. */
  private readonly telehealthSession = signal<Visit | null>(null);
  protected readonly isVisible = signal(false);
  protected readonly showTelehealthActionBar = computed(() => !this.isVisible() && this.telehealthSession() !== null);
  protected readonly htmlMessage = signal('');
  private readonly banner = viewChild<ElementRef<HTMLElement>>('banner');
  /** The visit heard of last, until it ends: what is looked up about any other comes too late. */
  private runningSessionId: string | null = null;
  /** A visit is announced once. */
  private lastDisplayedSessionId: string | null = null;
  private readonly notificationCallbacks = new Map<TelehealthHubEvent, HubCallback>();

  constructor() {
    addIcons({ calendarOutline, videocamOutline });
    effect((onCleanup) => {
      const banner = this.banner()?.nativeElement;
      if (!banner) return;
      const { activeElement } = document;
      banner.focus();
      const backKey = this.platform.backButton.subscribeWithPriority(backKeyPriority, (next) => {
        // The menu hides all this from patients without video visits.
        if (banner.offsetHeight > 0) this.hideNotification();
        else next();
      });
      onCleanup(() => {
        backKey.unsubscribe();
        if (activeElement instanceof HTMLElement) activeElement.focus();
      });
    });
    this.destroyRef.onDestroy(() => {
      this.destroy();
    });
  }

  ngOnInit(): void {
    void this.getAvailableTelehealthSessions();
  }

  /** Also when the app comes back to the front: the line may have been given up meanwhile. */
  async getAvailableTelehealthSessions(): Promise<void> {
    try {
      await this.hub.openConnection();
    } catch {
      return; // the hub has logged it
    }
    if (this.destroyRef.destroyed) return;
    const known = this.telehealthSession();
    const running$: Observable<Visit | null | undefined> = this.isGuest()
      ? this.guests.getActiveSession(this.linkId())
      : this.sessions.getActiveSessions().pipe(map(({ items }) => items[0]));
    running$.pipe(defaultIfEmpty(null), takeUntilDestroyed(this.destroyRef)).subscribe((visit) => {
      if (visit) this.handleTelehealthSessionStarted(visit);
      else if (known) this.handleTelehealthSessionEnded(known); // not one that the hub has told of since
    });
    this.subscribe();
  }

  /** Hears nothing more from the hub. */
  destroy(): void {
    for (const [method, callback] of this.notificationCallbacks) this.hub.unsubscribe(method, callback);
  }

  protected readonly openTelehealth = exclusive(async () => {
    this.hideNotification();
    const session = this.telehealthSession();
    if (!session) return;
    if (this.isGuest()) await this.openAsGuest(session);
    else await this.actions.openVisit(session.id).catch(() => undefined); // logged there; the patient can try again
  });

  protected hideNotification(): void {
    this.isVisible.set(false);
  }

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
    const visit$ = this.isGuest()
      ? this.guests.getTelehealthGuestLinkInfo(this.linkId()).pipe(
          map(() => event),
          catchError(() => {
            this.linkInvalid.emit();
            return EMPTY;
          }),
        )
      : this.sessions.getSessionInfo(event.id);
    visit$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((visit) => {
      if (event.id !== this.runningSessionId) return;
      this.telehealthSession.set(visit);
      this.showActiveSessionNotification(visit);
    });
  }

  /** Not to somebody who is in a visit, or on the way there. */
  private showActiveSessionNotification({ id, providerName }: Visit): void {
    if (this.status() !== TelehealthSessionStatus.Init || this.isVisible() || id === this.lastDisplayedSessionId)
      return;
    this.lastDisplayedSessionId = id;
    const someone = toBold(providerName);
    this.htmlMessage.set(this.translate.instant('telehealth.SOMEONE_STARTED_SESSION', { someone }) as string);
    this.isVisible.set(true);
  }

  private handleTelehealthSessionEnded({ id }: HubEvent): void {
    this.sessions.sessionStartedOrEnded();
    this.logger.log('a session has ended', id);
    if (this.runningSessionId === id) this.runningSessionId = null;
    if (this.telehealthSession()?.id === id) {
      this.logger.log('session found to remove', id);
      this.telehealthSession.set(null);
      this.lastDisplayedSessionId = null;
    }
    this.hideNotification();
  }

  private async openAsGuest({ providerName }: Visit): Promise<void> {
    if (!(await this.compatibility.isDeviceSupported())) {
      await openUnsupportedDeviceNotice(this.overlays);
      return;
    }
    await this.permissions.requestAllPermissions();
    const link$ = this.guests.getTelehealthGuestLinkInfo(this.linkId()).pipe(catchError(() => of(null)));
    const sessionId = (await firstValueFrom(link$))?.telehealthSession?.id;
    if (sessionId)
      await this.guests.navigateToTelehealthInApp(
        this.guestId(),
        this.linkId(),
        this.practiceRoute(),
        providerName,
        sessionId,
      );
    else this.linkInvalid.emit();
  }
}
