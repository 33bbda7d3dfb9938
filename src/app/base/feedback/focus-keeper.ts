import { ElementRef, inject, type Signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { first, interval, skip, switchMap } from 'rxjs';
import { overlayKinds, overlaysOnScreen } from './overlays-on-screen';

/** In milliseconds: how long a disabled button may take to be enabled again. */
const timeoutMs = 5000;

/**
 * Gives the focus back to the element that had it before an overlay opened. Ionic doesn't if that element was disabled
 * when the overlay opened, as most buttons are until there is an answer.
 */
export class FocusKeeper {
  /**
   * The element last used on the page and in each overlay. Not simply the focused one, since Safari doesn't focus a
   * tapped button.
   */
  private readonly lastUsed = new WeakMap<Element, Element>();

  constructor() {
    for (const use of ['focusin', 'click']) {
      document.addEventListener(use, ({ target }) => {
        if (target instanceof Element) this.lastUsed.set(layerOf(target), target);
      });
    }
  }

  /** Focuses the last used element, after waiting for a disabled button. If it is gone, focuses the title. */
  giveBack(): void {
    const layer = overlaysOnScreen().at(-1) ?? document.body;
    const opener = this.lastUsed.get(layer);
    const until = Date.now() + timeoutMs;
    const attempt = (): void => {
      // something else has the focus already
      if (!layer.isConnected || document.activeElement !== document.body) return;
      if (opener?.checkVisibility()) focusControl(opener);
      const isAsleep = opener?.closest('.button-disabled, :disabled')?.checkVisibility() && Date.now() < until;
      if (isAsleep) setTimeout(attempt, 100);
      else if (document.activeElement === document.body) focusTitle(layer);
    };
    attempt();
  }
}

export function titleIn(place: Element): HTMLElement | undefined {
  return [...place.querySelectorAll('h1')].find((heading) => heading.checkVisibility());
}

/** Focuses a title, from which screen readers then read on. */
export function focusTitle(place: Element): void {
  const title = titleIn(place);
  title?.setAttribute('tabindex', '-1');
  title?.focus({ preventScroll: true });
}

/** Focuses the title at each further step of a page: the element that had the focus is gone with the step before. */
export function focusTitleOfEachStep(step: Signal<unknown>): void {
  const page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  toObservable(step)
    .pipe(
      skip(1),
      switchMap(() => interval(50).pipe(first(() => !!titleIn(page)))), // Ionic draws a new step a moment later
      takeUntilDestroyed(),
    )
    .subscribe(() => {
      focusTitle(page);
    });
}

const layerOf = (element: Element) => element.closest(overlayKinds) ?? document.body;

/** Focuses a button or link, but no text field: that would open the keyboard. */
export function focusControl(element: Element): void {
  const control = element.closest<HTMLElement>('ion-button, ion-item, button, a');
  const inside = control?.shadowRoot?.querySelector<HTMLElement>('button, a');
  (inside ?? control)?.focus();
}
