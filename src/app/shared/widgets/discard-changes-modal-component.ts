/*
 * Asks in a modal whether unsaved changes may be thrown away. Both buttons end in `answer`, which
 * closes the modal and hands its opener an object with `deleteChanges`; nothing is deleted here.
 */
import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';
import { NoticeComponent } from '../../base/feedback/notice-component';

@Component({
  selector: 'kpt-discard-changes-modal',
  imports: [IonButton, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice [heading]="'app.DISCARD_TITLE' | translate">
      <p>{{ 'app.DISCARD_HINT' | translate }}</p>
      <ion-button expand="block" (click)="answer(false)">{{ noText() | translate }}</ion-button>
      <ion-button expand="block" fill="clear" (click)="answer(true)">{{ 'app.DISCARD' | translate }}</ion-button>
    </kpt-notice>
  `,
})
export class DiscardChangesModalComponent {
  /**
   * A translation key for the button that keeps the changes and answers false.
   */
  readonly noText = input('app.KEEP_EDITING');
  private readonly overlay = inject(IonModalToken);

  protected answer(deleteChanges: boolean): void {
    void this.overlay.dismiss({ deleteChanges });
  }
}
