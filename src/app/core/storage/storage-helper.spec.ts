import type { CapacitorSQLitePlugin } from '@capacitor-community/sqlite';
import { firstValueFrom, type Observable } from 'rxjs';
import { MissingTokenError } from '../../base/errors/errors';
import { keepRefused, openSqlite } from './keyed-store';
import { StorageHelper } from './storage-helper';
import type { StorageGroup, StorageKey } from './storage-key';

const tokenOf = (claims: object) => `.${btoa(JSON.stringify(claims))}.`;
const result = <T>(stream: Observable<T>) => firstValueFrom(stream);

describe('StorageHelper', () => {
  let storage: StorageHelper;

  beforeEach(() => {
    sessionStorage.clear();
    localStorage.clear();
    storage = new StorageHelper();
  });

  afterEach(() => {
    sessionStorage.clear();
    localStorage.clear();
  });

  it.each([
    ['device', {}, 'device_dob'],
    ['current-user', {}, 'current-user_dob'],
    ['user', { ptnrid: '42' }, 'user_42_dob'],
    ['user', {}, 'user_undefined_dob'],
    ['practice', { ClientCustomClaim: 7 }, 'practice_7_dob'],
    ['another', {}, 'another_dob'],
  ])('names what belongs to the group "%s" of %o: %s', async (group, claims, name) => {
    await result(storage.store(StorageHelper.tokenKey, tokenOf(claims)));
    expect(await result(storage.getKeyName({ name: 'dob', group: group as StorageGroup }))).toBe(name);
  });

  it.each([
    ['false', false, false],
    ['a time', new Date(0), '1970-01-01T00:00:00.000Z'],
    ['nothing', undefined, null],
  ])('gives back %s, even after the app was closed', async (_, value, back) => {
    const key: StorageKey = StorageHelper.languageKey;
    await result(storage.store(key, value));
    expect(await result(new StorageHelper().get(key))).toBe(back);
  });

  it('keeps two patients of one phone apart', async () => {
    for (const rid of [1, 2]) {
      await result(storage.store(StorageHelper.tokenKey, tokenOf({ ptnrid: rid })));
      expect(await result(storage.get(StorageHelper.UserRidKey))).toBeNull();
      await result(storage.store(StorageHelper.UserRidKey, rid));
    }
    await result(storage.store(StorageHelper.tokenKey, tokenOf({ ptnrid: 1 })));
    expect(await result(storage.get(StorageHelper.UserRidKey))).toBe(1);
  });

  it('reads nothing of a patient while nobody is signed in, and refuses to change it', async () => {
    expect(await result(storage.get(StorageHelper.UserRidKey))).toBeNull();
    await expect(result(storage.store(StorageHelper.UserRidKey, 1))).rejects.toThrow(MissingTokenError);
    await expect(result(storage.remove(StorageHelper.UserRidKey))).rejects.toThrow(MissingTokenError);
  });
});

it.each([
  [
    'keeps nothing',
    () => (['localStorage', 'sessionStorage'] as const).map((kind) => vi.spyOn(globalThis, kind, 'get')),
  ],
  ['is full', () => [vi.spyOn(Storage.prototype, 'setItem')]],
])('serves a browser that %s until the page closes', async (_, watch) => {
  for (const door of watch())
    door.mockImplementation(() => {
      throw new DOMException('Not here');
    });
  const storage = new StorageHelper();
  const values = [
    [StorageHelper.languageKey, 'vi'],
    [StorageHelper.tokenKey, 'token'],
  ] as const;
  for (const [key, value] of values) await result(storage.store(key, value));
  vi.restoreAllMocks();
  for (const [key, value] of values) expect(await result(storage.get(key))).toBe(value);
  expect([localStorage, sessionStorage].map(({ length }) => length)).toEqual([0, 0]);
});

it('finds everything again in the phone’s database when the page starts again', async () => {
  const rows = new Map<string, string>();
  let isConnected = false;
  const phone = {
    createConnection: () => {
      if (isConnected) return Promise.reject(new Error('Connection tarnel already exists'));
      isConnected = true;
      return Promise.resolve();
    },
    closeConnection: () => {
      if (!isConnected) return Promise.reject(new Error('No available connection'));
      isConnected = false;
      return Promise.resolve();
    },
    open: () => Promise.resolve(),
    execute: () => Promise.resolve({}),
    run: ({ values: [name, value] }: { values: [string, string] }) => Promise.resolve(rows.set(name, value)),
    query: ({ values: [name] }: { values: [string] }) =>
      Promise.resolve({ values: [{ ios_columns: ['value'] }, { value: rows.get(name) }] }),
  } as unknown as CapacitorSQLitePlugin;
  await (await openSqlite(phone)).set('device_language', '"vi"');
  expect(await (await openSqlite(phone)).get('device_language')).toBe('"vi"');
});

it('signs in and out on a phone that is full, and writes again once it has room', async () => {
  const written = new Map([['token', 'old']]);
  let isFull = true;
  const write = (act: () => unknown) => () => {
    if (isFull) throw new Error('database or disk is full');
    return act();
  };
  const store = keepRefused({
    get: (name) => written.get(name),
    set: (name, value) => write(() => written.set(name, value))(),
    remove: (name) => write(() => written.delete(name))(),
  });
  await store.remove('token');
  expect(await store.get('token')).toBe('');
  await store.set('token', 'new');
  expect(await store.get('token')).toBe('new');
  expect(written.get('token')).toBe('old');
  isFull = false;
  await store.set('token', 'newer');
  expect([await store.get('token'), written.get('token')]).toEqual(['newer', 'newer']);
});
