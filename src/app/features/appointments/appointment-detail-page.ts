/*
 * Shows one appointment and keeps it current while the page is open. `appointmentDetails` is the
 * centre: `show` sets it and passes the same appointment to AppointmentSteps, whose signals feed
 * the messages computed here. On entry the page picks its appointment first and then listens for
 * check-ins, outdated data and payments, each of which leads to `readAgain` and from there back to
 * `show`, or away from the page. A failed read after a check-in or payment is handed over to the
 * `outdated$` subscription, which keeps retrying.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, EMPTY, firstValueFrom, merge, type Observable, retry, switchMap, tap } from 'rxjs';
import type { AppointmentDto } from '../../api/portal/appointment';
import { LoadFailedComponent } from '../../base/feedback/load-failed-component';
import { withLoader } from '../../base/feedback/with-loader';
import { secondsToMs } from '../../base/helpers/date-helpers';
import { DurationPipe } from '../../base/helpers/duration-pipe';
import { exclusive } from '../../base/helpers/exclusive';
import { LeaveRef, takeUntilLeave } from '../../base/helpers/leave-ref';
import { AppLogger } from '../../core/logging/app-logger';
import { RecentChanges } from '../../core/requests/recent-changes';
import { appRoutePaths } from '../../core/routes/app-route-paths';
import { PracticeConfigService } from '../../core/session/practice-config-service';
import { RefreshablePage } from '../../shared/pages/refreshable-page';
import { AppointmentSteps } from './appointment-steps';
import { AppointmentUpdates } from './appointment-updates';
import { AppointmentService } from './list/appointment-service';
import { JoinTimingService } from './list/join-timing-service';
import { AppointmentItemComponent } from './parts/appointment-item-component';

/**
 * The pause between attempts of the background read in `initialize`.
 */
const retryMs = secondsToMs(30);

/** One appointment, and what to do about it next. */
@Component({
  selector: 'kpt-appointment-detail',
  templateUrl: './appointment-detail-page.html',
  imports: [
    AppointmentItemComponent,
    DurationPipe,
    IonBackButton,
    IonButton,
    IonCard,
    IonContent,
    IonFooter,
    IonSpinner,
    LoadFailedComponent,
    TranslatePipe,
  ],
  providers: [LeaveRef, AppointmentSteps],
})
export class AppointmentDetailPage extends RefreshablePage {
  private readonly appointments = inject(AppointmentService);
  private readonly updates = inject(AppointmentUpdates);
  private readonly recent = inject(RecentChanges);
  private readonly navigation = inject(NavController);
  private readonly logger = inject(AppLogger);
  /**
   * Undefined until the configuration has arrived, so the two settings computed from it start as
   * false.
   */
  private readonly practiceConfig = toSignal(inject(PracticeConfigService).config$);
  protected readonly joinTiming = inject(JoinTimingService);
  protected readonly steps = inject(AppointmentSteps);
  /** The `appointmentCustomId` in the address. */
  private readonly id = inject(ActivatedRoute).snapshot.paramMap.get('id') ?? '';
  protected readonly appointmentsPath = appRoutePaths.appointments;

  /** Starts as the appointment that was tapped: `id` is only valid until the list is loaded again. */
  protected readonly appointmentDetails = signal(
    inject(Router).currentNavigation()?.extras.info as AppointmentDto | undefined,
  );
  /**
   * Watches the appointment shown at the moment: when `show` sets another one, `switchMap` drops
   * the old watch and starts a new one. Also emits when RecentChanges asks for another look, which
   * is how a failed read gets its second chance.
   */
  private readonly outdated$ = toObservable(this.appointmentDetails).pipe(
    switchMap((shown) => (shown ? merge(this.updates.whenOutdated([shown]), this.recent.lookAgain$) : EMPTY)),
  );
  protected readonly enableSelfCheckIn = computed(() => !!this.practiceConfig()?.enableSelfCheckIn);
  readonly requirePaymentForSelfCheckIn = computed(() => !!this.practiceConfig()?.requirePaymentForSelfCheckIn);
  /**
   * True without an appointment, before its day (a `countdown` of 1, say) and once the patient has
   * checked in.
   */
  protected readonly disableCheckin = computed(() => {
    const appointment = this.appointmentDetails();
    return !appointment || appointment.countdown > 0 || !!appointment.hasPatientCheckedIn;
  });
  /**
   * Null while the steps know nothing yet. Otherwise the check-in counts as disabled as long as a
   * payment comes first, or when it is already done.
   */
  readonly checkInAvailability = computed(() => {
    const availability = this.steps.checkInAvailability();
    return availability && { ...availability, disabled: !!this.paymentMessage() || availability.checkedIn };
  });
  /** @uncalled */
  readonly isGettingCheckInAvailability = this.steps.isGettingPatientResponsibility;

  private readonly refresh = exclusive(() => this.steps.refresh());
  readonly isRefreshing = this.refresh.isRunning;

  /** A key of the dictionary, or empty. */
  protected readonly paymentMessage = computed(() =>
    this.steps.step() === 'MAKE_A_PAYMENT' ? this.steps.paymentReason() : '',
  );
  /**
   * The order of the checks matters. A running visit comes first: `{ visible: true,
   * telehealthSession }` has no `checkedIn` and would otherwise ask for a check-in. Next comes a
   * check-in that is still open and whose end time hasn't passed. What is left gets a text only if
   * the join button is visible but disabled; an enabled button needs none.
   */
  protected readonly checkInMessage = computed(() => {
    const join = this.steps.joinButtonAvailability();
    if (!join || !this.steps.step()) return '';
    if (join.telehealthSession) return 'checkin.YOU_CAN_JOIN_NOW';
    if (!join.checkedIn && !join.isPassedEndTime) {
      const { startUtc = '' } = this.appointmentDetails() ?? {};
      return this.joinTiming.isAppointmentAbleToJoin(startUtc) ? 'checkin.CHECK_IN_TO_JOIN' : 'checkin.CHECK_IN_NOW';
    }
    if (!join.visible || !join.disabled) return '';
    // `join.checkedIn` can be true though the patient never checked in, so the thanks depend on
    // the appointment itself.
    return this.appointmentDetails()?.hasPatientCheckedIn ? 'checkin.THANK_YOU_FOR_CHECK_IN' : 'checkin.JOIN_LATER';
  });

  /**
   * Runs at each entry. The subscriptions made by `initialize` end when the page is left, so they
   * have to be made anew.
   */
  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.initialize();
  }

  override refreshData(): void {
    void this.refresh();
  }

  checkin(): Promise<void> {
    return this.steps.openCheckIn();
  }

  /** Checks again whether the patient can join. `steps` does so by itself when a visit starts or ends. @uncalled */
  setupJoinButton(): Promise<void> {
    return this.steps.refreshJoinAvailability();
  }

  /**
   * Prefers the entry in the list to the one that was tapped. With neither, for example after
   * opening an old address directly, it goes back to the list and subscribes to nothing.
   */
  private initialize(): void {
    // `id` isn't valid any more if the list was loaded again meanwhile.
    const appointment = this.appointments.getAppointmentDetail(this.id) ?? this.appointmentDetails();
    if (!appointment) {
      void this.navigation.navigateBack(appRoutePaths.appointments, { replaceUrl: true });
      return;
    }
    // Comes before the subscriptions, because `readAgain` does nothing while no appointment is
    // shown.
    this.show(appointment);
    // The emitted `rid` isn't used; the appointment is looked up from the one shown. A second
    // check-in replaces a read that is still running.
    this.steps.checkedIn$
      .pipe(
        switchMap(() => this.handleAppointmentDetached()),
        takeUntilLeave(this.leaveRef),
      )
      .subscribe();
    // `retry` sits inside `switchMap`, so a failure repeats just the read and leaves the outer
    // subscription alive. A newer signal cancels a pending retry.
    this.outdated$
      .pipe(
        switchMap(() => this.readAgain().pipe(retry({ delay: retryMs }))), // a phone that wakes up may be offline
        takeUntilLeave(this.leaveRef),
      )
      .subscribe();
    // First the appointment is read again, then the check-in may open by itself. If the read
    // fails, `handleAppointmentDetached` completes without a value and the check-in doesn't open.
    this.appointments.makePaymentSucceededSubject
      .pipe(
        switchMap(() => this.handleAppointmentDetached()),
        switchMap((paid) => this.autoCheckInIfNeeded(paid)),
        takeUntilLeave(this.leaveRef),
      )
      .subscribe({
        // Gets a rejection from `autoCheckInIfNeeded`. A failed read doesn't arrive here, as it
        // has been caught before.
        error: (failure: unknown) => {
          this.logger.error('Error handling payment success', failure);
        },
      });
  }

  /** Loads the appointment again while the patient waits. If that fails, `outdated$` goes on trying. */
  private handleAppointmentDetached(): Observable<AppointmentDto | undefined> {
    return this.readAgain().pipe(
      withLoader(),
      catchError((failure: unknown) => {
        this.logger.error('Error loading an appointment again', failure);
        // The hand-over: this makes `lookAgain$` emit, which `outdated$` merges in, and that
        // subscription has the retry.
        this.recent.noteChange();
        return EMPTY;
      }),
    );
  }

  /** Leaves the page if the practice no longer has the appointment. */
  private readAgain(): Observable<AppointmentDto | undefined> {
    // Taken when the read begins, so retries of the same read look for the same appointment.
    const shown = this.appointmentDetails();
    if (!shown) return EMPTY;
    return this.updates.findAgain(shown).pipe(
      tap((found) => {
        if (found) this.show(found);
        else void this.navigation.navigateBack(appRoutePaths.appointments, { replaceUrl: true });
      }),
    );
  }

  /**
   * Opens the check-in only if it is both visible and allowed; a missing `allowCheckIn` counts as
   * no.
   */
  private async autoCheckInIfNeeded(appointment: AppointmentDto | undefined): Promise<void> {
    const { visible, allowCheckIn } = await firstValueFrom(this.appointments.getCheckInAvailability(appointment));
    if (visible && allowCheckIn) await this.checkin();
  }

  /**
   * Both belong together: setting the signal alone would leave the steps, and so the button and
   * messages, on the previous appointment.
   */
  private show(appointment: AppointmentDto): void {
    this.appointmentDetails.set(appointment);
    this.steps.follow(appointment);
  }
}
