/*
 * Turns the service's stream of states into a signal and draws the latest one. A loader stands
 * above its message, while a progress bar stands below it. A state with `show` false removes the
 * whole block.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { LoadingIndicatorComponent } from './loading-indicator-component';
import { LoadingPageService } from './loading-page-service';
import { ProgressBarComponent } from './progress-bar-component';

/** Covers the page as `LoadingPageService` says. A host places it once. */
@Component({
  selector: 'kpt-loading-page',
  imports: [LoadingIndicatorComponent, ProgressBarComponent],
  template: `
    @if (state(); as shown) {
      @if (shown.show) {
        <div class="center-body" [class]="'bg-' + shown.type" role="status">
          @if (shown.type === 'progress-bar') {
            <p>{{ shown.message }}</p>
            <kpt-progress-bar customClass="page-progress-bar" width="50vw" [value]="shown.progressValue ?? 0" />
          } @else {
            <kpt-loading />
            <p>{{ shown.message }}</p>
          }
        </div>
      }
    }
  `,
})
export class LoadingPageComponent {
  protected readonly state = toSignal(inject(LoadingPageService).loadingPage$);
}
