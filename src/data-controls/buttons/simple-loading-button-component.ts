/*
 * Draws a kit button whose spinner is governed by the host alone. A press only emits
 * `clickAction`; the host then sets `isLoading`, and must clear it when its work ends or fails, or
 * the spinner stays.
 */
import { Component, input, output } from '@angular/core';
import { ButtonComponent, type ButtonType } from '../kit/button-component';
import type { KitEvent } from '../kit/kit-event';
import { LoadingIndicatorComponent } from '../loading/loading-indicator-component';

/** Can still be pressed while it shows its spinner, unless the host sets `disabled`. */
@Component({
  selector: 'kpt-simple-loading-button',
  imports: [ButtonComponent, LoadingIndicatorComponent],
  template: `
    <kpt-button
      [type]="type()"
      [disabled]="disabled()"
      [height]="height()"
      [classList]="classList()"
      (pressed)="clickAction.emit($event)"
    >
      @if (isLoading()) {
        <kpt-loading [inline]="true" />
      }
      {{ text() }}
    </kpt-button>
  `,
})
export class SimpleLoadingButtonComponent {
  readonly text = input('');
  readonly type = input<ButtonType>('normal');
  readonly disabled = input(false);
  readonly height = input<string | number>();
  readonly classList = input('');
  /**
   * The spinner comes before the text and does not replace it, so the button grows wider.
   */
  readonly isLoading = input(false);
  readonly clickAction = output<KitEvent>();
}
