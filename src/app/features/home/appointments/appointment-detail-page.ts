/*
 * Shows one appointment, found by the id in the address, and hands what the patient does with it
 * to a steps object that belongs to this page alone. Entering the page takes the appointment from
 * the loaded list, shows it and listens for check-ins and payments until the page is left. Either
 * event has the appointments read again and this one picked out by the `rid` that the event
 * carries; a payment may then lead straight on to the check-in. The appointment's signal and the
 * steps are changed together, and the button states and messages are computed from them.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map, type Observable, switchMap, tap } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { AppLogger } from '../../../core/logging/app-logger';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { withLoader } from '../../../shared/feedback/with-loader';
import { LeaveRef, takeUntilLeave } from '../../../shared/helpers/leave-ref';
import { RefreshablePage } from '../../../shared/navigation/refreshable-page';
import { AppointmentItemComponent } from '../parts/appointment-item-component';
import { AppointmentService } from './appointment-service';
import { AppointmentSteps } from './appointment-steps';
import { JoinTimingService } from './join-timing-service';

/** One appointment, and what to do about it next. */
@Component({
  selector: 'kpt-appointment-detail',
  templateUrl: './appointment-detail-page.html',
  imports: [
    AppointmentItemComponent,
    IonBackButton,
    IonButton,
    IonCard,
    IonContent,
    IonFooter,
    IonSpinner,
    TranslatePipe,
  ],
  providers: [LeaveRef, AppointmentSteps],
})
export class AppointmentDetailPage extends RefreshablePage {
  private readonly appointments = inject(AppointmentService);
  private readonly navigation = inject(NavController);
  private readonly logger = inject(AppLogger);
  /**
   * Undefined until a configuration has come, so the two flags computed from it are false up to
   * then.
   */
  private readonly practiceConfig = toSignal(inject(PracticeConfigService).config$);
  protected readonly joinTiming = inject(JoinTimingService);
  protected readonly steps = inject(AppointmentSteps);
  /** The `appointmentCustomId` in the address. */
  private readonly id = inject(ActivatedRoute).snapshot.paramMap.get('id') ?? '';
  protected readonly appointmentsPath = appRoutePaths.appointments;

  /**
   * Written in `show` only, which tells the steps as well. Setting it elsewhere would let the page
   * and its steps speak of different appointments.
   */
  protected readonly appointmentDetails = signal<AppointmentDto | undefined>(undefined);
  protected readonly enableSelfCheckIn = computed(() => !!this.practiceConfig()?.enableSelfCheckIn);
  readonly requirePaymentForSelfCheckIn = computed(() => !!this.practiceConfig()?.requirePaymentForSelfCheckIn);
  /**
   * Also disabled while no appointment is known. A `countdown` of 2 disables it whatever else
   * holds; at 0 only a check-in that has been done does.
   */
  protected readonly disableCheckin = computed(() => {
    const appointment = this.appointmentDetails();
    return !appointment || appointment.countdown > 0 || !!appointment.hasPatientCheckedIn;
  });
  /**
   * This reads `steps` while the fields are being set up, so `steps` has to stay declared above
   * it.
   */
  readonly joinButtonAvailability = this.steps.joinButtonAvailability;
  /**
   * Whatever `disabled` the steps gave is replaced, in a copy: a payment that is due or a finished
   * check-in disables the button. `paymentMessage` is declared further down, which works because a
   * computed runs only once it is read.
   */
  readonly checkInAvailability = computed(() => {
    const availability = this.steps.checkInAvailability();
    return availability && { ...availability, disabled: !!this.paymentMessage() || availability.checkedIn };
  });
  readonly isGettingCheckInAvailability = this.steps.isGettingPatientResponsibility;
  readonly isLoadingCheckIn = this.steps.isLoadingCheckIn;
  readonly isLoadingTelehealth = this.steps.isLoadingTelehealth;

  /** A text's key, as is the next. */
  protected readonly paymentMessage = computed(() =>
    this.steps.step() === 'MAKE_A_PAYMENT' ? 'checkin.MAKE_A_PAYMENT_BEFORE_CHECK_IN' : '',
  );
  /**
   * The order decides. A running session comes first, even for a patient who hasn't checked in.
   * Without one, a patient who hasn't checked in is asked to, until the end time has passed.
   * Someone checked in, with a join button that is visible but disabled, falls through both and is
   * thanked. While the steps have no step, there is no text at all.
   */
  protected readonly checkInMessage = computed(() => {
    const join = this.joinButtonAvailability();
    if (!join || !this.steps.step()) return '';
    if (join.telehealthSession) return 'checkin.YOU_CAN_JOIN_NOW';
    if (!join.checkedIn && !join.isPassedEndTime) return 'checkin.CHECK_IN_NOW';
    return join.visible && join.disabled ? 'checkin.THANK_YOU_FOR_CHECK_IN' : '';
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.initialize();
  }

  override refreshData(): void {
    this.isRefreshing.set(true);
    void this.steps.refresh().then(() => {
      this.isRefreshing.set(false);
    });
  }

  checkin(): Promise<void> {
    return this.steps.openCheckIn();
  }

  navigateToPaymentPage(): Promise<void> {
    return this.steps.openPayment();
  }

  checkAndNavigateToTelehealth(sessionId: string): Promise<void> {
    return this.steps.openVisit(sessionId);
  }

  createAndNavigateToTelehealthSession(): Promise<void> {
    return this.steps.createVisit();
  }

  /**
   * `done` is called whether the way in succeeds or fails, and a failure still reaches the caller.
   */
  navigateToTelehealthInApp(sessionId: string, done: () => void): Promise<void> {
    return this.steps.actions.openVisit(sessionId).finally(done);
  }

  refreshJoinAvailability(): Promise<void> {
    return this.steps.refreshJoinAvailability();
  }

  /** For a visit that has just started or ended; the steps look for it by themselves. */
  setupJoinButton(): Promise<void> {
    return this.steps.refreshJoinAvailability();
  }

  refreshCheckInAvailability(): Promise<void> {
    return this.steps.refreshCheckInAvailability();
  }

  /**
   * Runs at each entry, as the subscriptions below end whenever the page is left.
   */
  private initialize(): void {
    // The list may have been loaded again since this page was left.
    const appointment = this.appointments.getAppointmentDetail(this.id) ?? this.appointmentDetails();
    // Neither the list nor an earlier entry knows the id. Returning here keeps the page from
    // listening for an appointment it doesn't have.
    if (!appointment) {
      void this.navigation.navigateBack(appRoutePaths.appointments);
      return;
    }
    this.show(appointment);
    // A second check-in drops the reading that the first one started, so an older answer can't
    // overwrite a newer one.
    this.steps.checkedIn$
      .pipe(
        switchMap((rid) => this.handleAppointmentDetached(rid)),
        takeUntilLeave(this.leaveRef),
      )
      .subscribe();
    // The order matters: the paid appointment is read and shown first, so that the check-in that
    // may follow works with its present `rid`. A failure in either step ends this subscription
    // until the page is entered again.
    this.appointments.makePaymentSucceededSubject
      .pipe(
        switchMap((rid) => this.handleAppointmentDetached(rid)),
        switchMap((paid) => this.autoCheckInIfNeeded(paid)),
        takeUntilLeave(this.leaveRef),
      )
      .subscribe({
        error: (failure: unknown) => {
          this.logger.error('Error handling payment success', failure);
        },
      });
  }

  /** What the practice knows of it now. It may have another `rid`, and keeps the id that this page's address has. */
  private handleAppointmentDetached(rid: number | undefined): Observable<AppointmentDto | undefined> {
    return this.appointments.getAppointments().pipe(
      withLoader(),
      map((all) => all.find((appointment) => appointment.rid === rid)),
      tap((appointment) => {
        // Not in the list: the page keeps showing what it had, and undefined is passed on.
        if (!appointment) return;
        appointment.appointmentCustomId = this.id;
        this.show(appointment);
      }),
    );
  }

  /**
   * Asks for the availability afresh and takes the first answer. `allowCheckIn` is optional, and
   * left out it counts as no. `checkin` needs no argument, because the steps already follow the
   * appointment that was just shown.
   */
  private async autoCheckInIfNeeded(appointment: AppointmentDto | undefined): Promise<void> {
    const { visible, allowCheckIn } = await firstValueFrom(this.appointments.getCheckInAvailability(appointment));
    if (visible && allowCheckIn) await this.checkin();
  }

  private show(appointment: AppointmentDto): void {
    this.appointmentDetails.set(appointment);
    this.steps.follow(appointment);
  }
}
