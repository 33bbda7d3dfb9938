import { afterRenderEffect, type Signal, signal } from '@angular/core';

/**
 * How many parts of a page to draw by now: `first` at once, then `step` more after each drawing. In between, the phone
 * can react to taps.
 */
export function drawnInSteps(all: () => number, { first, step }: { first: number; step: number }): Signal<number> {
  const drawn = signal(first);
  afterRenderEffect(() => {
    if (drawn() >= all()) return;
    requestAnimationFrame(() => {
      // This timeout runs only once the last step is on the screen.
      setTimeout(() => {
        drawn.update((count) => count + step);
      });
    });
  });
  return drawn.asReadonly();
}
