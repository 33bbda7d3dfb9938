import type { Marked } from '../item-component';
import { readField } from '../read-field';

/** Puts the first "®" of an item's text into `<sup>`, once: the item is marked, since its text is HTML from then on. */
export function markTrademark(item: unknown, field: string | ((item: unknown) => string)): void {
  if (!isRecord(item) || (item as Marked)._editorItemHasHtml) return;
  const path = (typeof field === 'function' ? field(item) : field).split('.');
  const name = path.pop() ?? '';
  const holder = readField(item, path.join('.'));
  if (!isRecord(holder)) return;
  const text = holder[name];
  if (typeof text !== 'string' || !text.includes('®')) return;
  holder[name] = text.replace('®', '<sup>®</sup>');
  (item as Marked)._editorItemHasHtml = true;
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;
}
