import type { CapacitorSQLitePlugin } from '@capacitor-community/sqlite';
import { nativePort } from '../../base/native/native-port';
import { keyOf, type PhoneStore } from './keyed-store';

const database = 'tarnel';
const table = 'tarnel_db';
const pictures = 'device_backgrounds';

/**
 * Reads the phone's database, which survives when the system deletes web data; fails if that can't be done. From then on
 * nobody waits for it: the values stay in memory, and changes are written through. What a full phone doesn't write lasts
 * until the app closes.
 */
export async function openPhoneStore(
  sqlite = nativePort<CapacitorSQLitePlugin | null>('CapacitorSQLite', null),
): Promise<PhoneStore> {
  if (!sqlite) throw new Error('Only on the phone');
  // Closes a connection left by the page before a reload: the phone would refuse a second one.
  await sqlite.closeConnection({ database }).catch(() => undefined);
  await sqlite.createConnection({ database });
  await sqlite.open({ database });
  await sqlite.execute({
    database,
    statements: `CREATE TABLE IF NOT EXISTS ${table} (name TEXT PRIMARY KEY, value TEXT)`,
  });
  const known = new Map<string, string>();
  const read = async (comparison: '=' | '<>') => {
    const statement = `SELECT name, value FROM ${table} WHERE name ${comparison} ?`;
    const rows = (await sqlite.query({ database, statement, values: [pictures] })).values as Record<string, string>[];
    // On iOS the first row holds the column names.
    for (const { name, value } of rows) if (name !== undefined && value !== undefined) known.set(name, value);
  };
  const write = (statement: string, ...values: string[]) => {
    sqlite.run({ database, statement, values }).catch(() => undefined);
  };
  await read('<>');
  // Deletes what a start without the database has kept in a `WebStore`: that session is over.
  for (const key of Object.keys(localStorage)) if (key.startsWith(keyOf(''))) localStorage.removeItem(key);
  return {
    get: (name) => known.get(name),
    set: (name, value) => {
      known.set(name, value);
      write(`INSERT OR REPLACE INTO ${table} (name, value) VALUES (?, ?)`, name, value);
    },
    remove: (name) => {
      known.delete(name);
      write(`DELETE FROM ${table} WHERE name = ?`, name);
    },
    // Pictures that can't be read count as missing: they are then downloaded again.
    loadPictures: () => (known.has(pictures) ? Promise.resolve() : read('=').catch(() => undefined)),
  };
}
