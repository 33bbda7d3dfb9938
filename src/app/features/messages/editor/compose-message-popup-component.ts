import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';
import { NoticeComponent } from '../../../base/feedback/notice-component';

/** Tells why the patient can only answer messages. */
@Component({
  selector: 'kpt-compose-message-popup',
  imports: [IonButton, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice picture="assets/images/letter.svg" [heading]="'messages.COMPOSE_MSG_UNAVAILABLE' | translate">
      <p>{{ 'messages.PRACTICE_NOT_ENABLE_TO_INITIATE_MSG' | translate }}</p>
      <ion-button expand="block" (click)="overlay.dismiss()">{{ 'messages.GOT_IT' | translate }}</ion-button>
    </kpt-notice>
  `,
})
export class ComposeMessagePopupComponent {
  protected readonly overlay = inject(IonModalToken);
}
