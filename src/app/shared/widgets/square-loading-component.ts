import { Component, input } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';

/** Says what the page is waiting for. */
@Component({
  selector: 'kpt-square-loading',
  imports: [IonSpinner, TranslatePipe],
  host: { class: 'blank', role: 'status' },
  template: `
    <ion-spinner name="crescent" aria-hidden="true" />
    <p>{{ text() | translate }}</p>
  `,
})
export class SquareLoadingComponent {
  readonly text = input('');
}
