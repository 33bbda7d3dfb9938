import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { tap } from 'rxjs';
import type { AvailableSlotDto } from '../../../api/portal/appointment-request';
import { Overlays } from '../../../shared/feedback/overlays';
import { withLoader } from '../../../shared/feedback/with-loader';
import { formatLocal } from '../../../shared/helpers/local-date-pipe';
import { AppointmentService } from '../appointments/appointment-service';
import { AppointmentRequestedComponent } from './appointment-requested-component';
import { tellNoConnection } from '../../../shared/feedback/tell-no-connection';

/** Says once more what the patient is about to ask for, and sends it. */
@Component({
  selector: 'kpt-confirm-request',
  host: { class: 'ion-page' },
  imports: [IonButton, IonContent, IonFooter, TranslatePipe],
  template: `
    <ion-content>
      <div class="blank full">
        <img src="/assets/icons/calendar.svg" width="190" [alt]="'availableAppointment.CONFIRM_REQUEST' | translate" />
        <h1>{{ 'availableAppointment.ONE_FINAL_CHECK' | translate }}</h1>
        <p [innerHTML]="apptDate()"></p>
      </div>
    </ion-content>
    <ion-footer class="ion-no-border">
      <ion-button expand="block" (click)="submit()">{{ 'availableAppointment.AGREE_REQUEST' | translate }}</ion-button>
      <ion-button expand="block" fill="clear" (click)="modifyRequest()">
        {{ 'availableAppointment.MODIFY_REQUEST' | translate }}
      </ion-button>
    </ion-footer>
  `,
})
export class ConfirmRequestComponent {
  readonly data = input.required<AvailableSlotDto>();

  private readonly appointments = inject(AppointmentService);
  private readonly navigation = inject(NavController);
  private readonly overlay = inject(IonModalToken);
  private readonly overlays = inject(Overlays);
  private readonly translate = inject(TranslateService);

  protected readonly apptDate = computed(() => {
    const { startDateTime, providerName, facilityName } = this.data();
    const format = (pattern: string) => formatLocal(startDateTime, pattern);
    return this.translate.instant('availableAppointment.CONFIRM_APPOINTMENT', {
      appointmentDate: toBold(format(this.translate.instant('availableAppointment.DAY_FORMAT') as string)),
      appointmentTime: toBold(format('p')),
      providerName: toBold(providerName),
      facilityName: toBold(facilityName),
    }) as string;
  });
  /** From the tap until the practice refuses. */
  private isSent = false;

  protected submit(): void {
    if (this.isSent) return;
    this.isSent = true;
    const { providerUid, facilityUid, startDateTime: start } = this.data();
    const appointmentTypeRid = Number(this.appointments.appointmentSearchModel?.appointmentTypeId);
    this.appointments
      .requestAppointment({ providerUid, facilityUid, appointmentTypeRid, start })
      .pipe(
        withLoader(),
        tellNoConnection(this.translate),
        tap({
          error: () => {
            this.isSent = false;
            delete this.appointments.availableSlots; // it isn't free any more, and others may have gone with it
          },
        }),
      )
      .subscribe(() => {
        this.showSuccess();
      });
  }

  protected modifyRequest(): void {
    void this.overlay.dismiss();
    void this.navigation.navigateBack('/app/pages/appointments/available-appointment');
  }

  /** Lies over this one before this one goes. */
  private showSuccess(): void {
    document.addEventListener('ionModalDidPresent', () => void this.overlay.dismiss(), { once: true });
    void this.overlays.openModal(
      () => Promise.resolve(AppointmentRequestedComponent),
      {},
      { cssClass: 'modal-fullscreen', backdropDismiss: false },
    );
  }
}

/** As markup; a name stays text whatever signs it holds. */
function toBold(text: string): string {
  const element = document.createElement('b');
  element.textContent = text;
  return element.outerHTML;
}
