import { Directive, input, output } from '@angular/core';

/** Emits only the first of several quick taps. */
@Directive({ selector: '[kptThrottleClick]', host: { '(click)': 'tap($event)' } })
export class ThrottleClickDirective {
  readonly throttleTimeMs = input(300);
  readonly throttleClick = output<Event>();
  private lastMs = -Infinity;

  protected tap(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    const now = performance.now();
    if (now - this.lastMs <= this.throttleTimeMs()) return;
    this.lastMs = now;
    this.throttleClick.emit(event);
  }
}
