import { Injector } from '@angular/core';
import { JwtHelper } from '../token/jwt-helper';
import { StorageHelper } from './storage-helper';
import type { StorageKey } from './storage-key';

export type Stored = readonly [key: StorageKey, value: unknown];

/** An access token with these claims. */
export const tokenOf = (claims: object) => `.${btoa(JSON.stringify(claims))}.`;

/** The storage as the app finds it when it starts. */
export const openedStorage = () => Injector.create({ providers: [{ provide: StorageHelper }] }).get(StorageHelper);

/**
 * Replaces all that the device has stored, for a spec. With `claims` somebody is signed in; `sub` is the patient's uid.
 * Null instead: nobody is.
 */
export function fillStorage(
  claims: Readonly<Record<string, unknown>> | null = null,
  ...values: readonly Stored[]
): StorageHelper {
  for (const kept of [localStorage, sessionStorage]) kept.clear();
  const storage = openedStorage();
  if (claims) {
    storage.write(StorageHelper.tokenKey, tokenOf(claims)); // first, because it names the patient's own values
    storage.write(StorageHelper.patientUidKey, JwtHelper.getPatientUid(tokenOf(claims)));
  }
  for (const [key, value] of values) storage.write(key, value);
  return storage;
}
