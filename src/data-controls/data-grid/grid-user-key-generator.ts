import { InjectionToken } from '@angular/core';
import type { Observable } from 'rxjs';

/** The keys under which one person's layout of a grid is stored. */
export type StorageKeys = readonly [local: string, session: string];

/** Provided by a host to have layouts stored, under other keys for each person. */
export const GridUserKeyGenerator = new InjectionToken<{
  getUserKeyAndClientUserKey(baseKey: string): Observable<StorageKeys>;
}>('GridUserKeyGenerator');
