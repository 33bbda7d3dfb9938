import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { Overlays } from '../../../shared/feedback/overlays';
import { AppointmentService } from '../appointments/appointment-service';

/** Says that the practice has the request, and leads back to where it began. */
@Component({
  selector: 'kpt-appointment-requested',
  host: { class: 'ion-page' },
  imports: [IonButton, IonContent, IonFooter, TranslatePipe],
  template: `
    <ion-content>
      <div class="blank full">
        <img
          src="/assets/icons/check-green.svg"
          width="190"
          [alt]="'availableAppointment.APPOINTMENT_REQUESTED' | translate"
        />
        <h1>{{ 'availableAppointment.DOUBLE_CHECK' | translate }}</h1>
        <p>{{ 'availableAppointment.REQUEST_SUCCESS' | translate }}</p>
      </div>
    </ion-content>
    <ion-footer class="ion-no-border">
      <ion-button expand="block" (click)="navToApptList()">
        {{ 'availableAppointment.ALL_DONE' | translate }}
      </ion-button>
    </ion-footer>
  `,
})
export class AppointmentRequestedComponent {
  private readonly appointments = inject(AppointmentService);
  private readonly navigation = inject(NavController);
  private readonly overlay = inject(IonModalToken);
  private readonly overlays = inject(Overlays);
  private readonly translate = inject(TranslateService);

  protected navToApptList(): void {
    void this.overlay.dismiss();
    const requester = this.appointments.appointmentRequesterSubject.value;
    void this.navigation.navigateBack(requester || appRoutePaths.appointments);
    const text = this.translate.instant('availableAppointment.APPOINTMENT_REQUEST_SENT') as string;
    void this.overlays.showDismissToast(text, 'information');
  }
}
