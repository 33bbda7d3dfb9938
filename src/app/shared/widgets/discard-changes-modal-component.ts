import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';

/** Asks whether changes that aren't saved may go. */
@Component({
  selector: 'kpt-discard-changes-modal',
  host: { class: 'ion-page' },
  imports: [IonButton, IonContent, IonFooter, TranslatePipe],
  template: `
    <ion-content>
      <div class="blank full">
        <h1>{{ 'app.DISCARD_TITLE' | translate }}</h1>
        <p>{{ 'app.DISCARD_HINT' | translate }}</p>
      </div>
    </ion-content>
    <ion-footer class="ion-no-border">
      <ion-button expand="block" (click)="answer(false)">{{ noText() | translate }}</ion-button>
      <ion-button expand="block" fill="clear" (click)="answer(true)">{{ 'app.DISCARD' | translate }}</ion-button>
    </ion-footer>
  `,
})
export class DiscardChangesModalComponent {
  readonly noText = input('app.KEEP_EDITING');
  private readonly overlay = inject(IonModalToken);

  protected answer(deleteChanges: boolean): void {
    void this.overlay.dismiss({ deleteChanges });
  }
}
