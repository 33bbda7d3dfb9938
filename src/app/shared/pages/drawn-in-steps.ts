import { afterRenderEffect, type Signal, signal } from '@angular/core';

/**
 * How many of a page's parts are drawn by now: the first ones at once, the others in steps right after them.
 * A slow phone hears taps in between.
 */
export function drawnInSteps(all: () => number, { first, step }: { first: number; step: number }): Signal<number> {
  const drawn = signal(first);
  afterRenderEffect(() => {
    if (drawn() >= all()) return;
    requestAnimationFrame(() => {
      // Only now is the last step on the screen.
      setTimeout(() => {
        drawn.update((count) => count + step);
      });
    });
  });
  return drawn.asReadonly();
}
