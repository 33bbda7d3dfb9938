/** A selector for all that can have the focus. */
export const fields =
  'ion-input, ion-textarea, ion-range, ion-button, ion-radio, input, select, button, ion-checkbox, ion-toggle, [tabindex], [contenteditable]';

/**
 * Focuses the element, or else the first field inside. Some of Ionic's fields take the focus only inside their shadow
 * root.
 */
export async function focusField(element: HTMLElement): Promise<void> {
  const all = [element, ...element.querySelectorAll<HTMLElement>(fields)];
  const field = all.find((one) => one.matches(fields) && one.checkVisibility());
  if (field && 'getInputElement' in field) (await (field as HTMLIonInputElement).getInputElement()).focus();
  else (field?.shadowRoot?.querySelector<HTMLElement>('[role="slider"], button') ?? field)?.focus();
}
