import type { ApplicationRef } from '@angular/core';
import { wait } from '../../../base/helpers/wait';
import { focusField } from '../focus-field';

/**
 * Somebody has opened a cell and types on. Its field comes a moment later, while a long list is being drawn much later: the
 * keys wait for it, and take effect in their order.
 */
export async function typeAhead(first: KeyboardEvent, app: ApplicationRef): Promise<void> {
  const keys: KeyboardEvent[] = [];
  const collect = (key: KeyboardEvent) => {
    // Only what a person presses: the keys that are pressed below come here, too.
    if (!key.isTrusted || key.key === 'Tab' || key.ctrlKey || key.metaKey) return;
    key.preventDefault();
    key.stopPropagation();
    keys.push(key);
  };
  collect(first);
  document.addEventListener('keydown', collect, true);
  for (const key of keys) {
    app.tick();
    const field = document.activeElement?.querySelector<HTMLElement>('kpt-grid-field');
    if (field) await focusField(field);
    press(key);
    await wait(0); // the next cell has the focus by then
  }
  document.removeEventListener('keydown', collect, true);
}

function press(key: KeyboardEvent): void {
  const field = document.activeElement;
  const isDone = !field?.dispatchEvent(new KeyboardEvent('keydown', key));
  if (isDone || key.key.length > 1 || !(field instanceof HTMLInputElement)) return;
  field.setRangeText(key.key, field.selectionStart ?? 0, field.selectionEnd ?? 0, 'end');
  field.dispatchEvent(new Event('input', { bubbles: true }));
}
