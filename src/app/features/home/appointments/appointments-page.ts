/*
 * Loads the patient's appointments at each entry and splits them by `countdown` into today's, the
 * next one and later ones. A refresh takes the place of a load that is still running; a payment or
 * a check-in that is heard of before the page is left starts one too. A payment also leaves its
 * `rid` behind, which the next load to succeed hands to the automatic check-in. Whether the
 * patient may request an appointment is found out apart from this, once for each page instance.
 */
import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { calendarOutline } from 'ionicons/icons';
import { combineLatest, finalize, map, type Observable, Subscription, tap } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { AppLogger } from '../../../core/logging/app-logger';
import { AccessLevel } from '../../../core/session/persona';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { LoadFailedComponent } from '../../../shared/feedback/load-failed-component';
import { LeaveRef, takeUntilLeave } from '../../../shared/helpers/leave-ref';
import { RefreshablePage } from '../../../shared/navigation/refreshable-page';
import { AutoCheckInService } from '../check-in/auto-check-in-service';
import { AppointmentListComponent } from '../parts/appointment-list-component';
import { AppointmentService } from './appointment-service';
import { JoinTimingService } from './join-timing-service';

/** What the patient has planned for the next half year. */
@Component({
  selector: 'kpt-appointments',
  templateUrl: './appointments-page.html',
  imports: [
    AppointmentListComponent,
    IonButton,
    IonCard,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IonSkeletonText,
    LoadFailedComponent,
    TranslatePipe,
  ],
  providers: [LeaveRef],
})
export class AppointmentsPage extends RefreshablePage {
  private readonly appointments = inject(AppointmentService);
  private readonly autoCheckIn = inject(AutoCheckInService);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly joinTiming = inject(JoinTimingService);
  private readonly storage = inject(StorageHelper);
  private readonly navigation = inject(NavController);
  private readonly logger = inject(AppLogger);
  private readonly router = inject(Router);

  protected readonly todayAppointments = signal<AppointmentDto[]>([]);
  /** One at most. */
  protected readonly nextAppointments = signal<AppointmentDto[]>([]);
  protected readonly scheduleAppointments = signal<AppointmentDto[]>([]);
  /** Undefined: not known yet. */
  protected readonly hasRequestAppt = signal<boolean | undefined>(undefined);
  /**
   * False from the start of each load until its lists are set. After a failed load it stays false,
   * although `isRefreshing` has ended.
   */
  protected readonly initialized = signal(false);
  /** The last part of the page to be drawn. */
  protected readonly scheduled = signal(false);
  /** Of an appointment that has just been paid for. */
  private autoCheckInAppointmentRid: number | null = null;
  /**
   * Closed from the start, so the first refresh can unsubscribe from it without a check.
   */
  private loading = Subscription.EMPTY;

  constructor() {
    super();
    addIcons({ calendarOutline });
    // Done here and not on entering, which may happen many times to one page. If the sources end
    // or fail without an answer, `finalize` turns undefined into false; an answer that has come
    // stays as it is.
    this.mayRequestAppointment()
      .pipe(
        finalize(() => {
          this.hasRequestAppt.update((mayRequest) => !!mayRequest); // also when nobody could tell
        }),
        takeUntilDestroyed(),
      )
      .subscribe((mayRequest) => {
        this.hasRequestAppt.set(mayRequest);
      });
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const { makePaymentSucceededSubject, checkInSucceededSubject } = this.appointments;
    // Bound to this stay on the page: without `takeUntilLeave`, each return would add one more
    // listener, and one payment would start several loads. The `rid` is kept before the refresh,
    // because the load reads it when it succeeds.
    makePaymentSucceededSubject.pipe(takeUntilLeave(this.leaveRef)).subscribe((rid) => {
      this.autoCheckInAppointmentRid = rid;
      this.refreshData();
    });
    checkInSucceededSubject.pipe(takeUntilLeave(this.leaveRef)).subscribe(() => {
      this.refreshData();
    });
    this.refreshData();
  }

  /** Takes the place of a load that is still running. */
  override refreshData(): void {
    // Has to come before `isRefreshing` is set: unsubscribing runs the old load's `finalize`,
    // which sets it to false and would otherwise hide that the new load is running.
    this.loading.unsubscribe();
    this.isRefreshing.set(true);
    this.loading = this.loadAppointments()
      .pipe(
        takeUntilLeave(this.leaveRef),
        finalize(() => {
          this.isRefreshing.set(false);
        }),
      )
      .subscribe({
        // Only a load that succeeds gets here. If one fails or is replaced, the paid `rid` waits
        // for the next.
        next: () => void this.autoCheckInIfNeeded(),
        error: (failure: unknown) => {
          this.logger.error('Error loading appointments', failure); // the page tells it
        },
      });
  }

  protected bookAnAppt(): void {
    // Sent before navigating, while the router's address is still that of this page.
    this.appointments.appointmentRequesterSubject.next(this.router.url);
    void this.navigation.navigateForward('/app/pages/appointments/request-appointment');
  }

  private loadAppointments(): Observable<AppointmentDto[]> {
    this.initialized.set(false);
    this.scheduled.set(false);
    return this.appointments.getAppointments().pipe(
      tap((all) => {
        // Today's appointments have to be set before the schedule, which reads them to decide what
        // to leave out.
        this.setNextAppointments(all);
        this.setTodayAppointments(all);
        this.setScheduleAppointments(all);
        this.initialized.set(true);
        // Put off to a later task, so that the other parts of the page can be drawn before the
        // schedule.
        setTimeout(() => {
          this.scheduled.set(true);
        });
      }),
    );
  }

  private setNextAppointments(all: AppointmentDto[]): void {
    // Takes the first in the list's own order, without sorting. One of today counts as well:
    // countdowns of -1, 0 and 3 give the one with 0.
    this.nextAppointments.set(all.filter(({ countdown }) => countdown >= 0).slice(0, 1));
  }

  private setTodayAppointments(all: AppointmentDto[]): void {
    this.todayAppointments.set(all.filter(({ countdown }) => countdown === 0));
  }

  /** Without the next one, which stands by itself when there is nothing today. */
  private setScheduleAppointments(all: AppointmentDto[]): void {
    // Countdowns of 0, 3 and 7 give 3 and 7 here, without a limit. With 3, 7 and 20 nothing is
    // today, so 3 stands by itself as the next one, and 7 and 20 follow, up to
    // `maxLengthForAppointments` of them.
    const later = all.filter(({ countdown }) => countdown > 0);
    const { maxLengthForAppointments } = this.appointments;
    this.scheduleAppointments.set(
      this.todayAppointments().length > 0 ? later : later.slice(1, 1 + maxLengthForAppointments),
    );
  }

  private async autoCheckInIfNeeded(): Promise<void> {
    const rid = this.autoCheckInAppointmentRid;
    // Cleared before the wait, so that one payment is handed over once, even if another load
    // succeeds meanwhile. Without a payment, null is passed on.
    this.autoCheckInAppointmentRid = null;
    await this.autoCheckIn.autoCheckInIfNeeded(this.todayAppointments(), rid);
  }

  /** Somebody must be there to ask. */
  private mayRequestAppointment(): Observable<boolean> {
    // Answers only when all five have told something. The last one's value isn't used: it is here
    // so that the practice's durations are loaded along with the rest.
    return combineLatest([
      this.appointments.getProvider(),
      this.appointments.getFacility(),
      this.practiceConfig.practiceConfigCache$(),
      this.storage.get<AccessLevel>(StorageHelper.accessLevelKey),
      this.joinTiming.initialize(),
    ]).pipe(
      map(([provider, facility, { hasRequestAppointments }, level]) => {
        // Of the levels, only these two rule a request out. The practice must also offer requests,
        // and both a provider and a facility must be known.
        const hasFullAccess = level !== AccessLevel.LimitedAccess && level !== AccessLevel.NA;
        return hasFullAccess && !!hasRequestAppointments && !!provider && !!facility;
      }),
    );
  }
}
