import { overlayKinds, overlaysOnScreen } from './overlays-on-screen';

const patience = 5000;

/**
 * Gives the focus back to what had it before something lay over it. Ionic does so only where that was awake when the
 * overlay opened, and the button that opens one mostly sleeps until there is an answer.
 */
export class FocusKeeper {
  /** For the page and each overlay what was last used there. Safari gives a tapped button no focus. */
  private readonly lastUsed = new WeakMap<Element, Element>();

  constructor() {
    for (const use of ['focusin', 'click']) {
      document.addEventListener(use, ({ target }) => {
        if (target instanceof Element) this.lastUsed.set(layerOf(target), target);
      });
    }
  }

  /** Waits for a button that is still asleep; what is gone is replaced by the title above it. */
  giveBack(): void {
    const layer = overlaysOnScreen().at(-1) ?? document.body;
    const opener = this.lastUsed.get(layer);
    const until = Date.now() + patience;
    const attempt = (): void => {
      if (!layer.isConnected || document.activeElement !== document.body) return; // something else has the focus by now
      if (opener?.checkVisibility()) focus(opener);
      const isAsleep = opener?.closest('.button-disabled, :disabled') && Date.now() < until;
      if (isAsleep) setTimeout(attempt, 100);
      else if (document.activeElement === document.body) focusTitle(layer);
    };
    attempt();
  }
}

export function titleIn(place: Element): HTMLElement | undefined {
  return [...place.querySelectorAll('h1')].find((heading) => heading.checkVisibility());
}

/** Screen readers go on from there. */
export function focusTitle(place: Element): void {
  const title = titleIn(place);
  title?.setAttribute('tabindex', '-1');
  title?.focus({ preventScroll: true });
}

const layerOf = (element: Element) => element.closest(overlayKinds) ?? document.body;

/** A field isn't meant: it would bring up the keyboard. */
function focus(element: Element): void {
  const control = element.closest<HTMLElement>('ion-button, ion-item, button, a');
  const inside = control?.shadowRoot?.querySelector<HTMLElement>('button, a');
  (inside ?? control)?.focus();
}
