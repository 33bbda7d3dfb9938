/*
 * Wraps Ionic's progress bar, which expects a part from 0 to 1, and converts the value and the
 * width for it.
 */
import { Component, computed, input } from '@angular/core';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { toCssSize } from '../kit/to-css-size';

/** A progress bar, from 0 to 100. */
@Component({
  selector: 'kpt-progress-bar',
  imports: [IonProgressBar],
  template: `
    <ion-progress-bar
      aria-label="Progress"
      [class]="'kpt-progress ' + customClass()"
      [style.width]="toCssSize(width())"
      [value]="part()"
    />
  `,
})
export class ProgressBarComponent {
  readonly width = input<string | number>();
  readonly value = input<number | string>(0);
  readonly customClass = input('');

  /**
   * A template can reach only members of its component, hence the field for an imported function.
   */
  protected readonly toCssSize = toCssSize;
  /**
   * Limits the value before dividing: '60' gives 0.6, 150 gives 1 and -5 gives 0.
   */
  protected readonly part = computed(() => Math.min(Math.max(Number(this.value()), 0), 100) / 100);
}
