/*
 * Confirms a sent request in a modal. Its button first changes the page underneath, then closes
 * the modal, and last shows a toast on the page that has come into view. The way back is read from
 * `AppointmentService`, where the page that began the request is noted.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { NoticeComponent } from '../../../base/feedback/notice-component';
import { Overlays } from '../../../base/feedback/overlays';
import { exclusive } from '../../../base/helpers/exclusive';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { AppointmentService } from '../list/appointment-service';

/** Says that the practice has the request, and leads back to the page where the patient began. */
@Component({
  selector: 'kpt-appointment-requested',
  imports: [IonButton, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice
      picture="/assets/icons/check-green.svg"
      [pictureText]="'availableAppointment.APPOINTMENT_REQUESTED' | translate"
      [heading]="'availableAppointment.DOUBLE_CHECK' | translate"
    >
      <p>{{ 'availableAppointment.REQUEST_SUCCESS' | translate }}</p>
      <ion-button expand="block" (click)="navToApptList()">
        {{ 'availableAppointment.ALL_DONE' | translate }}
      </ion-button>
    </kpt-notice>
  `,
})
export class AppointmentRequestedComponent {
  private readonly appointments = inject(AppointmentService);
  private readonly navigation = inject(NavController);
  /**
   * The modal around this notice, so that the notice can close itself.
   */
  private readonly overlay = inject(IonModalToken);
  private readonly overlays = inject(Overlays);

  /** Changes the page while this notice still covers it. */
  protected readonly navToApptList = exclusive(async () => {
    const requester = this.appointments.appointmentRequesterSubject.value;
    // Has to finish before the modal goes, or the patient would briefly see the page they came
    // from. An animation would be hidden by the modal and only cost time. An empty requester leads
    // to the list of appointments.
    await this.navigation.navigateBack(requester || appRoutePaths.appointments, { animated: false });
    await this.overlay.dismiss();
    // Comes after the modal has closed, so that the message isn't part of what disappears. Nothing
    // waits for it.
    void this.overlays.showDismissToast('availableAppointment.APPOINTMENT_REQUEST_SENT', 'information');
  });
}
