import type { ApplicationRef } from '@angular/core';
import { wait } from '../../../app/base/helpers/wait';
import { focusField } from '../focus-field';

/** Collects the keys typed after a cell was opened, until its field is drawn, then presses them there. */
export async function typeAhead(first: KeyboardEvent, app: ApplicationRef): Promise<void> {
  const keys: KeyboardEvent[] = [];
  const collect = (key: KeyboardEvent) => {
    // Ignores the keys pressed by `press` below, which also arrive here.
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
    await wait(0); // lets the next cell get the focus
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
