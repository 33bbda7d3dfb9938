/*
 * Tests the storage from both ends: `StorageHelper` on the real browser stores, then
 * `openPhoneStore` on a fake SQLite plugin. Closing and reopening the app is imitated by building
 * a new helper or store over the same data, so whatever is still found was really written. The
 * fake plugin keeps its table in `rows`, and its two flags make it refuse connections or writes.
 */
import type { CapacitorSQLitePlugin } from '@capacitor-community/sqlite';
import { MissingTokenError } from '../../base/errors/errors';
import { fillStorage, openedStorage, tokenOf } from './fill-storage.testing';
import { WebStore } from './keyed-store';
import { openPhoneStore } from './open-phone-store';
import { StorageHelper } from './storage-helper';
import type { StorageGroup, StorageKey } from './storage-key';

describe('StorageHelper', () => {
  // Only the groups "user" and "practice" look into the token; any other group is simply put
  // before the name. A missing claim doesn't fail: the id becomes the text "undefined", as in
  // `user_undefined_dob`.
  it.each([
    ['device', {}, 'device_dob'],
    ['current-user', {}, 'current-user_dob'],
    ['user', { ptnrid: '42' }, 'user_42_dob'],
    ['user', {}, 'user_undefined_dob'],
    ['practice', { ClientCustomClaim: 7 }, 'practice_7_dob'],
    ['another', {}, 'another_dob'],
  ])('names what belongs to the group "%s" of %o: %s', (group, claims, name) => {
    const names: string[] = [];
    fillStorage(claims)
      .getKeyName({ name: 'dob', group: group as StorageGroup })
      .subscribe((found) => names.push(found));
    expect(names).toEqual([name]);
  });

  // `false` is stored as the non-empty text "false", so `read` doesn't mistake it for a missing
  // value. `undefined` has no JSON form: the browser stores the word "undefined", parsing it
  // fails, and `read` turns that into null.
  it.each([
    ['false', false, false],
    ['a time', new Date(0), '1970-01-01T00:00:00.000Z'],
    ['nothing', undefined, null],
  ])('gives back %s, even after the app was closed', (_, value, back) => {
    const key: StorageKey = StorageHelper.languageKey;
    fillStorage(null, [key, value]);
    expect(openedStorage().read(key)).toBe(back);
  });

  it('keeps two patients of one phone apart', () => {
    const storage = fillStorage();
    // Each token changes the name behind the same key, from `user_1_user-rid` to
    // `user_2_user-rid`. That's why the second round starts with null although the first has
    // written 1.
    for (const rid of [1, 2]) {
      storage.write(StorageHelper.tokenKey, tokenOf({ ptnrid: rid }));
      expect(storage.read(StorageHelper.UserRidKey)).toBeNull();
      storage.write(StorageHelper.UserRidKey, rid);
    }
    storage.write(StorageHelper.tokenKey, tokenOf({ ptnrid: 1 }));
    expect(storage.read(StorageHelper.UserRidKey)).toBe(1);
  });

  it('reads nothing of a patient while nobody is signed in, and refuses to change it', () => {
    const storage = fillStorage();
    expect(storage.read(StorageHelper.UserRidKey)).toBeNull();
    // Both methods defer their work, so the error thrown while the name is built reaches the
    // subscriber instead of the caller.
    const refused: unknown[] = [];
    const error = (failure: unknown) => refused.push(failure);
    storage.store(StorageHelper.UserRidKey, 1).subscribe({ error });
    storage.remove(StorageHelper.UserRidKey).subscribe({ error });
    expect(refused).toEqual([expect.any(MissingTokenError), expect.any(MissingTokenError)]);
  });

  it('sees what another tab has changed', () => {
    const storage = fillStorage(null, [StorageHelper.languageKey, 'en']);
    openedStorage().write(StorageHelper.languageKey, 'vi');
    expect(storage.read(StorageHelper.languageKey)).toBe('vi');
  });
});

// In the first case even touching the stores throws, in the second only writing does. The spies
// sit in functions so that they are set when the test runs, not when the table is built.
it.each([
  [
    'keeps nothing',
    () => (['localStorage', 'sessionStorage'] as const).map((kind) => vi.spyOn(globalThis, kind, 'get')),
  ],
  ['is full', () => [vi.spyOn(Storage.prototype, 'setItem')]],
])('serves a browser that %s until the page closes', (_, watch) => {
  // Must come before the spies, because it clears both stores and would throw itself.
  const storage = fillStorage();
  for (const door of watch())
    door.mockImplementation(() => {
      throw new DOMException('Not here');
    });
  // One key of the device and one of the session, so that both stores have to fall back on memory.
  const values = [
    [StorageHelper.languageKey, 'vi'],
    [StorageHelper.tokenKey, 'token'],
  ] as const;
  for (const [key, value] of values) storage.write(key, value);
  for (const [key, value] of values) expect(storage.read(key)).toBe(value);
  // The real stores must be back before their length can be read. Zero shows that the values lived
  // in memory only.
  vi.restoreAllMocks();
  expect([localStorage, sessionStorage].map(({ length }) => length)).toEqual([0, 0]);
});

describe('the phone’s database', () => {
  const rows = new Map<string, string>();
  let isConnected: boolean;
  let isFull: boolean;
  // Like the phone, refuses a second connection, and also refuses to close one that isn't there.
  // `openPhoneStore` has to survive the latter at a first start and avoid the former after a
  // reload.
  const connect = (shouldConnect: boolean) => () => {
    if (isConnected === shouldConnect) return Promise.reject(new Error('Connection tarnel already exists, or none'));
    isConnected = shouldConnect;
    return Promise.resolve();
  };
  // Tells the statements apart by their values: a name alone deletes, a name with a value inserts
  // or replaces.
  const write = ({ values: [name, value] }: { values: [string, string?] }) => {
    if (isFull) return Promise.reject(new Error('database or disk is full'));
    return Promise.resolve(value === undefined ? rows.delete(name) : rows.set(name, value));
  };
  const phone = {
    createConnection: connect(true),
    closeConnection: connect(false),
    open: () => Promise.resolve(),
    execute: () => Promise.resolve({}),
    run: vi.fn(write),
    query: vi.fn(({ statement, values: [pictures] }: { statement: string; values: string[] }) => {
      // With "<>" this keeps every row but the pictures, with "=" only the pictures.
      const found = [...rows].filter(([name]) => (name === pictures) !== statement.includes('<>'));
      return Promise.resolve({
        values: [{ ios_columns: ['value'] }, ...found.map(([name, value]) => ({ name, value }))],
      });
    }),
  };
  const open = () => openPhoneStore(phone as unknown as CapacitorSQLitePlugin);

  beforeEach(() => {
    rows.clear();
    [isConnected, isFull] = [false, false];
    vi.clearAllMocks();
  });

  it('is read once, and holds everything again when the page starts again', async () => {
    (await open()).set('device_language', '"vi"');
    const store = await open();
    expect([store.get('device_language'), store.get('device_other')]).toEqual(['"vi"', undefined]);
    store.remove('device_language');
    expect((await open()).get('device_language')).toBeUndefined();
    // One query for each of the three openings: `get` is answered from memory.
    expect(phone.query).toHaveBeenCalledTimes(3);
  });

  it('leaves nothing of a session that the phone had to keep elsewhere', async () => {
    localStorage.setItem('device-id', 'phone');
    new WebStore(() => localStorage).set('current-user_token', '"old"');
    const store = await open();
    expect(store.get('current-user_token')).toBeUndefined();
    // Only names with the prefix of a `WebStore` are deleted, so `device-id` stays.
    expect(Object.keys(localStorage)).toEqual(['device-id']);
  });

  it('gives its pictures only when somebody needs them, and does without those that it can’t read', async () => {
    rows.set('device_backgrounds', '{}');
    const store = await open();
    // Set after opening, which has used its own query by then, so the failure hits `loadPictures`.
    // Nothing is remembered of it, and the next call asks again.
    phone.query.mockRejectedValueOnce(new Error('Query: no such connection'));
    await store.loadPictures();
    expect(store.get('device_backgrounds')).toBeUndefined();
    await store.loadPictures();
    expect(store.get('device_backgrounds')).toBe('{}');
  });

  it('lets people sign in and out while it is full, and is written again once it has room', async () => {
    rows.set('token', 'old');
    const store = await open();
    isFull = true;
    store.remove('token');
    expect(store.get('token')).toBeUndefined();
    store.set('token', 'new');
    // Memory is ahead of the table here: neither the deletion nor "new" has arrived. Refused
    // changes aren't repeated; the row catches up when the same name is next written.
    expect([store.get('token'), rows.get('token')]).toEqual(['new', 'old']);
    isFull = false;
    store.set('token', 'newer');
    expect([store.get('token'), rows.get('token')]).toEqual(['newer', 'newer']);
  });
});
