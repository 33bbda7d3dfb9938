/*
 * Tells the patient in a modal that the visit has ended, and why. The reason is a translation key
 * computed from the session's status and, failing that, from the meeting library's code. The
 * button dismisses the modal around it.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';
import { MeetingSessionStatusCode } from 'amazon-chime-sdk-js';
import { NoticeComponent } from '../../../../base/feedback/notice-component';
import { TelehealthSessionStatus } from '../../visits/telehealth-session-status';

@Component({
  selector: 'kpt-session-ended',
  imports: [IonButton, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice picture="/assets/images/room.svg" [heading]="'telehealth.VISIT_ENDED' | translate">
      <p>{{ reason() | translate }}</p>
      <ion-button expand="block" (click)="overlay.dismiss()">{{ 'app.CLOSE' | translate }}</ion-button>
    </kpt-notice>
  `,
})
export class SessionEndedComponent {
  readonly sessionStatus = input.required<TelehealthSessionStatus>();
  /** The meeting library's reason, if it had one. */
  readonly chimeStatus = input<MeetingSessionStatusCode>();

  /**
   * Injected without a fallback, so the component can be created only inside a modal.
   */
  protected readonly overlay = inject(IonModalToken);
  /**
   * The session's status goes first: Kicked gives END_REMOVED even if the library reports another
   * device. Everything not named here, a missing library code included, ends in END_BY_PROVIDER.
   */
  protected readonly reason = computed(() => {
    if (this.sessionStatus() === TelehealthSessionStatus.Kicked) return 'telehealth.END_REMOVED';
    if (this.sessionStatus() === TelehealthSessionStatus.Timeout) return 'telehealth.END_TIME_OVER';
    return this.chimeStatus() === MeetingSessionStatusCode.AudioJoinedFromAnotherDevice
      ? 'telehealth.END_ANOTHER_DEVICE'
      : 'telehealth.END_BY_PROVIDER';
  });
}
