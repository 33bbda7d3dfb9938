import type { CapacitorSQLitePlugin } from '@capacitor-community/sqlite';
import { nativePort } from '../../base/native/native-port';

export interface KeyedStore {
  get(name: string): Promise<string | undefined> | string | null | undefined;
  /** May return a promise. */
  set(name: string, value: string): unknown;
  remove(name: string): unknown;
}

const database = 'tarnel';
const table = 'tarnel_db';

/** The phone's database, which survives when the system deletes web data. */
export async function openSqlite(
  sqlite = nativePort<CapacitorSQLitePlugin | null>('CapacitorSQLite', null),
): Promise<KeyedStore> {
  if (!sqlite) throw new Error('Only on the phone');
  // Closes a connection left by the page before a reload: the phone would refuse a second one.
  await sqlite.closeConnection({ database }).catch(() => undefined);
  await sqlite.createConnection({ database });
  await sqlite.open({ database });
  await sqlite.execute({
    database,
    statements: `CREATE TABLE IF NOT EXISTS ${table} (name TEXT PRIMARY KEY, value TEXT)`,
  });
  const run = (statement: string, ...values: string[]) => sqlite.run({ database, statement, values });
  return {
    get: async (name) => {
      const statement = `SELECT value FROM ${table} WHERE name = ?`;
      const rows = (await sqlite.query({ database, statement, values: [name] })).values as { value?: string }[];
      return rows.find(({ value }) => value !== undefined)?.value; // on iOS the first row holds the column names
    },
    set: (name, value) => run(`INSERT OR REPLACE INTO ${table} (name, value) VALUES (?, ?)`, name, value),
    remove: (name) => run(`DELETE FROM ${table} WHERE name = ?`, name),
  };
}

function openWebStorage(kept: Storage): KeyedStore {
  const key = (name: string) => `${database}/${table}/${name}`;
  return {
    get: (name) => kept.getItem(key(name)),
    set: (name, value) => {
      kept.setItem(key(name), value);
    },
    remove: (name) => {
      kept.removeItem(key(name));
    },
  };
}

/** Keeps values until the page closes. */
function keepInMemory(): KeyedStore {
  const values = new Map<string, string>();
  return {
    get: (name) => values.get(name),
    set: (name, value) => values.set(name, value),
    remove: (name) => values.delete(name),
  };
}

/** Keeps in memory what the device refuses to write because it is full. */
export function keepRefused(store: KeyedStore): KeyedStore {
  const refused = new Map<string, string>();
  const change = async (name: string, value: string, write: () => unknown) => {
    try {
      await write();
      refused.delete(name);
    } catch {
      refused.set(name, value);
    }
  };
  return {
    get: (name) => refused.get(name) ?? store.get(name),
    set: (name, value) => change(name, value, () => store.set(name, value)),
    remove: (name) => change(name, '', () => store.remove(name)),
  };
}

/**
 * Opens the phone's database, or `localStorage` in a browser. Not IndexedDB: when a page is left while reading it,
 * Safari freezes that page and all later ones.
 */
export async function openKeyedStore(): Promise<KeyedStore> {
  try {
    return keepRefused(await openSqlite());
  } catch {
    forgetEarlierValues();
    return openOrKeepInMemory(() => localStorage); // a broken store must not stop the app
  }
}

/** Deletes the values that earlier versions kept in IndexedDB. */
function forgetEarlierValues(): void {
  try {
    indexedDB.deleteDatabase(database);
  } catch {
    return; // earlier versions couldn't store anything here either
  }
}

/**
 * The store for one session. Each browser tab has its own. A phone uses the device's store, which survives when the
 * system closes the app.
 */
export function openSessionStore(device: Promise<KeyedStore>): Promise<KeyedStore> {
  const isPhone = nativePort<object | null>('CapacitorSQLite', null) !== null;
  return isPhone ? device : Promise.resolve(openOrKeepInMemory(() => sessionStorage));
}

function openOrKeepInMemory(find: () => Storage): KeyedStore {
  try {
    return keepRefused(openWebStorage(find()));
  } catch {
    return keepInMemory(); // the browser allows no storage at all
  }
}
