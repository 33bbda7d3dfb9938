/** Toasts don't count: what lies below them stays in use. */
export const overlayKinds = 'ion-action-sheet, ion-alert, ion-loading, ion-modal, ion-popover';

/**
 * From the bottom up: the last one lies on top. Hidden ones aren't among them, as a check-in that waits for a payment.
 * The page is asked, not Ionic's controllers: they would load its overlays with the first screen.
 */
export function overlaysOnScreen(kinds = overlayKinds): HTMLIonModalElement[] {
  return [...document.querySelectorAll<HTMLIonModalElement>(`:is(${kinds}):not(.overlay-hidden)`)];
}
