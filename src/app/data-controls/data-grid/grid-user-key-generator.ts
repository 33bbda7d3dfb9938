import { InjectionToken } from '@angular/core';
import type { Observable } from 'rxjs';

/** The names under which one person's layout of a grid is kept. */
export type StorageKeys = readonly [local: string, session: string];

/** Provided by a host that wants layouts stored, each person's apart. */
export const GridUserKeyGenerator = new InjectionToken<{
  getUserKeyAndClientUserKey(baseKey: string): Observable<StorageKeys>;
}>('GridUserKeyGenerator');
