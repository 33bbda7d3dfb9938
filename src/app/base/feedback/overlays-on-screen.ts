/** Without toasts, since the page below them can still be used. */
export const overlayKinds = 'ion-action-sheet, ion-alert, ion-loading, ion-modal, ion-popover';

/**
 * The visible overlays, the topmost last. Reads the page instead of asking Ionic's controllers, whose code would load
 * with the first screen.
 */
export function overlaysOnScreen(kinds = overlayKinds): HTMLIonModalElement[] {
  return [...document.querySelectorAll<HTMLIonModalElement>(`:is(${kinds}):not(.overlay-hidden)`)];
}
