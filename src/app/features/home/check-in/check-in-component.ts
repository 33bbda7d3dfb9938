/*
 * Leads a patient through the check-in for one appointment, inside a modal or as a page of its
 * own. Opening finds the appointment, compares its start with the clock and loads the practice's
 * settings. `checkin` waits for those settings, takes the appointment as it is now, asks what is
 * owed, and then either opens the payment page or checks in. A successful payment starts `checkin`
 * again by itself, this time looking the appointment up by its `rid`. `run` keeps two passes from
 * overlapping, and `readySubject` holds a pass back until the settings are stored.
 */
import { Component, DestroyRef, inject, input, type OnInit, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, NavigationEnd, Router } from '@angular/router';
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
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { alertCircleOutline, timeOutline } from 'ionicons/icons';
import { IonRouterOutlet } from 'ionic-parts/directives/navigation/router-outlet';
import {
  BehaviorSubject,
  delayWhen,
  filter,
  first,
  map,
  type MonoTypeOperatorFunction,
  type Observable,
  of,
  Subscription,
  switchMap,
  take,
  tap,
} from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { LoadFailedComponent } from '../../../shared/feedback/load-failed-component';
import { ToastService } from '../../../shared/feedback/toast-service';
import { withLoader } from '../../../shared/feedback/with-loader';
import { readDate } from '../../../shared/helpers/read-date';
import { minutesToMs } from '../../../shared/helpers/time-helpers';
import { type CheckInStatus, WarningTitleMessagePipe } from '../../../shared/helpers/warning-title-message-pipe';
import type { CheckInResult } from '../appointments/appointment-actions';
import { AppointmentService } from '../appointments/appointment-service';
import { openPaymentPage } from '../appointments/payment-page';
import { hideModal } from './hide-modal';
import { LocalDatePipe } from '../../../shared/helpers/local-date-pipe';
import { ModalHeaderComponent } from '../../../shared/feedback/modal-header-component';

/** Asks whether the patient is there, lets them pay first if the practice wants it, and tells the practice. A modal or a page. */
@Component({
  selector: 'kpt-checkin',
  templateUrl: './check-in-component.html',
  host: { class: 'ion-page' },
  imports: [
    ModalHeaderComponent,
    LocalDatePipe,
    IonBackButton,
    IonButton,
    IonCard,
    IonContent,
    IonFooter,
    IonIcon,
    IonItem,
    IonLabel,
    LoadFailedComponent,
    TranslatePipe,
    WarningTitleMessagePipe,
  ],
})
export class CheckInComponent implements OnInit {
  /** For the modal; the page finds it by the id in its address. */
  readonly appointmentItem = input<AppointmentDto>();
  readonly isModal = input(false);

  private readonly appointments = inject(AppointmentService);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly toasts = inject(ToastService);
  private readonly translate = inject(TranslateService);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly navigation = inject(NavController);
  private readonly pages = inject(IonRouterOutlet, { optional: true });
  /**
   * Null on a page. `dismiss` and `payFirst` go by this, and not by the `isModal` input.
   */
  private readonly overlay = inject(IonModalToken, { optional: true });
  private readonly destroyRef = inject(DestroyRef);
  protected readonly appointmentsPath = appRoutePaths.appointments;

  /** On time is whoever checks in so many milliseconds before or after the start. */
  private readonly diffTimeToMilliSecond = minutesToMs(15);

  protected readonly appointment = signal<AppointmentDto | undefined>(undefined);
  protected readonly checkinStatus = signal<CheckInStatus>({ isEarly: false, isOntime: false, isLate: false });
  /** True as soon as it is known what the practice asks for. */
  private readonly readySubject = new BehaviorSubject(false);
  /**
   * The subject has a value from the start, so `requireSync` holds and the signal is never
   * undefined.
   */
  protected readonly isReady = toSignal(this.readySubject, { requireSync: true });
  protected readonly hasFailed = signal(false);
  /** What others know the appointment by; it outlives a reload of the list. */
  private customApptId = '';
  /** The appointment's `rid` since its payment. */
  private paidRid: number | undefined;
  private requirePaymentForSelfCheckIn = false;
  private hasAutoCC = false;
  /**
   * The empty subscription is closed already, which lets the first `checkin` pass its guard.
   */
  private run = Subscription.EMPTY;

  constructor() {
    addIcons({ alertCircleOutline, timeOutline });
  }

  ngOnInit(): void {
    this.initializeForPreSession();
  }

  private initializeForPreSession(): void {
    const handedIn = this.appointmentItem();
    // An appointment that was handed in wins over the id in the address. The id is kept apart from
    // the appointment, because `findAppointment` may replace the object later and has to put this
    // id back.
    this.customApptId = handedIn?.appointmentCustomId ?? this.route.snapshot.paramMap.get('id') ?? '';
    const appointment = handedIn ?? this.appointments.getAppointmentDetail(this.customApptId);
    // Without an appointment the view closes before it loads settings or listens for payments.
    if (!appointment) {
      this.dismiss();
      return;
    }
    this.appointment.set(appointment);
    this.updateCheckInStatus(appointment);
    this.getReady();
    // The view listens from its opening, since it stays alive beneath the payment page. `paidRid`
    // has to be set before `checkin`, because `findAppointment` chooses its source by it.
    this.appointments.makePaymentSucceededSubject
      .pipe(take(1), takeUntilDestroyed(this.destroyRef))
      .subscribe((rid) => {
        this.paidRid = rid;
        this.checkin();
      });
  }

  protected checkin(): void {
    const appointment = this.appointment();
    if (!appointment || !this.run.closed) return; // a second tap may come before the overlay
    // The appointment that was found is held back until the settings are there. If loading them
    // failed, this pass stays open and goes on by itself once `getReady` succeeds. When the view
    // is destroyed, the whole chain ends with it.
    this.run = this.findAppointment(appointment)
      .pipe(
        delayWhen(() => this.readySubject.pipe(first(Boolean))),
        switchMap((found) => this.payOrCheckIn(found)),
        withLoader('Checking in...'),
        this.tellFailure(),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe();
  }

  protected tryAgain(): void {
    // With the settings at hand the check-in itself is repeated. Without them only the settings
    // are loaded, and a check-in that already waits for them continues from there.
    if (this.isReady()) this.checkin();
    else this.getReady();
  }

  /**
   * Called without a result it reports that nobody was checked in. Only a modal passes the result
   * on; a page just goes back.
   */
  protected dismiss(result: CheckInResult = { checkedIn: false }): void {
    if (this.overlay) void this.overlay.dismiss(result);
    else void this.navigateBack();
  }

  private getReady(): void {
    // A setting that is missing counts as false, so a practice that has neither asks for no
    // payment first.
    this.practiceConfig
      .practiceConfigCache$(true)
      .pipe(this.tellFailure(), takeUntilDestroyed(this.destroyRef))
      .subscribe(({ requirePaymentForSelfCheckIn = false, hasAutoCC = false }) => {
        // Both settings are stored before the subject emits, because the emission can release a
        // waiting check-in at once, and `payOrCheckIn` reads them there.
        this.requirePaymentForSelfCheckIn = requirePaymentForSelfCheckIn;
        this.hasAutoCC = hasAutoCC;
        this.readySubject.next(true);
      });
  }

  /** Here, because many failures end without a toast. */
  private tellFailure<T>(): MonoTypeOperatorFunction<T> {
    // Each new attempt clears the failure of the last one. The operator only looks on: the values
    // and the error still reach the subscriber.
    return tap({
      subscribe: () => {
        this.hasFailed.set(false);
      },
      error: () => {
        this.hasFailed.set(true);
      },
    });
  }

  /**
   * Measured once, on opening, so the status doesn't change while the view stays open. A start in
   * 20 minutes is early, one 10 minutes ago is on time, and one 20 minutes ago is late. Exactly 15
   * minutes either way is still on time.
   */
  private updateCheckInStatus({ startUtc }: AppointmentDto): void {
    const msToStart = readDate(startUtc).getTime() - Date.now();
    const isOntime = Math.abs(msToStart) <= this.diffTimeToMilliSecond;
    this.checkinStatus.set({ isEarly: !isOntime && msToStart > 0, isOntime, isLate: !isOntime && msToStart < 0 });
  }

  /** As the list has it now: it may have been loaded again, which gives every appointment a new id. */
  private findAppointment(current: AppointmentDto): Observable<AppointmentDto> {
    // Before a payment the appointment at hand is enough, and no list is loaded. After one the
    // list is asked for and searched by `rid`; if it isn't there, the current appointment is used
    // again.
    const found$ =
      this.paidRid === undefined
        ? of(this.appointments.getParsedAppointment(current))
        : this.appointments
            .getAppointments()
            .pipe(map((all) => all.find(({ rid }) => rid === this.paidRid) ?? current));
    return found$.pipe(
      tap((found) => {
        // Puts back the id from the opening, which `doCheckIn` later announces to the other pages.
        found.appointmentCustomId = this.customApptId;
        this.appointment.set(found);
      }),
    );
  }

  private payOrCheckIn(appointment: AppointmentDto): Observable<unknown> {
    // The amount is asked for in each pass, also in the one after a payment. With both settings
    // on, 25 dollars lead to the payment page and 0 straight to the check-in; with either setting
    // off, 25 dollars don't stop the check-in.
    return this.appointments.getPatientResponsibility(appointment).pipe(
      switchMap(({ patientResponsbility }) => {
        const amount = patientResponsbility ?? 0;
        // Stored on the appointment because `openPaymentPage` reads the amount from there.
        appointment.patientResponsibility = amount;
        const mustPayFirst = this.requirePaymentForSelfCheckIn && this.hasAutoCC && amount > 0;
        return mustPayFirst ? this.payFirst(appointment) : this.doCheckIn(appointment);
      }),
    );
  }

  /** The view stays open and waits for the payment. */
  private async payFirst(appointment: AppointmentDto): Promise<void> {
    // Read before the navigation, which changes the router's address.
    const pageBelow = this.router.url;
    const isThere = await openPaymentPage(this.navigation, appointment);
    // If the navigation didn't happen, the modal stays visible.
    if (isThere && this.overlay) this.hideUntilPaymentIsLeft(this.overlay, pageBelow);
  }

  private hideUntilPaymentIsLeft(modal: HTMLIonModalElement, pageBelow: string): void {
    const show = hideModal(modal);
    // Navigations that end within the payment page are passed over, and the first that ends
    // elsewhere decides. Back on the very address from before, the modal is shown again; on
    // another one it is closed.
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd),
        filter(() => !this.router.url.startsWith(appRoutePaths.payment)),
        take(1),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => {
        if (this.router.url === pageBelow) {
          show();
          return;
        }
        modal.animated = false; // the patient has gone elsewhere, and sees nothing of it
        this.dismiss();
      });
  }

  private doCheckIn(appointment: AppointmentDto): Observable<unknown> {
    return this.appointments.checkInAppointment(appointment).pipe(
      tap(({ key }) => {
        // Set on the object that the `appointment` signal already holds.
        appointment.hasPatientCheckedIn = true;
        // Pages made with `pageAppointments` load their list again on this, so it is sent only
        // after the practice has accepted the check-in.
        this.appointments.checkInSucceededSubject.next(appointment.appointmentCustomId);
        this.dismiss({ checkedIn: true, appointmentRid: key });
        void this.toasts.success(this.translate.instant('checkin.CHECK_IN_SUCCESS') as string);
      }),
    );
  }

  /** A page that the app was started on has none before it. */
  private async navigateBack(): Promise<void> {
    // Without an outlet, or when nothing could be popped, the appointments page is opened instead,
    // so the patient isn't left on a finished check-in.
    const isBack = await this.pages?.pop();
    if (!isBack) await this.navigation.navigateBack(appRoutePaths.appointments);
  }
}
