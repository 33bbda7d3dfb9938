/*
 * Loads a guest's appointment from the link in the address and lets the guest join once there is a
 * visit. The signal isOnScreen drives the loading: entering, leaving, pausing and resuming switch
 * it, and each load checks the device, then fetches the practice, the token and the appointment in
 * turn. Once that has worked, the notifier is enabled, and its updates make the page look for an
 * active session, which joinTelehealth uses. A refused link, found while loading or joining, ends
 * in linkInvalid, which switches the notifier off.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { alertCircleOutline } from 'ionicons/icons';
import { catchError, EMPTY, filter, map, NEVER, type Observable, skip, switchMap, tap } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import type { GuestSession } from '../../../api/telehealth/guest';
import { LoadFailedComponent } from '../../../base/feedback/load-failed-component';
import { exclusive } from '../../../base/helpers/exclusive';
import { AppSettingsService } from '../../../core/config/app-settings-service';
import { CompatibilityGuard } from '../../../core/device/compatibility-guard';
import { compatibilityNoticeState } from '../../../core/device/compatibility-notices';
import { AppLogger } from '../../../core/logging/app-logger';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { LaterDirective } from '../../../shared/pages/later-directive';
import { pageData } from '../../../shared/pages/page-data';
import { foreignServerWarning } from '../../../shared/sign-in-frame/foreign-server-warning';
import { LogoComponent } from '../../../shared/widgets/logo-component';
import { AppointmentListComponent } from '../../appointments/parts/appointment-list-component';
import { MeetingPageLock } from '../meeting/controls/meeting-page-lock';
import { GuestEntrance } from '../parts/visit-notifier/guest-entrance';
import { TelehealthNotifierComponent } from '../parts/visit-notifier/telehealth-notifier-component';
import { isLinkRefused } from '../visits/is-link-refused';
import { PatientTelehealthSessionService } from '../visits/patient-telehealth-session-service';
import { TelehealthGuestService } from '../visits/telehealth-guest-service';

/** Where the mailed link leads: a guest waits here until the provider starts the visit. */
@Component({
  selector: 'kpt-guest-access-lobby',
  templateUrl: './guest-access-lobby-component.html',
  providers: [MeetingPageLock],
  imports: [
    AppointmentListComponent,
    IonButton,
    IonCard,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    IonItem,
    IonLabel,
    IonSkeletonText,
    IonToolbar,
    LaterDirective,
    LoadFailedComponent,
    LogoComponent,
    TelehealthNotifierComponent,
    TranslatePipe,
  ],
})
export class GuestAccessLobbyComponent {
  private readonly guests = inject(TelehealthGuestService);
  private readonly entrance = inject(GuestEntrance);
  private readonly sessions = inject(PatientTelehealthSessionService);
  private readonly compatibility = inject(CompatibilityGuard);
  private readonly navigation = inject(NavController);
  /**
   * Provided by this component, so each lobby has a lock of its own.
   */
  private readonly lock = inject(MeetingPageLock);
  private readonly logger = inject(AppLogger);

  private readonly route = inject(ActivatedRoute);
  /**
   * Starts with the snapshot, so that the link is known before the first load. A missing parameter
   * becomes an empty text below.
   */
  private readonly query = toSignal(this.route.queryParamMap, { initialValue: this.route.snapshot.queryParamMap });
  protected readonly practiceRoute = computed(() => this.query().get('practiceRoute') ?? '');
  protected readonly linkId = computed(() => this.query().get('id') ?? '');
  protected readonly guestId = this.guests.guestId;

  protected readonly practiceName = signal('');
  private readonly isOnScreen = signal(false);
  protected readonly serverWarning = foreignServerWarning();
  /** Whether the link waits for a tap, because a foreign server would get it: the page first warns of that. */
  protected readonly isHeldBack = signal(inject(AppSettingsService).getForeignHost() !== undefined);
  /** Loaded again each time the app comes back to the front. */
  protected readonly appointment = pageData(this.isOnScreen, () => this.initializeAfterOSCheck());
  /** The visit that can be joined. */
  protected readonly telehealthSession = signal<GuestSession | null>(null);
  /**
   * Set when the link is refused after the appointment has loaded; a refusal during loading shows
   * up in appointment.error() instead.
   */
  private readonly isWithdrawn = signal(false);
  protected readonly linkInvalid = computed(() => this.isWithdrawn() || isLinkRefused(this.appointment.error()));
  protected readonly enableNotifier = computed(() => {
    const { value, error, isLoading } = this.appointment;
    // A load that is held back leaves value undefined, so the notifier stays off until there
    // really is an appointment.
    return this.isOnScreen() && !this.linkInvalid() && !isLoading() && !error() && value() !== undefined;
  });
  protected readonly warning = alertCircleOutline;

  /**
   * The subscriptions belong in the constructor: takeUntilDestroyed and toObservable need its
   * injection context when they get no other.
   */
  constructor() {
    const platform = inject(Platform);
    // Stays as it is while Android, which pauses the app for that, asks a guest on the way in for the microphone: loaded
    // again, the page would announce the visit once more.
    platform.pause
      .pipe(
        filter(() => !this.entrance.isInUse),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.isOnScreen.set(false);
      });
    platform.resume.pipe(takeUntilDestroyed()).subscribe(() => {
      // If the pause was ignored, the signal is still true, and setting it again triggers nothing.
      this.isOnScreen.set(true);
    });
    // Reloads when the guest opens another link.
    toObservable(this.linkId)
      .pipe(skip(1), takeUntilDestroyed())
      .subscribe(() => {
        // The link that the page starts with is skipped, as the page loads it anyway on entering;
        // only a change gets here.
        this.appointment.refresh();
      });
    // Looks for the visit whenever the notifier on this page reports a start or an end.
    this.sessions
      .sessionUpdated$()
      .pipe(
        switchMap(() => this.checkHasActiveSession()),
        takeUntilDestroyed(),
      )
      .subscribe((session) => {
        this.telehealthSession.set(session);
      });
  }

  ionViewWillEnter(): void {
    // Ionic keeps pages alive in its stack, so this runs on every return to the page, when the
    // constructor doesn't.
    this.isOnScreen.set(true);
  }

  ionViewWillLeave(): void {
    this.isOnScreen.set(false);
  }

  /** Emits nothing while the link is held back, or if the phone's system is too old: a warning then covers the page. */
  private initializeAfterOSCheck(): Observable<AppointmentDto> {
    if (this.isHeldBack() || compatibilityNoticeState.value) return NEVER; // the warning is still open
    return this.compatibility.canActivate().pipe(switchMap((isSupported) => (isSupported ? this.setup() : NEVER)));
  }

  private setup(): Observable<AppointmentDto> {
    // Clears what an earlier load or link has left: otherwise linkInvalid would stay true even if
    // the new link is good.
    this.isWithdrawn.set(false);
    this.telehealthSession.set(null);
    // Each request starts only when the one before has answered, and a failure skips the rest. The
    // appointment is thus never requested without a token.
    return this.guests.getPratice(this.practiceRoute()).pipe(
      tap(({ homeHeader }) => {
        this.practiceName.set(homeHeader);
      }),
      switchMap(() => this.guests.getToken(this.linkId(), this.practiceRoute(), this.guestId)),
      switchMap(() => this.guests.getAppointment(this.linkId())),
      map((appointment) => appointment as AppointmentDto), // has all fields that the list shows
      tap({
        error: (failure: unknown) => {
          // Only logged here: tap lets the failure pass, and linkInvalid needs it in
          // appointment.error().
          this.logger.error('Error while validating the link and token for guest user', failure);
        },
      }),
    );
  }

  private checkHasActiveSession(): Observable<GuestSession | null> {
    return this.guests.getActiveSession(this.linkId()).pipe(
      catchError((failure: unknown) => {
        this.logger.error('Error when getting active session for guest user', failure);
        // Caught inside the switchMap, so one failed request doesn't end the subscription to later
        // updates. EMPTY also leaves the session shown so far as it is, where null would take it
        // away.
        return EMPTY;
      }),
    );
  }

  protected readonly joinTelehealth = exclusive(async () => {
    const { guestId } = this;
    const providerName = this.telehealthSession()?.providerName ?? '';
    const place = { guestId, linkId: this.linkId(), practiceRoute: this.practiceRoute(), providerName };
    try {
      // A falsy answer means that the guest didn't get in, so the session is cleared until an
      // update finds one again.
      if (!(await this.entrance.enter(place))) this.telehealthSession.set(null);
    } catch (failure) {
      // Only a refusal of the link is handled here; other failures go on to the caller.
      if (!isLinkRefused(failure)) throw failure;
      this.handleLinkInvalid();
    }
  });

  /**
   * With isWithdrawn set, linkInvalid turns true and enableNotifier false. The next setup takes
   * this back.
   */
  protected handleLinkInvalid(): void {
    this.telehealthSession.set(null);
    this.isWithdrawn.set(true);
  }

  protected readonly backToLogin = exclusive(async () => {
    const answer = await this.lock.ask('telehealth.guest.ARE_YOU_SURE_BACK_TO_LOGIN');
    // Any other answer, such as closing the question, keeps the guest in the lobby.
    if (answer !== 'yes') return;
    // Leaves the guest's access before the page changes; if this fails, the lobby stays open.
    await this.guests.leave();
    // Makes the sign-in page the new root, so there is no way back from it into the lobby.
    await this.navigation.navigateRoot(appRoutePaths.login, { animationDirection: 'back' });
  });
}
