import { inject, Injectable } from '@angular/core';
import { catchError, forkJoin, map, type Observable, of, switchMap } from 'rxjs';
import { StorageHelper } from '../storage/storage-helper';
import { JwtHelper } from './jwt-helper';

/**
 * How long a saved visit counts. Some practices never end a visit, and the next day another person may hold the phone.
 */
const lifetimeMs = 3 * 60 * 60_000;
/** Stored instead of a patient's uid. */
const guest = 'guest';

/**
 * The running visit, stored on the device. It survives a sign-out, but only its own patient or guest can return to it.
 */
@Injectable({ providedIn: 'root' })
export class SavedVisit {
  private readonly storage = inject(StorageHelper);

  read<T extends object>(): Observable<T | null> {
    const saved$ = this.storage.get(StorageHelper.telehealthSessionData) as Observable<
      (T & { patientUid?: string; savedAt?: number }) | null
    >;
    return forkJoin([saved$, this.patientUid$()]).pipe(
      map(([saved, signedIn]) => {
        if (!saved) return null;
        const { patientUid, savedAt = Date.now(), ...visit } = saved;
        const isSomebodyElses = patientUid && signedIn && patientUid !== signedIn;
        const isOld = Date.now() - savedAt > lifetimeMs;
        return isSomebodyElses || isOld ? null : (visit as unknown as T);
      }),
    );
  }

  store(visit: object): Observable<unknown> {
    return this.patientUid$().pipe(
      switchMap((patientUid) =>
        this.storage.store(StorageHelper.telehealthSessionData, { ...visit, patientUid, savedAt: Date.now() }),
      ),
    );
  }

  remove(): Observable<unknown> {
    return this.storage.remove(StorageHelper.telehealthSessionData);
  }

  private patientUid$(): Observable<string | undefined> {
    return this.storage.get(StorageHelper.tokenKey).pipe(
      map((token) => (JwtHelper.isGuest(token) ? guest : JwtHelper.getPatientUid(token))),
      catchError(() => of(undefined)), // nobody is signed in, or the token can't be read
    );
  }
}
