/*
 * Looks up an appointment on start, from the modal's input, the list or the navigation that led
 * here, and then waits for `checkin`, which a successful payment calls by itself. Each run finds
 * the appointment again, finishes at once if it is checked in already, and otherwise opens the
 * payment page or sends the check-in. A success marks the appointment, announces it, closes the
 * view and shows a toast; a failure goes into the `failure` signal. `hasTried` lasts from run to
 * run and decides how the appointment is found and what is noted on leaving.
 */
import { Component, computed, DestroyRef, inject, input, type OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { alertCircleOutline, timeOutline } from 'ionicons/icons';
import { catchError, EMPTY, forkJoin, type Observable, of, switchMap, take, tap } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { BadRequestError } from '../../../base/errors/errors';
import { LoadFailedComponent } from '../../../base/feedback/load-failed-component';
import { ModalHeaderComponent } from '../../../base/feedback/modal-header-component';
import { ToastService } from '../../../base/feedback/toast-service';
import { withLoader } from '../../../base/feedback/with-loader';
import { minutesToMs, readDate } from '../../../base/helpers/date-helpers';
import { exclusive } from '../../../base/helpers/exclusive';
import { LocalDatePipe } from '../../../base/helpers/local-date-pipe';
import { type CheckInStatus, WarningTitleMessagePipe } from '../../../base/helpers/warning-title-message-pipe';
import { AppLogger } from '../../../core/logging/app-logger';
import { RecentChanges } from '../../../core/requests/recent-changes';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { whenLeft } from '../../../core/routes/when-left';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { isMissingPart } from '../../../core/window/restart-offer';
import { pageData } from '../../../shared/pages/page-data';
import { wayBack } from '../../../shared/pages/way-back';
import type { CheckInResult } from '../appointment-actions';
import { AppointmentUpdates } from '../appointment-updates';
import { AppointmentService } from '../list/appointment-service';
import { openPaymentPage } from '../open-payment-page';
import { hideModal } from './hide-modal';

/** Checks the patient in, after a payment if the practice wants it. Shown as a modal or as a page. */
@Component({
  selector: 'kpt-checkin',
  templateUrl: './check-in-component.html',
  host: { class: 'ion-page' },
  imports: [
    IonBackButton,
    IonButton,
    IonCard,
    IonContent,
    IonFooter,
    IonIcon,
    IonItem,
    IonLabel,
    LoadFailedComponent,
    LocalDatePipe,
    ModalHeaderComponent,
    TranslatePipe,
    WarningTitleMessagePipe,
  ],
})
export class CheckInComponent implements OnInit {
  /** Set for the modal only; the page finds its appointment by the id in its address. */
  readonly appointmentItem = input<AppointmentDto>();
  readonly isModal = input(false);

  private readonly appointments = inject(AppointmentService);
  private readonly updates = inject(AppointmentUpdates);
  private readonly recent = inject(RecentChanges);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly toasts = inject(ToastService);
  /**
   * Has to be declared before `handedOver`, whose initializer reads it. That one must run while
   * the component is built, as the router drops its current navigation once the navigation ends.
   */
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  /** The page's appointment: the id in the address is only valid until the list is loaded again. */
  private readonly handedOver = this.router.currentNavigation()?.extras.info as AppointmentDto | undefined;
  private readonly logger = inject(AppLogger);
  private readonly navigation = inject(NavController);
  private readonly navigateBack = wayBack(appRoutePaths.appointments);
  /**
   * Null when no modal surrounds the component, as on the page. `dismiss` and `payFirst` go by
   * this, not by `isModal`.
   */
  private readonly overlay = inject(IonModalToken, { optional: true });
  private readonly destroyRef = inject(DestroyRef);
  protected readonly appointmentsPath = appRoutePaths.appointments;

  /** How long before or after the start a patient counts as on time. */
  private readonly diffTimeToMilliSecond = minutesToMs(15);

  protected readonly appointment = signal<AppointmentDto | undefined>(undefined);
  /**
   * Worked out once on start, so it doesn't follow the clock while the view is open.
   */
  protected readonly checkinStatus = signal<CheckInStatus>({ isEarly: false, isOntime: false, isLate: false });
  /** Loaded again: the practice may have changed what it asks for at a check-in. */
  private readonly practice = pageData(signal(true), () => this.practiceConfig.practiceConfigCache$(true));
  protected readonly isReady = computed(() => !!this.practice.value());
  /** Why the last check-in didn't work. */
  private readonly failure = signal<unknown>(null);
  protected readonly hasFailed = computed(() => !!(this.failure() ?? this.practice.error()));
  protected readonly reason = computed(() => {
    const failure = this.failure();
    return failure instanceof BadRequestError ? failure.reason : '';
  });
  /** Whether the patient has tried: the practice may have the check-in though its answer got lost. */
  private hasTried = false;
  protected readonly icons = { alertCircleOutline, timeOutline };

  constructor() {
    // After a success `finish` has set `hasPatientCheckedIn` on the very object that the signal
    // holds. So a change is noted only for tries with an open outcome, such as a lost answer or an
    // abandoned payment.
    this.destroyRef.onDestroy(() => {
      if (this.hasTried && !this.appointment()?.hasPatientCheckedIn) this.recent.noteChange();
    });
  }

  ngOnInit(): void {
    this.initializeForPreSession();
  }

  private initializeForPreSession(): void {
    // The order matters: the input wins for the modal, then comes the list, whose ids change with
    // each load, and last the object handed over with the navigation, which still works after such
    // a change.
    const appointment =
      this.appointmentItem() ??
      this.appointments.getAppointmentDetail(this.route.snapshot.paramMap.get('id')) ??
      this.handedOver;
    if (!appointment) {
      this.dismiss();
      return;
    }
    this.appointment.set(appointment);
    this.updateCheckInStatus(appointment);
    // `take(1)` lets one payment start one further run. If an earlier run has opened the payment
    // page, `hasTried` is set by now, so this run asks for the appointment again instead of using
    // the one from before the payment.
    this.appointments.makePaymentSucceededSubject.pipe(take(1), takeUntilDestroyed(this.destroyRef)).subscribe(() => {
      void this.checkin();
    });
  }

  /**
   * Errors from any step of the run reach the one `catchError`, which ends it with `EMPTY`, so
   * that `tryAgain` can start another. Destroying the component stops a run that is still open.
   */
  protected readonly checkin = exclusive(() => {
    const appointment = this.appointment();
    if (!appointment) return EMPTY;
    this.failure.set(null);
    return this.findAppointment(appointment).pipe(
      switchMap((found) => this.goOn(found)),
      withLoader('Checking in...'),
      catchError((failure: unknown) => {
        if (isMissingPart(failure)) throw failure; // the payment page's code
        this.logger.error('Error checking in', failure);
        this.failure.set(failure);
        return EMPTY;
      }),
      takeUntilDestroyed(this.destroyRef),
    );
  });

  protected tryAgain(): void {
    if (this.isReady()) void this.checkin();
    else this.practice.refresh();
  }

  /**
   * The default stands for leaving without a check-in. On the page `result` goes nowhere.
   */
  protected dismiss(result: CheckInResult = { checkedIn: false }): void {
    if (this.overlay) void this.overlay.dismiss(result);
    else void this.navigateBack();
  }

  private updateCheckInStatus({ startUtc }: AppointmentDto): void {
    // Positive while the start lies ahead. For a start at 10:00, both 9:45 and 10:15 count as on
    // time, as the limit itself is included; 9:44 is early and 10:16 is late.
    const msToStart = readDate(startUtc).getTime() - Date.now();
    const isOntime = Math.abs(msToStart) <= this.diffTimeToMilliSecond;
    this.checkinStatus.set({ isEarly: !isOntime && msToStart > 0, isOntime, isLate: !isOntime && msToStart < 0 });
  }

  /** The appointment as the practice has it now. The first try uses the list that the patient has just seen. */
  private findAppointment(current: AppointmentDto): Observable<AppointmentDto | undefined> {
    if (this.hasTried) return this.updates.findAgain(current);
    this.hasTried = true;
    const { appointmentCustomId } = current; // other pages know this id, and a reloaded list has another one
    // `Object.assign` writes the former id onto the entry that the service holds, not onto a copy,
    // so the service can still find it by that id.
    return of(Object.assign(this.appointments.getParsedAppointment(current), { appointmentCustomId }));
  }

  private goOn(found: AppointmentDto | undefined): Observable<unknown> {
    if (!found) {
      this.dismiss(); // a toast has told the patient why
      return EMPTY;
    }
    this.appointment.set(found);
    if (!found.hasPatientCheckedIn) return this.payOrCheckIn(found);
    // An earlier try may have succeeded though its answer got lost. Then nothing is sent again,
    // and the appointment's own `rid` is used, as there is no answer with a key.
    this.finish(found, found.rid);
    return EMPTY;
  }

  private payOrCheckIn(appointment: AppointmentDto): Observable<unknown> {
    return forkJoin([
      this.practiceConfig.practiceConfigCache$(),
      this.appointments.getPatientResponsibility(appointment),
    ]).pipe(
      switchMap(([{ requirePaymentForSelfCheckIn, hasAutoCC }, { patientResponsbility }]) => {
        // Written onto the appointment before the payment page gets it. With 25 due and both
        // practice flags set, the patient pays first; with 0 or no amount, the check-in is sent at
        // once.
        const amount = patientResponsbility ?? 0;
        appointment.patientResponsibility = amount;
        // On purpose, without `hasAutoCC` the check-in lets patients in unpaid, also after "Join now".
        const mustPayFirst = requirePaymentForSelfCheckIn && hasAutoCC && amount > 0;
        return mustPayFirst ? this.payFirst(appointment) : this.doCheckIn(appointment);
      }),
    );
  }

  /** Opens the payment page. The check-in stays open and goes on afterwards. */
  private async payFirst(appointment: AppointmentDto): Promise<void> {
    // Read before the navigation, because the address changes with it.
    const pageBelow = this.router.url;
    const isThere = await openPaymentPage(this.navigation, appointment);
    if (isThere && this.overlay) this.hideUntilPaymentIsLeft(this.overlay, pageBelow);
  }

  /**
   * The modal has to outlive the visit to the payment page, to hear of the payment and go on with
   * the check-in, so it is hidden and not dismissed. Back on the page below it is shown again;
   * anywhere else it is closed for good.
   */
  private hideUntilPaymentIsLeft(modal: HTMLIonModalElement, pageBelow: string): void {
    const show = hideModal(modal);
    whenLeft(this.router, appRoutePaths.payment)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        if (this.router.url === pageBelow) {
          show();
          return;
        }
        modal.animated = false; // the patient is on another page, and shouldn't see this
        this.dismiss();
      });
  }

  private doCheckIn(appointment: AppointmentDto): Observable<unknown> {
    return this.appointments.checkInAppointment(appointment).pipe(
      tap(({ key }) => {
        this.finish(appointment, key);
      }),
    );
  }

  /**
   * Both ways to a finished check-in lead here. Listeners get `appointmentCustomId`, which is why
   * `findAppointment` keeps that id; the modal's opener gets the rid, which a check-in may have
   * changed.
   */
  private finish(appointment: AppointmentDto, appointmentRid: number): void {
    appointment.hasPatientCheckedIn = true;
    this.appointments.checkInSucceededSubject.next(appointment.appointmentCustomId);
    this.dismiss({ checkedIn: true, appointmentRid });
    void this.toasts.success('checkin.CHECK_IN_SUCCESS');
  }
}
