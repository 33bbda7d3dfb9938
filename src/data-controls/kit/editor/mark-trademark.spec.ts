/*
 * Checks that `markTrademark` changes a text at most once and leaves items without a suitable text
 * untouched.
 */
import { markTrademark } from './mark-trademark';

describe('markTrademark', () => {
  it('raises the first sign of a text once, and says that it is HTML now', () => {
    const item = { text: { long: 'A® and B®' }, other: 'C®' };
    markTrademark(item, 'text.long');
    // Names the field through a function; without the mark, this call would wrap the same sign
    // again.
    markTrademark(item, () => 'text.long');
    expect(item).toEqual({ text: { long: 'A<sup>®</sup> and B®' }, other: 'C®', _editorItemHasHtml: true });
  });

  it.each([[null], ['A®'], [new Date(0)], [{ text: 7 }], [{ text: 'plain' }], [{}]])('leaves %j alone', (item) => {
    const before = structuredClone(item);
    markTrademark(item, 'text');
    expect(item).toEqual(before);
  });
});
