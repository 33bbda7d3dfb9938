import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';

/** Says why a question is asked. */
@Component({
  selector: 'kpt-relevance-modal',
  host: { class: 'blank' },
  imports: [IonButton, TranslatePipe],
  template: `
    <h2>{{ topTitle() }}</h2>
    @if (title()) {
      <b>{{ title() }}</b>
    }
    <p>{{ description() }}</p>
    <ion-button fill="clear" (click)="overlay.dismiss()">{{ 'app.CLOSE' | translate }}</ion-button>
  `,
})
export class RelevanceModalComponent {
  readonly topTitle = input('');
  readonly title = input('');
  readonly description = input('');
  protected readonly overlay = inject(IonModalToken);
}
