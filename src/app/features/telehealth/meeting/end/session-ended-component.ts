/*
 * Tells the patient why the visit is over, in a notice with one button that closes the popup. The
 * inputs are turned into a translation key for the reason, and the heading is derived from that
 * key, so the two can't contradict each other.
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
    <kpt-notice picture="/assets/images/room.svg" [heading]="heading() | translate">
      <p>{{ reason() | translate }}</p>
      <ion-button expand="block" (click)="overlay.dismiss()">{{ 'app.CLOSE' | translate }}</ion-button>
    </kpt-notice>
  `,
})
export class SessionEndedComponent {
  readonly sessionStatus = input.required<TelehealthSessionStatus>();
  /** The meeting library's reason, if it had one. */
  readonly chimeStatus = input<MeetingSessionStatusCode>();
  /** Whether the patient was still waiting for the provider. */
  readonly isProviderLate = input(false);

  protected readonly overlay = inject(IonModalToken);
  /**
   * The order matters: a removal or a timeout wins over whatever the meeting library reported, and
   * a late provider counts only if nothing before it fits. `Kicked` with `isProviderLate` set
   * still gives 'telehealth.END_REMOVED' and so the heading 'telehealth.VISIT_ENDED'.
   */
  protected readonly reason = computed(() => {
    if (this.sessionStatus() === TelehealthSessionStatus.Kicked) return 'telehealth.END_REMOVED';
    if (this.sessionStatus() === TelehealthSessionStatus.Timeout) return 'telehealth.END_TIME_OVER';
    if (this.chimeStatus() === MeetingSessionStatusCode.AudioJoinedFromAnotherDevice)
      return 'telehealth.END_ANOTHER_DEVICE';
    return this.isProviderLate() ? 'telehealth.END_PROVIDER_LATE' : 'telehealth.END_BY_PROVIDER';
  });
  protected readonly heading = computed(() =>
    this.reason() === 'telehealth.END_PROVIDER_LATE' ? 'telehealth.PROVIDER_LATE' : 'telehealth.VISIT_ENDED',
  );
}
