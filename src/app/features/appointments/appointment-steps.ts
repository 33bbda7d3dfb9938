import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import {
  catchError,
  finalize,
  firstValueFrom,
  map,
  merge,
  NEVER,
  type Observable,
  of,
  startWith,
  Subject,
  switchMap,
  take,
  takeUntil,
  tap,
  timer,
} from 'rxjs';
import type { AppointmentDto } from '../../api/portal/appointment';
import { isRefusal } from '../../base/errors/errors';
import { secondsToMs } from '../../base/helpers/date-helpers';
import { exclusive } from '../../base/helpers/exclusive';
import { LeaveRef, takeUntilLeave } from '../../base/helpers/leave-ref';
import { AppLogger } from '../../core/logging/app-logger';
import { RecentChanges } from '../../core/requests/recent-changes';
import { PatientTelehealthSessionService } from '../telehealth/visits/patient-telehealth-session-service';
import { AppointmentActions } from './appointment-actions';
import { AppointmentUpdates } from './appointment-updates';
import { type JoinAvailability, JoinAvailabilityService } from './join-availability-service';
import { appointmentName } from './list/appointment-name';
import { AppointmentService } from './list/appointment-service';
import type { CheckInAvailability } from './list/check-in-availability';

const retryMs = secondsToMs(30);

/** Also the keys of the buttons' texts, under "checkin" in the dictionaries. */
export type AppointmentStep = 'CHECK_IN' | 'MAKE_A_PAYMENT' | 'JOIN';
type Step = (appointment: AppointmentDto) => Promise<unknown>;

/** Finds the one step that a patient can take with an appointment now. Each button has its own instance. */
@Injectable()
export class AppointmentSteps {
  private readonly actions = inject(AppointmentActions);
  private readonly appointments = inject(AppointmentService);
  private readonly updates = inject(AppointmentUpdates);
  private readonly recent = inject(RecentChanges);
  private readonly joinAvailabilities = inject(JoinAvailabilityService);
  private readonly sessions = inject(PatientTelehealthSessionService);
  private readonly logger = inject(AppLogger);
  private readonly leaveRef = inject(LeaveRef, { optional: true });
  private readonly destroyRef = inject(DestroyRef);

  private readonly appointment = signal<AppointmentDto | null>(null);
  /** Undefined: not known yet. */
  readonly joinButtonAvailability = signal<JoinAvailability | null | undefined>(undefined);
  readonly checkInAvailability = signal<CheckInAvailability | null>(null);
  /** In US dollars; 0 if there is nothing to check in to. */
  readonly patientResponsibility = signal(0);
  readonly isGettingPatientResponsibility = signal(false);
  /** Whether the step stays while the app asks again what is due. False once the patient has gone to pay. */
  private readonly isDueKnown = signal(false);
  private readonly replaceSub$ = new Subject<void>();
  private readonly replaceCheckInSub$ = new Subject<void>();

  /**
   * Null: nothing to do. Undefined: not known yet. A patient who may not check in may still pay. Where the copay comes
   * first, this offers nothing else, on purpose, though the check-in may let the same patient in unpaid.
   */
  readonly step = computed<AppointmentStep | null | undefined>(() => {
    if (!this.appointment()) return null;
    const checkIn = this.checkInAvailability();
    if (!checkIn) return undefined;
    if (!checkIn.visible) return this.joinStep(checkIn);
    const mayCheckIn = checkIn.allowCheckIn !== false;
    if (!mayCheckIn && !checkIn.requirePayment) return null;
    if (this.isGettingPatientResponsibility() && !this.isDueKnown()) return undefined;
    if (checkIn.requirePayment && this.patientResponsibility() > 0) return 'MAKE_A_PAYMENT';
    return mayCheckIn ? 'CHECK_IN' : null;
  });
  /** Tells why the next step is a payment, if it is one. A key of the dictionary. */
  readonly paymentReason = computed(() => {
    const mayCheckIn = this.checkInAvailability()?.allowCheckIn !== false;
    return mayCheckIn ? 'checkin.MAKE_A_PAYMENT_BEFORE_CHECK_IN' : 'checkin.MAKE_A_PAYMENT_FIRST';
  });
  private readonly hasLookUpFailed = signal(false);
  /** Whether the step is unknown because a look-up has failed. */
  readonly hasFailed = computed(
    () => this.hasLookUpFailed() && this.step() === undefined && !this.isGettingPatientResponsibility(),
  );

  private readonly checkInStep = exclusive((step: Step) => this.withAppointment(step));
  private readonly telehealthStep = exclusive((step: Step) => this.withAppointment(step));
  readonly isLoadingCheckIn = this.checkInStep.isRunning;
  readonly isLoadingTelehealth = this.telehealthStep.isRunning;
  readonly isBusy = computed(() => this.isLoadingCheckIn() || this.isLoadingTelehealth());
  /** Whether the next step is to join a visit whose waiting room is still closed. */
  readonly isTooEarly = computed(() => this.step() === 'JOIN' && !!this.joinButtonAvailability()?.disabled);
  readonly isDisabled = computed(() => this.isBusy() || this.isTooEarly());
  /** Emits the appointment's `rid` after a check-in. */
  readonly checkedIn$ = new Subject<number | undefined>();

  /** Keeps the step up to date until the page is left. An appointment of a later day has none. */
  follow(appointment: AppointmentDto): void {
    const last = this.appointment();
    const isAnother = !last || appointmentName(appointment) !== appointmentName(last);
    this.appointment.set(appointment.countdown <= 0 ? appointment : null);
    if (isAnother) {
      this.joinButtonAvailability.set(undefined);
      this.checkInAvailability.set(null);
      this.isDueKnown.set(false);
    }
    void this.refresh();
  }

  /** Resolves when both look-ups have answered or failed. */
  refresh(): Promise<unknown> {
    this.hasLookUpFailed.set(false);
    return Promise.all([this.refreshJoinAvailability(), this.refreshCheckInAvailability()]);
  }

  refreshJoinAvailability(): Promise<void> {
    return this.ask(this.replaceSub$, (appointment) =>
      this.joinAvailabilities.getJoinAvailability(appointment).pipe(
        tap((availability) => {
          this.joinButtonAvailability.set(availability);
        }),
        // retries soon, or the button may appear too late
        this.tryAgainLater('Error refreshing join availability', timer(retryMs)),
      ),
    );
  }

  refreshCheckInAvailability(): Promise<void> {
    return this.ask(this.replaceCheckInSub$, (appointment) =>
      this.appointments.getCheckInAvailability(appointment).pipe(
        tap((availability) => {
          this.checkInAvailability.set(availability);
        }),
        switchMap(({ visible }) => (visible ? this.getPatientResponsibility(appointment) : of(0))),
        tap((amount) => {
          this.setDue(appointment, amount);
        }),
        this.tryAgainLater('Error refreshing check-in availability'),
      ),
    );
  }

  /** Asks again what the patient owes, unless the first look-up is still running. */
  async setPatientResponsibility(): Promise<void> {
    if (this.checkInAvailability()) await this.refreshCheckInAvailability();
  }

  async take(): Promise<void> {
    const step = this.step();
    if (step === 'CHECK_IN') await this.openCheckIn();
    if (step === 'MAKE_A_PAYMENT') await this.navigateToPaymentPage();
    if (step !== 'JOIN') return;
    const session = this.joinButtonAvailability()?.telehealthSession;
    await (session ? this.checkAndNavigateToTelehealth(session.id) : this.createAndNavigateToTelehealthSession());
  }

  openCheckIn(): Promise<void> {
    return this.checkInStep(async (appointment) => {
      const result = await this.actions.openCheckIn(appointment);
      if (!result?.checkedIn) return;
      void this.refresh();
      this.checkedIn$.next(result.appointmentRid);
    });
  }

  navigateToPaymentPage(): Promise<void> {
    return this.checkInStep((shown) => this.withLatest(shown, (appointment) => this.payWhatIsDue(appointment)));
  }

  checkAndNavigateToTelehealth(sessionId: string): Promise<void> {
    return this.telehealthStep(() => this.actions.openVisit(() => sessionId));
  }

  createAndNavigateToTelehealthSession(): Promise<void> {
    return this.telehealthStep((shown) =>
      this.withLatest(shown, (appointment) => this.actions.createVisit(appointment)),
    );
  }

  navigateToTelehealthInApp(sessionId: string, done: () => void): Promise<void> {
    return this.actions.openVisit(() => sessionId).finally(done);
  }

  /** Asks again what is due: the copay may have been paid at the desk. */
  private async payWhatIsDue(appointment: AppointmentDto): Promise<void> {
    const { patientResponsbility } = await firstValueFrom(this.appointments.getPatientResponsibility(appointment));
    this.setDue(appointment, patientResponsbility ?? 0);
    if (this.patientResponsibility() <= 0) return;
    this.isDueKnown.set(false);
    await this.actions.openPayment(appointment);
  }

  private setDue(appointment: AppointmentDto, amount: number): void {
    appointment.patientResponsibility = amount; // proposed by the payment page
    this.patientResponsibility.set(amount);
  }

  /** Takes a step. If the practice refuses, finds the appointment again and retries. */
  private async withLatest(shown: AppointmentDto, step: Step): Promise<void> {
    try {
      if (!mayHaveLeftSeries(shown)) {
        await step(shown);
        return;
      }
    } catch (failure) {
      if (!isRefusal(failure)) throw failure;
    }
    const appointment = await firstValueFrom(this.updates.findAgain(shown));
    if (appointment) await step(appointment);
    else this.recent.noteChange();
  }

  private async withAppointment(step: Step): Promise<void> {
    const appointment = this.appointment();
    if (appointment) await step(appointment);
  }

  /** Starts a look-up in place of the previous one. Resolves at its first answer or its end. */
  private ask(replace$: Subject<void>, follow: (appointment: AppointmentDto) => Observable<unknown>): Promise<void> {
    replace$.next();
    const appointment = this.appointment();
    if (!appointment) return Promise.resolve();
    return new Promise((resolve) => {
      follow(appointment)
        .pipe(takeUntil(replace$), takeUntilLeave(this.leaveRef, this.destroyRef))
        .subscribe({
          next: () => {
            resolve();
          },
          complete: resolve,
        });
    });
  }

  /** A canceled appointment can't start a visit, but may have a running one. */
  private joinStep({ checkedIn }: CheckInAvailability): 'JOIN' | null | undefined {
    const { isFreeAvailability, isTelehealthService } = this.appointment() ?? {};
    const join = this.joinButtonAvailability();
    const isFromBeforeCheckIn = checkedIn && join?.checkedIn === false;
    if ((join === undefined || isFromBeforeCheckIn) && isTelehealthService && !isFreeAvailability) return undefined;
    return join?.visible && (join.telehealthSession || !isFreeAvailability) ? 'JOIN' : null;
  }

  private getPatientResponsibility(appointment: AppointmentDto): Observable<number> {
    this.isGettingPatientResponsibility.set(true);
    return this.appointments.getPatientResponsibility(appointment).pipe(
      map(({ patientResponsbility }) => patientResponsbility ?? 0),
      tap(() => {
        this.isDueKnown.set(true);
      }),
      finalize(() => {
        this.isGettingPatientResponsibility.set(false);
      }),
    );
  }

  /** Keeps what is known after a failed look-up. Retries when a visit starts or ends, or `atTheLatest$` emits. */
  private tryAgainLater<T>(text: string, atTheLatest$: Observable<unknown> = NEVER) {
    return catchError((failure: unknown, again: Observable<T>) => {
      this.logger.error(text, failure);
      this.hasLookUpFailed.set(true);
      return merge(this.sessions.sessionUpdated$(), atTheLatest$).pipe(
        take(1),
        switchMap(() => again),
        startWith(null), // `refresh` resolves without waiting for the retry
      );
    });
  }
}

/** Whether a check-in may have given an appointment of a series a new `rid` that the list lacks. */
function mayHaveLeftSeries({ hasPatientCheckedIn, exceptionDate, parentId }: AppointmentDto): boolean {
  return !!hasPatientCheckedIn && !!exceptionDate && !parentId;
}
