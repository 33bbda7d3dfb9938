/*
 * Checks how typed cell values move between unsaved, refused and stored, using a plain signal in
 * place of the grid's list. Promises given to `send` play the host's reply, and a new array in the
 * signal plays a reload, which drops only stored values.
 */
import { signal } from '@angular/core';
import { CellChanges } from './cell-changes';

const refuse = (reason: string) => Promise.reject(new Error(reason));

describe('CellChanges', () => {
  const list = signal<readonly unknown[]>([]);
  let cells: CellChanges;
  const answer = () => {
    // A fresh array counts as a change even when both are empty, so the linked signal computes
    // again.
    list.set([]);
  };
  /** The text and state of each cell that has been changed in a row. */
  const shown = (key: unknown) =>
    cells.of(key).map(({ column, value, state }) => `${column} ${String(value)} ${state}`);

  beforeEach(() => (cells = new CellChanges(list)));

  it('keeps a text through every list until one comes that was asked for after it was stored', async () => {
    let store: ((finish: () => void) => void) | undefined;
    const sent = cells.send(1, { name: 'Maya' }, new Promise((resolve) => (store = resolve)));
    answer();
    expect(shown(1)).toEqual(['name Maya unsaved']);
    // The expectation runs inside the `try` of `send`. If it failed, the value would be marked
    // refused, and the check after `await sent` would catch that.
    const refresh = vi.fn(() => {
      expect(shown(1)).toEqual(['name Maya stored']);
    });
    store?.(refresh);
    await sent;
    expect(refresh).toHaveBeenCalledTimes(1);
    expect(shown(1)).toEqual(['name Maya stored']);
    answer();
    expect(shown(1)).toEqual([]);
  });

  it('keeps what was refused, with its reason, until it is typed again or given up', async () => {
    await cells.send(1, { name: 'Bad' }, refuse('No such name'));
    await cells.send(2, { name: 'Worse' }, refuse(''));
    answer();
    expect(cells.refused()).toMatchObject([
      { key: 1, column: 'name', value: 'Bad', reason: 'No such name' },
      { key: 2, column: 'name', value: 'Worse', reason: '' },
    ]);
    cells.put(1, { name: 'Maya' }, 'unsaved');
    // Changes are matched by identity, so `forget` needs the very objects that `of` returns.
    cells.forget(cells.of(2));
    expect(cells.refused()).toEqual([]);
    expect([shown(1), shown(2)]).toEqual([['name Maya unsaved'], []]);
  });

  it('hears no late answer about a text that another one has replaced; other cells keep theirs', async () => {
    const first = cells.send(1, { name: 'Sam' }, refuse('Too short'));
    const city = cells.send(1, { city: 'Huế' }, refuse('Not here'));
    cells.put(1, { name: 'Samuel' }, 'unsaved');
    await Promise.all([first, city]);
    // City comes first because `put` removes the old name and appends the new one at the end.
    expect(shown(1)).toEqual(['city Huế refused', 'name Samuel unsaved']);
  });
});
