import { signal } from '@angular/core';
import { wait } from '../../../app/base/helpers/wait';
import type { GridEvent } from './grid-event';
import { GridSaving } from './grid-saving';
import type { GridSettings } from './grid-settings';
import { type GridSource, rowsIn } from './grid-source';

/**
 * The same time that `inTurn` waits for the change before, so the steps below end just before or
 * after it.
 */
const halfMinute = 30_000;

describe('GridSaving', () => {
  const maya = { id: 1, name: 'Maya', address: { city: 'Huế', zip: '1' } };
  const settings = signal({ keyExpr: 'id' } as GridSettings);
  /** Sets another data source, and returns the changes that it is sent. */
  const show = (update?: GridSource['update']) => {
    const stored: unknown[] = [];
    const dataSource: GridSource = { load: () => [], update: update ?? ((_, changes) => stored.push(changes)) };
    settings.update((all) => ({ ...all, dataSource }));
    // The same array that `update` fills later, so a test can hold it from the start.
    return stored;
  };
  /** How long the host checks each name, in milliseconds. */
  let checks: Record<string, number>;
  let told: GridEvent[];
  let saving: GridSaving;

  beforeEach(() => {
    vi.useFakeTimers();
    // Only these and the saving object are new for each test. The settings signal keeps its list
    // and key field from the test before, so each test sets its own data first.
    [checks, told] = [{}, []];
    saving = new GridSaving({
      settings,
      keyOf: (item) => (item as { id: unknown }).id,
      tell: (name, record = {}) => {
        const event = { ...record, name } as unknown as GridEvent;
        // `validate` awaits this promise. For an insertion `newData` is the item, for an update
        // only the changes, so it's the typed name that sets the time.
        if (name === 'rowValidating') event['promise'] = wait(checks[(event['newData'] as typeof maya).name] ?? 0);
        // Deletions aren't validated, so their delay is in the answer to `rowRemoving`. False lets
        // them go on.
        if (name === 'rowRemoving')
          event.cancel = wait(checks[(event.data as typeof maya).name] ?? 0).then(() => false);
        told.push(event);
        return event;
      },
      refresh: () => undefined,
      renew: () => undefined,
    });
  });

  afterEach(() => vi.useRealTimers());

  it('stores a corrected text last, however long the first was checked, and both in the list they were typed into', async () => {
    checks = { Ann: 1000, Eva: 10 };
    const stored = show();
    // Both have key 1 and run in turn: "Ann" is stored after 1000 ms, "Eva" 10 ms later, though
    // her own check is short.
    const changes = ['Ann', 'Eva'].map((name) => saving.update(1, maya, { name }));
    const later = show();
    await vi.advanceTimersByTimeAsync(2000);
    await Promise.all(changes);
    expect(stored).toEqual([{ name: 'Ann' }, { name: 'Eva' }]);
    expect(later).toEqual([]);
  });

  describe('in a list that the host sets again meanwhile', () => {
    const [ann, eva, sam] = [
      { id: 1, name: 'Ann' },
      { id: 2, name: 'Eva' },
      { id: 3, name: 'Sam' },
    ];
    const set = (dataSource: object[], keyExpr = 'id') => {
      settings.update((all) => ({ ...all, dataSource, keyExpr }));
      // Returns the list itself and no copy, because the tests look at what is changed in place.
      return dataSource;
    };
    const remove = (row: typeof ann) => saving.remove(row.id, row, null);

    it('deletes and adds rows in both, once, but never in an unrelated one', async () => {
      checks = { Ann: 100, Eva: 1000, Sam: 1000 };
      const first = set([ann, eva, sam]);
      const added = { id: 4, name: 'Eva' };
      // The keys differ, and an insertion queues under its own object, so the three run side by
      // side.
      const changes = [remove(ann), remove(eva), saving.insert(added, {}, null)];
      await vi.advanceTimersByTimeAsync(500);
      // After 500 ms only Ann is gone, and this copy holds Eva and Sam. All its rows come from the
      // first list, so at 1000 ms Eva is deleted from both and the new row is added to both.
      const second = set([...first]);
      await vi.advanceTimersByTimeAsync(500);
      await Promise.all(changes);
      expect([first, second]).toEqual([
        [sam, added],
        [sam, added],
      ]);

      const last = remove(sam);
      // An equal object isn't the same row. This list therefore doesn't count as a newer form of
      // the old one, and its Sam stays.
      const other = set([{ ...sam }]);
      await vi.advanceTimersByTimeAsync(1000);
      await last;
      expect([second, other]).toEqual([[added], [sam]]);
    });

    it('changes the row itself, though another one has its number by then', async () => {
      const lines = [1, 2, 3, 4, 5].map((id) => ({ id, name: `Line ${String(id)}` }));
      const [, second, third, fourth] = lines as [typeof ann, typeof ann, typeof ann, typeof ann];
      checks = { 'Line 2': 100, 'Line 4': 500, Ink: 500 };
      set(lines);
      const text = saving.update(3, third, { name: 'Ink' }, null);
      const deletions = [second, fourth, second].map(remove); // "Delete" was pressed twice on the second line
      await vi.advanceTimersByTimeAsync(150);
      // The second line is gone after 100 ms, so the third now has number 2. The repeated deletion
      // of number 2 runs at 200 ms and must not hit it: both lines stood in the list when the
      // deletion began, so neither is a copy of the other.
      for (const [i, line] of lines.entries()) line.id = i + 1;
      const numbered = set([...lines]);
      await vi.advanceTimersByTimeAsync(500);
      await Promise.all([text, ...deletions]);
      expect(numbered.map((line) => (line as typeof ann).name)).toEqual(['Line 1', 'Ink', 'Line 5']);
    });

    // Each of these lists has a row that the old one lacks, so neither counts as its newer form.
    // The second even holds the same Eva, who must stay.
    it.each([
      { other: 'has one of its rows', rows: [ann, { id: 2, name: 'Bob' }] },
      { other: 'holds more people', rows: [ann, eva, sam] },
    ])('deletes nothing from another list that $other', async ({ rows }) => {
      set([ann, eva]);
      checks = { Eva: 500 };
      const deletion = remove(eva);
      const other = set([...rows]);
      await vi.advanceTimersByTimeAsync(500);
      await deletion;
      expect(other).toEqual(rows);
    });

    it('deletes the corrected copy of a row, but none that has only taken its number since it was chosen', async () => {
      const list = set([ann, eva, sam]);
      checks = { Eva: 500 };
      const deletion = remove(eva);
      // This object has key 2 and wasn't in the list when the deletion began, so it counts as
      // Eva's copy and is deleted.
      list[1] = { ...eva, name: 'EVA' };
      await vi.advanceTimersByTimeAsync(500);
      await deletion;
      expect(list).toEqual([ann, sam]);

      const [first, second] = [{ ...ann }, { ...sam }];
      const numbered = set([first, second]);
      // Taken while both rows are there. Without it the deletion would start from the shortened
      // list, where the second row, now number 1, would pass for a copy of the first.
      const before = rowsIn(numbered);
      numbered.shift();
      second.id = 1;
      const late = saving.remove(1, first, null, before);
      await vi.advanceTimersByTimeAsync(0);
      await late;
      expect(numbered).toEqual([second]);

      const [one, other] = [{ ...ann }, { ...ann }];
      const unnumbered = set([one, other], 'uid');
      // The missing keys are equal too, so both new rows match. With two candidates none is
      // chosen.
      unnumbered.splice(0, 2, { ...ann }, { ...ann }); // no row has a key, so either may be the copy
      const vain = saving.remove(undefined, other, null, new Set([one, other]));
      await vi.advanceTimersByTimeAsync(0);
      await vain;
      expect(unnumbered).toHaveLength(2);
    });

    it('writes no text into the row that has taken the number of a deleted one', async () => {
      const lines = [{ ...ann }, { ...eva }];
      const [first, second] = lines as [typeof ann, typeof ann];
      checks = { Ink: 500 };
      set(lines);
      // The expectation is attached before the clock moves, or the rejection would come with
      // nobody to handle it.
      const text = expect(saving.update(1, first, { name: 'Ink' }, null)).rejects.toThrow('no longer in the list');
      lines.shift();
      second.id = 1;
      set([...lines]);
      await vi.advanceTimersByTimeAsync(500);
      await text;
      expect(second.name).toBe('Eva');
    });

    it('leaves alone what the host has added or corrected itself', async () => {
      const row = { ...ann };
      const first = set([row, sam]);
      checks = { Eva: 500, May: 500 };
      const changes = [saving.insert(eva, {}, null), saving.update(1, row, { name: 'May' }, null)];
      // Copies of the row and of Eva make this an unrelated list. The typed name and the new row
      // go into the first list only.
      const second = set([{ ...row, name: 'MAY' }, sam, { ...eva }]);
      await vi.advanceTimersByTimeAsync(500);
      await Promise.all(changes);
      expect(first).toEqual([{ id: 1, name: 'May' }, sam, eva]);
      expect(second).toEqual([{ id: 1, name: 'MAY' }, sam, eva]);
    });

    it('stores a text in its row though the host filters the list or changes its key', async () => {
      const row = { ...ann };
      set([row, sam]);
      checks = { May: 500 };
      const change = saving.update(1, row, { name: 'May' }, null);
      // The change already has its list and key field, and finds the row as an object without
      // using the key.
      set([sam], 'code');
      await vi.advanceTimersByTimeAsync(500);
      await change;
      expect(row.name).toBe('May');
    });
  });

  it('waits half a minute for the answer to the change before', async () => {
    // The promise never settles, so only the time limit can end the first turn. At 29 seconds one
    // call has been made, at 31 the second.
    const update = vi.fn(() => new Promise(() => undefined));
    show(update);
    for (const name of ['Ann', 'Eva']) void saving.update(1, maya, { name });
    await vi.advanceTimersByTimeAsync(halfMinute - 1000);
    expect(update).toHaveBeenCalledTimes(1);
    await vi.advanceTimersByTimeAsync(2000);
    expect(update).toHaveBeenLastCalledWith(1, { name: 'Eva' });
  });

  it('stores nothing that was checked until a later change had gone', async () => {
    // The check takes 60 seconds. At 30 the second change starts and marks this one as over, so it
    // fails when its check ends instead of overwriting "Eva".
    checks = { Ann: 2 * halfMinute };
    const stored = show();
    const first = expect(saving.update(1, maya, { name: 'Ann' })).rejects.toThrow('Its check took too long');
    void saving.update(1, maya, { name: 'Eva' });
    await vi.advanceTimersByTimeAsync(3 * halfMinute);
    await first;
    expect(stored).toEqual([{ name: 'Eva' }]);
  });

  it('tells the host the new values, and leaves what the host has loaded as it is', async () => {
    show();
    const update = saving.update(1, maya, { name: 'May', 'address.city': 'Hanoi' });
    await vi.advanceTimersByTimeAsync(10);
    // The update resolves to a function, and the host is told `rowUpdated` only when that is
    // called.
    (await update)();
    // The path "address.city" replaces the city alone; the zip is kept. The objects on the way are
    // copied, which leaves `maya` as it was.
    const data = { id: 1, name: 'May', address: { city: 'Hanoi', zip: '1' } };
    expect(told).toContainEqual({ name: 'rowUpdated', key: 1, data });
    expect(maya).toEqual({ id: 1, name: 'Maya', address: { city: 'Huế', zip: '1' } });
  });
});
