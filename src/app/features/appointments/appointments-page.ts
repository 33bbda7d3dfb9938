/*
 * Shows the patient's appointments in up to three sections: today, the next one, and the schedule.
 * One loaded list feeds them all through computed signals that filter by countdown, the days from
 * today, so a refresh updates the sections together. The schedule waits for a later task after the
 * first list has arrived. Whether appointments can be requested is loaded separately, and the
 * request button leads on to another page.
 */
import { Component, computed, effect, inject, signal } from '@angular/core';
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
import { calendarOutline } from 'ionicons/icons';
import { LoadFailedComponent } from '../../base/feedback/load-failed-component';
import { LeaveRef } from '../../base/helpers/leave-ref';
import { appRoutePaths } from '../../core/routes/app-route-paths';
import { RefreshablePage } from '../../shared/pages/refreshable-page';
import { AppointmentService } from './list/appointment-service';
import { JoinTimingService } from './list/join-timing-service';
import { pageAppointments } from './page-appointments';
import { AppointmentListComponent } from './parts/appointment-list-component';
import { mayRequestAppointment } from './request-appointment/may-request-appointment';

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
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);

  protected readonly planned = pageAppointments(this.isOnScreen);
  private readonly mayRequest = mayRequestAppointment(this.isOnScreen);
  readonly isRefreshing = this.planned.isLoading;
  /**
   * An empty list counts as loaded, since an empty array is truthy. Just a value that is still
   * undefined keeps this false.
   */
  protected readonly initialized = computed(() => !!this.planned.value());
  /** Whether the last part of the page, the schedule, is drawn. */
  protected readonly scheduled = signal(false);
  /** Undefined: not known yet. */
  protected readonly hasRequestAppt = computed(() => this.mayRequest.value() ?? (this.mayRequest.error() && false));

  /**
   * Falls back to an empty list, so the sections below need no check for one that has not arrived.
   */
  private readonly all = computed(() => this.planned.value() ?? []);
  protected readonly todayAppointments = computed(() => this.all().filter(({ countdown }) => countdown === 0));
  /** One at most. */
  protected readonly nextAppointments = computed(() =>
    this.all()
      .filter(({ countdown }) => countdown >= 0)
      .slice(0, 1),
  );
  /** Without the next appointment if that is shown above, under its own heading. */
  protected readonly scheduleAppointments = computed(() => {
    const later = this.all().filter(({ countdown }) => countdown > 0);
    const { maxLengthForAppointments } = this.appointments;
    // With nothing today, the first of the later ones is the one in nextAppointments, so it is
    // left out and at most maxLengthForAppointments follow. With a limit of 13, the days 1, 2 and
    // 7 leave 2 and 7. If there is one today, the later ones are neither shifted nor cut.
    return this.todayAppointments().length > 0 ? later : later.slice(1, 1 + maxLengthForAppointments);
  });
  protected readonly icons = { calendarOutline };

  constructor() {
    super();
    // takeUntilDestroyed without an argument needs an injection context, so this belongs in the
    // constructor.
    inject(JoinTimingService).initialize().pipe(takeUntilDestroyed()).subscribe();
    effect(() => {
      if (!this.initialized()) return;
      // Puts the schedule off to a task of its own, so that the sections above it can be drawn
      // first. The class never sets the signal back, so a refresh doesn't hide the schedule again.
      setTimeout(() => {
        this.scheduled.set(true);
      });
    });
  }

  override refreshData(): void {
    this.planned.refresh();
  }

  protected bookAnAppt(): void {
    // Passes on the address while the router still names this page. Once the navigation is
    // through, it would be that of the request page.
    this.appointments.appointmentRequesterSubject.next(this.router.url);
    void this.navigation.navigateForward(appRoutePaths.requestAppointment);
  }
}
