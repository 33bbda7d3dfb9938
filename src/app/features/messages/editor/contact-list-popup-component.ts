import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';
import { NoticeComponent } from '../../../base/feedback/notice-component';

/** Tells why somebody may be missing among the recipients. */
@Component({
  selector: 'kpt-contact-list-popup',
  imports: [IonButton, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice picture="assets/images/letter.svg" [heading]="'messages.CONTACT_LIST' | translate">
      <p>{{ 'messages.CONTACT_LIST_CONFIGURED_BY_PRACTICE' | translate }}</p>
      <p>{{ 'messages.REACH_OUT_PRACTICE_FOR_ASSISTANCE' | translate }}</p>
      <ion-button expand="block" (click)="overlay.dismiss()">{{ 'messages.GOT_IT' | translate }}</ion-button>
    </kpt-notice>
  `,
})
export class ContactListPopupComponent {
  protected readonly overlay = inject(IonModalToken);
}
