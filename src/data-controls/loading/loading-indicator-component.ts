/*
 * Shows an Ionic crescent spinner labelled "Loading" for screen readers, and mirrors its one input
 * as a host class for the styles.
 */
import { Component, input } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';

@Component({
  selector: 'kpt-loading',
  imports: [IonSpinner],
  host: { class: 'kpt-loading', '[class.inline]': 'inline()' },
  template: `<ion-spinner class="loading-indicator" name="crescent" aria-label="Loading" />`,
})
export class LoadingIndicatorComponent {
  /** Whether it stands in a line of text. */
  readonly inline = input(false);
}
