/** What takes taps. A tap beside these has missed, and so has one on a disabled button: it hits what lies behind. */
const controls =
  'a, button, input, label, select, textarea, .ion-activatable, ion-checkbox, ion-datetime, ion-radio, ion-select, ion-toggle';
/** A tap beside a question hits these, and closes it. Menus in a visit darken nothing: a tap beside them has missed. */
const backdrops = 'ion-modal, ion-backdrop:not(.backdrop-no-tappable)';

const doubleTapMs = 500;
/** Some people double-click slowly. */
const doubleClickMs = 1000;
const doubleTapPixels = 30;
/** By then even a busy phone has reported a second tap. */
const forgetMs = 10_000;

/**
 * Many people tap everything twice. Ignores a further quick tap at the same place if something else lies there by then,
 * if the page has changed, or if the tap would send a form again.
 */
export function ignoreDoubleTaps(): void {
  /** What has pressed since the last click, if anything: older browsers don't say it with the click. */
  let pointer = '';
  let last: MouseEvent | undefined;
  /** The first of several quick taps, what it has hit, and on which page. */
  let first: { tap: MouseEvent; control: Element | null; page: string } | undefined;

  const isFurther = (tap: MouseEvent) => {
    if (!last || Math.hypot(tap.clientX - last.clientX, tap.clientY - last.clientY) > doubleTapPixels) return false;
    const pauseMs = tap.timeStamp - last.timeStamp;
    if (pointer !== 'mouse') return pauseMs <= doubleTapMs;
    // The system counts quick clicks: 1, 2, 3, 1, 2, 3. A Mac may count slow ones, too.
    return pauseMs <= doubleClickMs && (tap.detail > 1 || last.detail === 3);
  };

  const hear = (tap: MouseEvent) => {
    if (!pointer) return; // a key, a script, or a label that clicks its field
    if (!isFurther(tap)) first = undefined;
    pointer = '';
    last = tap;
    // Forgets the tap, which would keep the page that it has hit in memory, also after a sign-out.
    setTimeout(() => {
      if (last === tap) last = first = undefined;
    }, forgetMs);

    const page = location.href;
    const control = controlAt(tap);
    const hasMissed = first?.control === null && first.page === page;
    if (!first || hasMissed) {
      first = { tap, control, page };
      return;
    }
    const hasChanged = page !== first.page || !isSame(first.control, controlAt(first.tap));
    if (hasChanged || (isSame(first.control, control) && control?.matches('[type=submit]'))) {
      tap.preventDefault();
      tap.stopImmediatePropagation();
    }
  };

  // Before all others hear of the tap.
  addEventListener('pointerdown', ({ pointerType }) => (pointer = pointerType), { capture: true });
  addEventListener('click', hear, { capture: true });
}

/** The control that lies where somebody has tapped, by now perhaps another one. */
function controlAt({ clientX, clientY }: MouseEvent): Element | null {
  const hit = document.elementFromPoint(clientX, clientY);
  return hit?.matches(backdrops) ? hit : (hit?.closest(controls) ?? null);
}

/** Also true for a button that was drawn again, like "Try again" after each failure. */
function isSame(before: Element | null, now: Element | null): boolean {
  if (before === now) return true;
  const words = before?.textContent.trim();
  return !before?.isConnected && !!words && words === now?.textContent.trim();
}
