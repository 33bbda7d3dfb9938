/*
 * Brings together four loads for the home page: the appointments, whether the patient may request
 * one, the balance and the forms to sign. Each depends on the page being on screen, and computed
 * signals derive from them what the template shows. `parts` joins the four, so that `isLoading`
 * and `refreshData` treat them as one. The patient's access and role and the practice's settings
 * decide what is loaded and offered at all.
 */
import { Component, computed, inject, ViewEncapsulation } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonBadge } from '@ionic/angular/ion-badge';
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
import { alertCircleOutline, calendarOutline, cardOutline, documentTextOutline } from 'ionicons/icons';
import { map, type Observable, of, switchMap, timer } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import type { PatientBalancesDto } from '../../../api/portal/billing';
import { LoadFailedComponent } from '../../../base/feedback/load-failed-component';
import { secondsToMs } from '../../../base/helpers/date-helpers';
import { LeaveRef } from '../../../base/helpers/leave-ref';
import { MoneyPipe } from '../../../base/helpers/money-pipe';
import { RecentChanges } from '../../../core/requests/recent-changes';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { UserContextService } from '../../../core/session/user-context-service';
import { JwtHelper } from '../../../core/token/jwt-helper';
import { pageData } from '../../../shared/pages/page-data';
import { RefreshablePage } from '../../../shared/pages/refreshable-page';
import { AppointmentService } from '../../appointments/list/appointment-service';
import { JoinTimingService } from '../../appointments/list/join-timing-service';
import { pageAppointments } from '../../appointments/page-appointments';
import { AppointmentListComponent } from '../../appointments/parts/appointment-list-component';
import { mayRequestAppointment } from '../../appointments/request-appointment/may-request-appointment';
import { BillingService } from '../../billing/billing-service';
import { assignedForms } from '../../clinical-forms/assigned-forms';
import { ClinicalFormListComponent } from '../../clinical-forms/parts/clinical-form-list-component';

/** Home: the patient's next appointment, what is owed, and the forms to sign. */
@Component({
  selector: 'kpt-dashboard',
  templateUrl: './dashboard-component.html',
  styleUrl: './dashboard-component.css',
  encapsulation: ViewEncapsulation.None, // the styles also reach the buttons and placeholders inside the lists
  imports: [
    AppointmentListComponent,
    ClinicalFormListComponent,
    IonBadge,
    IonButton,
    IonCard,
    IonCardContent,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IonSkeletonText,
    LoadFailedComponent,
    MoneyPipe,
    TranslatePipe,
  ],
  providers: [LeaveRef],
})
export class DashboardComponent extends RefreshablePage {
  private readonly appointments = inject(AppointmentService);
  private readonly joinTiming = inject(JoinTimingService);
  private readonly billing = inject(BillingService);
  private readonly recent = inject(RecentChanges);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly userContext = inject(UserContextService);
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  protected readonly paths = appRoutePaths;

  protected readonly userDisplayName = nameIn(this.userContext.token);
  protected readonly hasLimitedAccess = this.userContext.isLimited;
  protected readonly canViewClinicalForms = !this.hasLimitedAccess;

  /**
   * `pageAppointments` injects services and ties its subscriptions to this page, so it has to be
   * called while the page is being constructed, as here.
   */
  protected readonly planned = pageAppointments(this.isOnScreen);
  /**
   * An empty list counts as loaded too; only a missing value doesn't.
   */
  protected readonly initialized = computed(() => !!this.planned.value());
  /** Null: unknown. @uncalled */
  protected readonly countAppt = computed(() => this.planned.value()?.length ?? null);
  protected readonly currentAppointments = computed(() => this.getCurrentAppointment(this.planned.value()));
  protected readonly mayRequest = mayRequestAppointment(this.isOnScreen);
  protected readonly hasRequestAppointment = computed(() => !!this.mayRequest.value());

  protected readonly due = pageData(this.isOnScreen, () => this.loadBalanceDue$());
  protected readonly hasBilling = this.userContext.hasRole('Billing');
  /**
   * Undefined until the settings arrive, which leaves `showBalance` false until then.
   */
  private readonly practice = toSignal(this.practiceConfig.config$);
  protected readonly showBalance = computed(() => !!this.practice()?.showBalances);
  /** In US dollars; null: unknown. */
  protected readonly balance = computed(() => (this.due.error() ? null : (this.due.value()?.patientBalance ?? null)));

  /**
   * With limited access this never becomes true, whether the page is on screen or not.
   */
  private readonly seesForms = computed(() => this.isOnScreen() && this.canViewClinicalForms);
  protected readonly assigned = assignedForms(this.seesForms, 1);
  /**
   * A failure is treated like a missing value, which lets `countForm` tell unknown from none: it
   * is null here, but 0 when the page of forms is empty. With one form shown and three pages in
   * total it is 3.
   */
  private readonly forms = computed(() => (this.assigned.error() ? undefined : this.assigned.value()));
  /** The next form to sign, if any. */
  protected readonly assignedForm = computed(() => this.forms()?.items);
  /** How many forms wait: there is one on each page. Null: unknown. */
  protected readonly countForm = computed(() => (this.assignedForm()?.length && this.forms()?.totalPages) ?? null);

  /** Buttons wait for what loads above them, but for no longer than three seconds. */
  protected readonly isOpening = toSignal(timer(secondsToMs(3)).pipe(map(() => false)), { initialValue: true });
  /**
   * Fields are set from top to bottom, so this list has to stay below the four parts it names. A
   * part that is left out would neither be refreshed with the page nor count as loading.
   */
  private readonly parts = [this.planned, this.mayRequest, this.due, this.assigned];
  readonly isLoading = computed(() => this.parts.some(({ isLoading }) => isLoading()));
  protected readonly icons = { alertCircleOutline, calendarOutline, cardOutline, documentTextOutline };

  constructor() {
    super();
    // Only the balance is loaded again here. The appointments listen for their own payments in
    // `pageAppointments`.
    this.billing.paymentEnded$.pipe(takeUntilDestroyed()).subscribe(() => {
      this.due.refresh();
    });
  }

  override refreshData(): void {
    for (const part of this.parts) part.refresh();
  }

  /** Loads the whole page again, not only the forms. */
  refreshForms(): void {
    this.refreshData();
  }

  protected refreshClinicalForms(checkFeedback = false): void {
    this.assigned.refreshAfterForm(checkFeedback);
  }

  /**
   * Makes the path the new root, so the page that opens has no earlier one on its stack.
   */
  protected viewScreen(path: string): void {
    void this.navigation.navigateRoot(path);
  }

  protected bookNextSession(): void {
    if (this.hasLimitedAccess) return;
    // Sent before the navigation, while the router's address is still that of this page.
    this.appointments.appointmentRequesterSubject.next(this.router.url);
    this.viewScreen(appRoutePaths.requestAppointment);
  }

  /** The next appointment, or today's first if all are over. If it was canceled, also the next that takes place. */
  private getCurrentAppointment(all: readonly AppointmentDto[] = []): readonly AppointmentDto[] {
    // Relies on the order of the list: nothing is sorted here, and the first match is taken as the
    // earliest. Days that are past have a negative countdown and drop out.
    const fromToday = all.filter(({ countdown }) => countdown >= 0);
    const ahead = fromToday.filter(({ startUtc, endUtc }) => !this.joinTiming.isAppointmentEnded(startUtc, endUtc));
    // If two appointments today are both over, `ahead` is empty and the first of them is shown. If
    // one of two is over, the other is shown.
    const next = ahead[0] ?? fromToday[0];
    const takingPlace = ahead.find(({ isFreeAvailability }) => !isFreeAvailability);
    // Often both are the same appointment, and the set keeps it once. If none is left, both are
    // undefined and the result is empty. A canceled one today and a valid one in three days give
    // two entries, in this order.
    return [...new Set([next, takingPlace])].filter((appointment) => appointment !== undefined);
  }

  /** Null: this patient is shown no balance. */
  private loadBalanceDue$(): Observable<PatientBalancesDto | null> {
    const showsBalances$ = this.practiceConfig.practiceConfigCache$().pipe(map(({ showBalances }) => showBalances));
    // Without the billing role the practice's settings aren't waited for and no balance is
    // requested. The null that results reaches `balance` as unknown, just as a failure does.
    return (this.hasBilling ? showsBalances$ : of(false)).pipe(
      switchMap((showBalances) => (showBalances ? this.billing.getBalances().pipe(this.recent.follow) : of(null))),
    );
  }
}

/**
 * An empty name is passed over like a missing one, so the preferred name gives way to the first
 * name, and the result is always a string.
 */
function nameIn(token: string | null): string {
  return JwtHelper.getPreferredName(token) || JwtHelper.getFirstName(token) || '';
}
