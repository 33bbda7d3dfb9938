import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonCardContent } from '@ionic/angular/ion-card-content';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { alertCircleOutline, calendarOutline, cardOutline, documentTextOutline } from 'ionicons/icons';
import {
  catchError,
  debounceTime,
  finalize,
  forkJoin,
  map,
  merge,
  type Observable,
  of,
  Subject,
  Subscription,
  switchMap,
} from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import type { PatientBalancesDto } from '../../../api/portal/billing';
import type { PracticeConfigurationDto } from '../../../api/portal/practice-configuration';
import { AppLogger } from '../../../core/logging/app-logger';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { JwtHelper } from '../../../core/session/jwt-helper';
import { AccessLevel } from '../../../core/session/persona';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { LoadFailedComponent } from '../../../shared/feedback/load-failed-component';
import { LeaveRef, takeUntilLeave } from '../../../shared/helpers/leave-ref';
import { RefreshablePage } from '../../../shared/navigation/refreshable-page';
import { BillingService } from '../../billing/billing-service';
import { AppointmentService } from '../appointments/appointment-service';
import { AutoCheckInService } from '../check-in/auto-check-in-service';
import { AppointmentListComponent } from '../parts/appointment-list-component';
import { MoneyPipe } from '../../../shared/helpers/money-pipe';

const debounceMs = 200;

/** What one load brings. Null: it couldn't be read, or isn't there. */
interface DashboardData {
  readonly practiceConfig: PracticeConfigurationDto;
  readonly currentAppt: AppointmentDto[] | null;
  readonly balance: PatientBalancesDto | null;
  readonly facility: unknown;
  readonly provider: unknown;
}

/** Home: the patient's next appointment, what is owed, and the forms to sign. */
@Component({
  selector: 'kpt-dashboard',
  templateUrl: './dashboard-component.html',
  imports: [
    AppointmentListComponent,
    MoneyPipe,
    IonButton,
    IonCard,
    IonCardContent,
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
export class DashboardComponent extends RefreshablePage {
  private readonly appointments = inject(AppointmentService);
  private readonly autoCheckIn = inject(AutoCheckInService);
  private readonly billing = inject(BillingService);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly storage = inject(StorageHelper);
  private readonly logger = inject(AppLogger);
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  protected readonly paths = appRoutePaths;

  protected readonly userDisplayName = signal('');
  protected readonly hasLimitedAccess = signal(true);
  protected readonly canViewClinicalForms = computed(() => !this.hasLimitedAccess());
  protected readonly hasBilling = signal(false);

  /** The next one from today on. */
  protected readonly currentAppointments = signal<readonly AppointmentDto[]>([]);
  /** All that were read, those of the past included; null: unknown. */
  protected readonly countAppt = signal<number | null>(null);
  protected readonly hasRequestAppointment = signal(false);
  protected readonly showBalance = signal(!!this.practiceConfig.config$.value?.showBalances);
  /** In US dollars; null: unknown. */
  protected readonly balance = signal<number | null>(null);
  protected readonly initialized = signal(false);
  protected readonly hasFailed = signal(false);

  private readonly refreshTrigger$ = new Subject<void>();
  /** Of an appointment that has just been paid for. */
  private autoCheckInAppointmentRid: number | null = null;
  private loading = Subscription.EMPTY;

  constructor() {
    super();
    addIcons({ alertCircleOutline, calendarOutline, cardOutline, documentTextOutline });
    this.readAccess().pipe(takeUntilDestroyed()).subscribe(); // the greeting doesn't wait for the rest
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const { makePaymentSucceededSubject, checkInSucceededSubject } = this.appointments;
    this.refreshTrigger$.pipe(debounceTime(debounceMs), takeUntilLeave(this.leaveRef)).subscribe(() => {
      this.refreshData();
    });
    makePaymentSucceededSubject.pipe(takeUntilLeave(this.leaveRef)).subscribe((rid) => {
      this.autoCheckInAppointmentRid = rid;
    });
    merge(makePaymentSucceededSubject, checkInSucceededSubject)
      .pipe(takeUntilLeave(this.leaveRef))
      .subscribe(() => {
        this.refreshForms();
      });
    this.refreshForms();
  }

  /** Takes the place of a load that is still running. */
  override refreshData(): void {
    this.loading.unsubscribe();
    this.clear();
    this.isLoading.set(true);
    this.loading = this.loadRefreshData$()
      .pipe(
        takeUntilLeave(this.leaveRef),
        finalize(() => {
          this.isLoading.set(false);
        }),
      )
      .subscribe((data) => {
        this.hasFailed.set(!data);
        if (!data) return;
        this.updatePage(data);
        void this.autoCheckInIfNeeded();
      });
  }

  /** Asks for a load; several wishes at once are one. */
  refreshForms(): void {
    this.clear();
    this.refreshTrigger$.next();
  }

  protected viewScreen(path: string): void {
    void this.navigation.navigateRoot(path);
  }

  protected bookNextSession(): void {
    if (this.hasLimitedAccess()) return;
    this.appointments.appointmentRequesterSubject.next(this.router.url);
    this.viewScreen('/app/pages/appointments/request-appointment');
  }

  private clear(): void {
    this.initialized.set(false);
    this.hasFailed.set(false);
  }

  private readAccess(): Observable<void> {
    return forkJoin([
      this.storage.get<string>(StorageHelper.tokenKey),
      this.storage.get<AccessLevel>(StorageHelper.accessLevelKey),
    ]).pipe(
      map(([token, level]) => {
        const roles = [JwtHelper.decodeToken(token)[JwtHelper.rolesKey]].flat(); // one role or a list of them
        this.userDisplayName.set(JwtHelper.getPreferredName(token) || JwtHelper.getFirstName(token) || '');
        this.hasLimitedAccess.set(level === AccessLevel.LimitedAccess || level === AccessLevel.NA);
        this.hasBilling.set(roles.includes('Billing'));
      }),
    );
  }

  private loadRefreshData$(): Observable<DashboardData | null> {
    return this.readAccess().pipe(switchMap(() => this.rawData$()));
  }

  private rawData$(): Observable<DashboardData | null> {
    const isLimited = this.hasLimitedAccess();
    return this.orNull(
      forkJoin({
        practiceConfig: this.practiceConfig.practiceConfigCache$(),
        currentAppt: this.orNull(this.appointments.getAppointments()),
        balance: this.orNull(this.loadBalanceDue$()),
        facility: isLimited ? of(null) : this.appointments.getFacility(),
        provider: isLimited ? of(null) : this.appointments.getProvider(),
      }),
    );
  }

  private loadBalanceDue$(): Observable<PatientBalancesDto | null> {
    return this.practiceConfig
      .practiceConfigCache$()
      .pipe(
        switchMap(({ showBalances }) => (showBalances && this.hasBilling() ? this.billing.getBalances() : of(null))),
      );
  }

  /** The page says what is missing. */
  private orNull<T>(read: Observable<T>): Observable<T | null> {
    return read.pipe(
      catchError((failure: unknown) => {
        this.logger.error('Error loading the dashboard', failure);
        return of(null);
      }),
    );
  }

  private updatePage({ practiceConfig, currentAppt, balance, facility, provider }: DashboardData): void {
    const mayRequest = !this.hasLimitedAccess() && !!practiceConfig.hasRequestAppointments;
    this.hasRequestAppointment.set(mayRequest && !!facility && !!provider);
    this.showBalance.set(!!practiceConfig.showBalances);
    this.balance.set(balance?.patientBalance ?? null);
    this.getCurrentAppointment(currentAppt);
    this.initialized.set(true);
  }

  private getCurrentAppointment(all: AppointmentDto[] | null): void {
    this.countAppt.set(all?.length ?? null);
    this.currentAppointments.set(all?.filter(({ countdown }) => countdown >= 0).slice(0, 1) ?? []);
  }

  private async autoCheckInIfNeeded(): Promise<void> {
    const rid = this.autoCheckInAppointmentRid;
    this.autoCheckInAppointmentRid = null;
    await this.autoCheckIn.autoCheckInIfNeeded(this.currentAppointments(), rid);
  }
}
