/*
 * Shows one appointment and leaves its state to an `AppointmentSteps` that each row has for
 * itself, whereas `JoinTimingService` is shared by the whole app. Two effects connect the inputs
 * to those steps: one hands over the appointment once buttons are wanted, the other has the amount
 * due looked up again. Opening the details passes the appointment itself along with the
 * navigation.
 */
import { Component, computed, effect, inject, input, untracked } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { cashOutline, checkmarkCircleOutline, peopleOutline, videocamOutline } from 'ionicons/icons';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { LoadFailedComponent } from '../../../base/feedback/load-failed-component';
import { Overlays } from '../../../base/feedback/overlays';
import { DurationPipe } from '../../../base/helpers/duration-pipe';
import { LocalDatePipe } from '../../../base/helpers/local-date-pipe';
import { formatMoney } from '../../../base/helpers/money-pipe';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { AppointmentSteps } from '../appointment-steps';
import { JoinTimingService } from '../list/join-timing-service';
import { CountdownDayPipe } from './countdown-day-pipe';

/** One appointment as a row of a card, with the button for today's next step. */
@Component({
  selector: 'kpt-appointment-item',
  templateUrl: './appointment-item-component.html',
  styleUrl: './appointment-item-component.css',
  imports: [
    CountdownDayPipe,
    DurationPipe,
    IonBadge,
    IonButton,
    IonIcon,
    IonItem,
    IonLabel,
    IonSkeletonText,
    IonSpinner,
    LoadFailedComponent,
    LocalDatePipe,
    TranslatePipe,
  ],
  providers: [AppointmentSteps],
})
export class AppointmentItemComponent {
  readonly item = input.required<AppointmentDto>();
  readonly isDetail = input(false);
  readonly isCheckInAvailable = input(false);
  readonly viewOnly = input(false);
  readonly showButtons = input(false);

  private readonly navigation = inject(NavController);
  private readonly overlays = inject(Overlays);
  protected readonly joinTiming = inject(JoinTimingService);
  protected readonly steps = inject(AppointmentSteps);
  /**
   * A free time isn't an appointment yet and has no details to open, and a row for viewing only
   * leads nowhere.
   */
  protected readonly canOpen = computed(() => !this.viewOnly() && !this.item().isFreeAvailability);
  protected readonly icons = { cashOutline, checkmarkCircleOutline, peopleOutline, videocamOutline };

  constructor() {
    // Both inputs are read only to make the effect run again when they change; their values don't
    // matter here.
    effect(() => {
      this.isDetail();
      this.isCheckInAvailable();
      // Signals that the steps read while they work must not become triggers of this effect, or a
      // change of their own state could start the request again.
      untracked(() => {
        void this.steps.setPatientResponsibility();
      });
    });
    effect(() => {
      // A new object in `item`, as after a reload of the list, makes the steps follow that one
      // instead. With the buttons hidden nothing is followed, which spares the requests for rows
      // that only inform.
      const appointment = this.item();
      if (!this.showButtons()) return;
      untracked(() => {
        this.steps.follow(appointment);
      });
    });
  }

  /** Whether the patient has checked in to a video visit whose waiting room is still closed. */
  protected waitsForVisit({ isTelehealthService, hasPatientCheckedIn, startUtc }: AppointmentDto): boolean {
    // For a visit at 10:00 and the default of 5 minutes this holds until 09:55 once the patient
    // has checked in. It reads the clock but sets no timer, so it is only as fresh as the last
    // time it was called.
    return !!isTelehealthService && !!hasPatientCheckedIn && !this.joinTiming.isAppointmentAbleToJoin(startUtc);
  }

  protected navigateToDetailsPage(): void {
    if (!this.canOpen()) return;
    const appointment = this.item();
    const page = `${appRoutePaths.appointmentDetail}/${appointment.appointmentCustomId}`;
    // The page's address has only the id, which may no longer be valid after the list is loaded
    // again, so the object goes along as `info`.
    void this.navigation.navigateForward(page, { info: appointment });
  }

  protected showPatientResponsibility(): void {
    // The amount is taken from the steps' signal, which can be newer than the one the row was
    // given.
    const amount = formatMoney(this.steps.patientResponsibility());
    const message = `Patient Responsibility: ${amount}`;
    void this.overlays.askAlert({ message, cssClass: 'text-center', buttons: ['app.CLOSE'] });
  }
}
