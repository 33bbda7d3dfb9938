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
import { addIcons } from 'ionicons';
import { cashOutline, checkmarkCircleOutline, peopleOutline, videocamOutline } from 'ionicons/icons';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { Overlays } from '../../../shared/feedback/overlays';
import { AppointmentSteps } from '../appointments/appointment-steps';
import { CountdownDayPipe } from './countdown-day-pipe';
import { LocalDatePipe } from '../../../shared/helpers/local-date-pipe';

/** One appointment as a row of a card, with the button for what the patient can do about it today. */
@Component({
  selector: 'kpt-appointment-item',
  templateUrl: './appointment-item-component.html',
  host: { class: 'appointment' },
  imports: [
    CountdownDayPipe,
    LocalDatePipe,
    IonBadge,
    IonButton,
    IonIcon,
    IonItem,
    IonLabel,
    IonSkeletonText,
    IonSpinner,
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
  protected readonly steps = inject(AppointmentSteps);
  readonly joinButtonAvailability = this.steps.joinButtonAvailability;
  readonly checkInAvailability = this.steps.checkInAvailability;
  readonly isGettingPatientResponsibility = this.steps.isGettingPatientResponsibility;
  readonly isLoadingCheckIn = this.steps.isLoadingCheckIn;
  readonly isLoadingTelehealth = this.steps.isLoadingTelehealth;
  protected readonly canOpen = computed(() => !this.viewOnly() && !this.item().isFreeAvailability);

  constructor() {
    addIcons({ cashOutline, checkmarkCircleOutline, peopleOutline, videocamOutline });
    effect(() => {
      this.isDetail();
      this.isCheckInAvailable();
      untracked(() => {
        void this.setPatientResponsibility();
      });
    });
    effect(() => {
      const appointment = this.item();
      if (!this.showButtons()) return;
      untracked(() => {
        this.steps.follow(appointment);
      });
    });
  }

  protected navigateToDetailsPage(): void {
    if (!this.canOpen()) return;
    void this.navigation.navigateForward(`/app/pages/appointments/detail/${this.item().appointmentCustomId}`);
  }

  checkIn(): Promise<void> {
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

  navigateToTelehealthInApp(sessionId: string, done: () => void): Promise<void> {
    return this.steps.actions.openVisit(sessionId).finally(done);
  }

  refreshJoinAvailability(): Promise<unknown> {
    return this.steps.refresh();
  }

  setPatientResponsibility(): Promise<void> {
    return this.steps.setPatientResponsibility();
  }

  protected showPatientResponsibility(): void {
    const amount = this.steps.patientResponsibility().toLocaleString('en-US', { style: 'currency', currency: 'USD' });
    void this.overlays.askAlert({ message: `Patient Responsibility: ${amount}`, cssClass: 'text-center' });
  }
}
