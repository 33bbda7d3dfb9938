/*
 * Renders a status veil whose content depends on `type`: the spinner by default, or a progress bar
 * with an optional bold message above it. A message given together with the spinner isn't shown.
 */
import { Component, input } from '@angular/core';
import { LoadingIndicatorComponent } from './loading-indicator-component';
import { ProgressBarComponent } from './progress-bar-component';

@Component({
  selector: 'kpt-loading-fullscreen',
  imports: [LoadingIndicatorComponent, ProgressBarComponent],
  template: `
    <div class="kpt-veil" role="status">
      @if (type() === 'progress-bar') {
        @if (message()) {
          <b>{{ message() }}</b>
        }
        <kpt-progress-bar width="50vw" [value]="progressValue() ?? 0" />
      } @else {
        <kpt-loading />
      }
    </div>
  `,
})
export class LoadingFullscreenComponent {
  readonly type = input<'spinner' | 'progress-bar'>('spinner');
  readonly message = input<string>();
  /**
   * Left out, it counts as 0, so the bar starts empty.
   */
  readonly progressValue = input<number | string>();
}
