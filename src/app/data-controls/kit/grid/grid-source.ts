import { firstValueFrom, isObservable, map, type Observable, shareReplay } from 'rxjs';
import { type ByKey, everything, hostStore, listStore, type Load, type Store } from '../data-source';
import { type Page, queryList } from '../query';
import { readField } from '../read-field';

type Answer = unknown;

/** A host's own source. It answers queries, and takes what is edited. */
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

export interface GridStore extends Store {
  /** Asks the host anew the next time. */
  forget?(): void;
}

/** With pages the host answers each query; without, it is asked once for everything. */
export function storeOf(data: GridData, key: string, isPaged: boolean): GridStore {
  if (!isHostSource(data)) return listStore(data ?? [], key);
  const store = hostStore(
    (query) => data.load(query),
    (id) => data.byKey?.(id),
  );
  return isPaged ? store : loadedOnce(store);
}

/** Where edited items go. */
interface Edits extends Required<Pick<GridSource, 'insert' | 'remove'>> {
  /** Answers the item with its new values. */
  readonly update: (key: unknown, changes: object, item: object) => object | Promise<object>;
}

/** Into the host's list itself, or to its functions. */
export function editsOf(data: GridData, key: string): Edits {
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
  const indexOf = (id: unknown) => items.findIndex((item) => (key ? readField(item, key) : item) === id);
  return {
    insert: (item) => {
      // Without a key of its own the next new item would be taken for this one.
      if (key && readField(item, key) === undefined) writeFields(item, { [key]: crypto.randomUUID() });
      items.push(item);
    },
    update: (id, changes) => {
      const item = items[indexOf(id)] as object | undefined;
      if (!item) throw new Error('This row is no longer in the list');
      writeFields(item, changes);
      return item;
    },
    remove: (id) => {
      const index = indexOf(id);
      if (index >= 0) items.splice(index, 1);
    },
  };
}

/** Changes are named by their fields, which may be paths: "address.city". */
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

/** A copy with these changes: what a host's functions have brought is the host's own. */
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
