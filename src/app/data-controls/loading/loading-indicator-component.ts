import { Component, input } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';

/** Something is on its way. */
@Component({
  selector: 'kpt-loading',
  imports: [IonSpinner],
  host: { class: 'kpt-loading', '[class.inline]': 'inline()' },
  template: `<ion-spinner class="loading-indicator" name="crescent" aria-label="Loading" />`,
})
export class LoadingIndicatorComponent {
  /** Within a line of text. */
  readonly inline = input(false);
}
