import { firstValueFrom, isObservable, map, type Observable, shareReplay } from 'rxjs';
import { type ByKey, everything, hostStore, listStore, type Load, type Store } from '../data-source';
import { type Page, queryList } from '../query';
import { readField } from '../read-field';

type Answer = unknown;

/** A host's functions that load items and store changes. */
export interface GridSource {
  readonly load: Load;
  readonly byKey?: ByKey;
  readonly insert?: (item: object) => Answer;
  readonly update?: (key: unknown, changes: object) => Answer;
  readonly remove?: (key: unknown) => Answer;
}

export type GridData = readonly unknown[] | GridSource | null | undefined;

export function isHostSource(data: GridData): data is GridSource {
  return Boolean(data) && !Array.isArray(data);
}

/** The rows of a host's list as they are now; none for a host's functions. */
export function rowsIn(data: GridData): ReadonlySet<unknown> {
  return new Set(isHostSource(data) ? [] : data);
}

export interface GridStore extends Store {
  /** Makes the next query ask the host again. */
  forget?(): void;
}

/**
 * The items of a list or of a host's functions. With pages the host answers each query; without them it is asked once
 * for all items.
 */
export function storeOf(data: GridData, key: string, isPaged: boolean): GridStore {
  if (!isHostSource(data)) return listStore(data ?? [], key);
  const store = hostStore(
    (query) => data.load(query),
    (id) => data.byKey?.(id),
  );
  return isPaged ? store : loadedOnce(store);
}

/** Functions that store changes of a row. */
interface Edits {
  readonly insert: (item: object) => Answer;
  /** Returns the item with its new values. */
  readonly update: (key: unknown, changes: object, item: object) => object | Promise<object>;
  readonly remove: (key: unknown, item: unknown) => Answer;
}

/**
 * The functions that store changes in the host's list, or the host's own. `latest` returns the list that the host has
 * set last. `before` holds the rows as they were when somebody chose one of them.
 */
export function editsOf(data: GridData, key: string, latest: () => GridData, before = rowsIn(data)): Edits {
  if (isHostSource(data)) {
    const refuse = () => {
      throw new Error('This list cannot be changed');
    };
    return {
      insert: (item) => settle((data.insert ?? refuse).call(data, item)),
      update: async (id, changes, item) => {
        await settle((data.update ?? refuse).call(data, id, changes));
        return withFields(item, changes);
      },
      remove: (id) => settle((data.remove ?? refuse).call(data, id)),
    };
  }
  const items = (data ?? []) as unknown[];
  /**
   * Finds the row, or the copy that the host has put in its place. What stood beside the row before is none, whatever
   * its key. Where several rows have that key, nobody can tell which one is the copy.
   */
  const find = (id: unknown, item: unknown) => {
    const isCopy = (row: unknown) => readField(row, key) === id && !(before.has(row) && before.has(item));
    const [found, ...others] = items.includes(item) ? [item] : items.filter(isCopy);
    return others.length > 0 ? undefined : found;
  };
  /** Where rows come and go: in the list, and in the latest one if the host has made that of the list's rows. */
  const lists = () => {
    const [last, rows] = [latest(), new Set(items)];
    const isNewer = Array.isArray(last) && last.length > 0 && last.every((row) => rows.has(row));
    return new Set(isNewer ? [items, last as unknown[]] : [items]);
  };
  return {
    insert: (item) => {
      // Gives a new item a key: without one, the next new item would count as the same row.
      if (key && readField(item, key) === undefined) writeFields(item, { [key]: crypto.randomUUID() });
      for (const list of lists()) list.push(item);
    },
    update: (id, changes, item) => {
      const row = find(id, item) as object | undefined;
      if (!row) throw new Error('This row is no longer in the list');
      writeFields(row, changes);
      return row;
    },
    remove: (id, item) => {
      const row = find(id, item);
      for (const list of lists()) if (list.includes(row)) list.splice(list.indexOf(row), 1);
    },
  };
}

/** Writes values by field names or paths like "address.city". */
export function writeFields(item: object, changes: object): void {
  for (const [path, value] of Object.entries(changes)) {
    const names = path.split('.');
    const last = names.pop() ?? path;
    const owner = names.reduce<Record<string, unknown>>(
      (part, name) => (part[name] ??= {}) as Record<string, unknown>,
      item as Record<string, unknown>,
    );
    owner[last] = value;
  }
}

/** A copy of an item with these changes, because items from a host's functions belong to the host. */
export function withFields(item: object, changes: object): object {
  const copy: Record<string, unknown> = { ...item };
  for (const path of Object.keys(changes)) {
    let owner = copy;
    for (const name of path.split('.').slice(0, -1)) {
      owner = owner[name] = { ...(owner[name] as Record<string, unknown> | undefined) };
    }
  }
  writeFields(copy, changes);
  return copy;
}

function loadedOnce(store: Store): GridStore {
  const ask = () => store.load(everything).pipe(shareReplay(1));
  let all: Observable<Page<unknown>> | undefined;
  return {
    load: (query) => (all ??= ask()).pipe(map(({ data }) => queryList(data, query))),
    byKey: (key) => store.byKey(key),
    forget: () => {
      all = undefined;
    },
  };
}

function settle(answer: Answer): unknown {
  return isObservable(answer) ? firstValueFrom(answer, { defaultValue: null }) : answer;
}
