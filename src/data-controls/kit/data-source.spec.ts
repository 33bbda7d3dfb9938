/*
 * Checks `DataSource` over a fixed list, where sorting, searching, filtering and paging happen on
 * the spot, and over a host's load function. For most of the host tests `ask` keeps one Subject
 * for each load, so a test decides when and in which order answers arrive: `answers[0]` belongs to
 * the first load. Subjects deliver at once, so only the test with the browser's promises has to
 * wait.
 */
import { Subject } from 'rxjs';
import { DataSource, hostStore, listStore } from './data-source';
import type { Filter, Query } from './query';

/**
 * Picked for their edge cases: names in mixed case and with an accent, a missing age, a nested
 * city, and the ages 9 and 10, which would change places if sorted as text.
 */
const people = [
  { id: 1, name: 'Ánh', age: 31, home: { city: 'Huế' } },
  { id: 2, name: 'bob', age: 9, home: { city: 'Austin' } },
  { id: 3, name: 'Carl', age: null, home: { city: 'Austin' } },
  { id: 4, name: 'ada', age: 10, home: { city: 'Reno' } },
];
const ids = <T extends { id: number }>(source: DataSource<T>) => source.items().map(({ id }) => id);

describe('DataSource over a list', () => {
  // Groups are ordered before `sort` applies: Austin gives 2 and 3, then Huế 1, then Reno 4. The
  // search ignores case but not accents: 'A' finds 2 and 3 by Austin and 4 by name, but not Ánh.
  it.each<[string, Partial<Query>, number[]]>([
    ['sorts texts without regard to case, missing numbers first', { sort: [{ field: 'name' }] }, [4, 1, 2, 3]],
    ['sorts numbers as numbers, backwards too', { sort: [{ field: 'age', descending: true }] }, [1, 4, 2, 3]],
    ['keeps groups together', { group: [{ field: 'home.city' }], sort: [{ field: 'name' }] }, [2, 3, 1, 4]],
    ['searches', { search: { text: 'A', fields: ['name', 'home.city'], mode: 'startswith' } }, [2, 3, 4]],
    ['gives one page', { sort: [{ field: 'id' }], skip: 1, take: 2 }, [2, 3]],
  ])('%s', (_, query, expected) => {
    const source = new DataSource(listStore(people, 'id'), query);
    source.ask();
    expect(ids(source)).toEqual(expected);
  });

  // A missing age fails the comparisons: `<= 9` gives only 2, and `between [null, 10]`, which is
  // open below, gives 2 and 4 but not 3. In the last case 3 gets in by the final 'l' of Carl, and
  // 4 by its age of 10.
  it.each<[Filter, number[]]>([
    [
      ['age', '>', 9],
      [1, 4],
    ],
    [['age', '<=', 9], [2]],
    [['age', '=', null], [3]],
    [
      ['age', 'between', [9, 10]],
      [2, 4],
    ],
    [
      ['age', 'between', [null, 10]],
      [2, 4],
    ],
    [
      ['home.city', 'anyof', ['Reno', 'Huế']],
      [1, 4],
    ],
    [[['home.city', '=', 'Austin'], 'and', ['name', 'contains', 'O']], [2]],
    [
      [['name', 'endswith', 'l'], 'or', [['age', '<>', 9], 'and', ['age', '<', 20]]],
      [3, 4],
    ],
  ])('filters by %j', (filter, expected) => {
    const source = new DataSource(listStore(people, 'id'), { filter });
    source.ask();
    expect(ids(source)).toEqual(expected);
  });
});

describe('DataSource over a host', () => {
  function ask() {
    const answers: Subject<{ id: number }[]>[] = [];
    const load = vi.fn(() => {
      answers.push(new Subject());
      // The fallback only satisfies the type, since `at` may return undefined; after the push
      // there is a last element.
      return answers.at(-1) ?? [];
    });
    const source = new DataSource(hostStore(load, null), { take: 2 });
    return { answers, load, source };
  }

  it('drops an answer that a newer question has overtaken', () => {
    const { answers, source } = ask();
    source.ask({ search: { text: 'a', fields: ['name'], mode: 'contains' } });
    source.ask({ search: { text: 'ab', fields: ['name'], mode: 'contains' } });
    answers[1]?.next([{ id: 2 }]);
    // The older question is answered last, and its item must not replace the newer one.
    answers[0]?.next([{ id: 1 }]);
    expect(ids(source)).toEqual([2]);
  });

  it('tells that a question failed, and answers the next one', () => {
    const { answers, source } = ask();
    source.ask();
    expect(source.isLoading()).toBe(true);
    answers[0]?.error(new Error('Offline'));
    expect(source.failure()).toEqual(new Error('Offline'));
    expect(source.isLoading()).toBe(false);
    source.reload();
    answers[1]?.next([{ id: 1 }]);
    expect(source.failure()).toBeUndefined();
    expect(ids(source)).toEqual([1]);
  });

  it('renews what it shows without a word, and only when it may, unless somebody waits for an answer', () => {
    const { answers, source } = ask();
    const free = new Subject();
    source.ask();
    answers[0]?.next([{ id: 1 }]);
    source.renew(free);
    answers[1]?.next([{ id: 2 }]);
    // The new items have arrived but are held back until `free` emits, and meanwhile the source
    // doesn't count as loading.
    expect([source.isLoading(), ids(source)]).toEqual([false, [1]]);
    free.next(true);
    expect(ids(source)).toEqual([2]);
    source.renew(free);
    answers[2]?.error(new Error('Offline'));
    // A failed renewal changes nothing: the items stay and still count as current.
    expect([source.isCurrent(), ids(source)]).toEqual([true, [2]]);

    source.ask({ skip: 2 });
    source.renew(free);
    // The loads so far are the first question 0, the renewals 1 and 2, the new question 3 and this
    // renewal 4. As question 3 is still open, the renewal's answer is shown at once, without
    // waiting for `free`.
    answers[4]?.next([{ id: 3 }]);
    expect([source.isLoading(), ids(source)]).toEqual([false, [3]]);
  });

  it("waits for a promise that isn't the browser's own", () => {
    // Has nothing but a `then` that calls back at once, so a check with `instanceof Promise` would
    // miss it, and the items can be compared without waiting.
    const answer = {
      then: (tell: (items: object[]) => void) => {
        tell([{ id: 1 }]);
      },
    } as PromiseLike<{ id: number }[]>;
    const source = new DataSource(hostStore(() => answer, null));
    source.ask();
    expect(ids(source)).toEqual([1]);
  });

  it('brings the next page below the first', async () => {
    const all = [1, 2, 3].map((id) => ({ id }));
    // With pages of two, the first answer holds 1 and 2 of a total of 3, so one item is left for
    // `more`; after that `hasMore` must be false.
    const load = ({ skip, take }: Query) =>
      Promise.resolve({ data: all.slice(skip, skip + take), totalCount: all.length });
    const source = new DataSource(hostStore(load, null), { take: 2 });
    source.ask();
    await vi.waitFor(() => {
      expect(ids(source)).toEqual([1, 2]);
    });
    source.more();
    await vi.waitFor(() => {
      expect(ids(source)).toEqual([1, 2, 3]);
    });
    expect(source.hasMore()).toBe(false);
  });
});
