import type { CapacitorSQLitePlugin } from '@capacitor-community/sqlite';
import { nativePort } from '../../base/native/native-port';

/** A place that keeps texts under names. */
export interface KeyedStore {
  get(name: string): Promise<string | undefined> | string | null | undefined;
  /** What it answers may be a promise to wait for. */
  set(name: string, value: string): unknown;
  remove(name: string): unknown;
}

const database = 'tarnel';
const table = 'tarnel_db';

/** On the phone: survives the system's cleaning of web data. */
export async function openSqlite(
  sqlite = nativePort<CapacitorSQLitePlugin | null>('CapacitorSQLite', null),
): Promise<KeyedStore> {
  if (!sqlite) throw new Error('Only on the phone');
  // The phone keeps the connection when the page starts anew, and refuses a second one.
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
      return rows.find(({ value }) => value !== undefined)?.value; // iOS puts a row of column names first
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

/** Until the page closes: enough to sign in, which every start asks for anyway. */
function keepInMemory(): KeyedStore {
  const values = new Map<string, string>();
  return {
    get: (name) => values.get(name),
    set: (name, value) => values.set(name, value),
    remove: (name) => values.delete(name),
  };
}

/** What a full device no longer writes holds until the app closes: else nobody could sign in there, or out. */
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
 * A phone's database, else the browser's `localStorage`. IndexedDB wouldn't do: Safari freezes a page that is left together
 * with what it is just reading there, and every later page waits for that.
 */
export async function openKeyedStore(): Promise<KeyedStore> {
  try {
    return keepRefused(await openSqlite());
  } catch {
    forgetEarlierValues();
    return openOrKeepInMemory(() => localStorage); // everything waits for a store: a broken one must not stop the app
  }
}

/** Earlier versions kept a browser's values in IndexedDB, and with them a session that nobody would sign out of any more. */
function forgetEarlierValues(): void {
  try {
    indexedDB.deleteDatabase(database);
  } catch {
    return; // nor could they keep anything here
  }
}

/**
 * For what belongs to one session. Each tab of a browser has one of its own, and nobody else's; a phone has one app,
 * which finds the session again after the system has closed it.
 */
export function openSessionStore(device: Promise<KeyedStore>): Promise<KeyedStore> {
  const isPhone = nativePort<object | null>('CapacitorSQLite', null) !== null;
  return isPhone ? device : Promise.resolve(openOrKeepInMemory(() => sessionStorage));
}

function openOrKeepInMemory(find: () => Storage): KeyedStore {
  try {
    return keepRefused(openWebStorage(find()));
  } catch {
    return keepInMemory(); // the browser refuses it where it keeps nothing at all
  }
}
