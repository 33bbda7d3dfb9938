import { inject, Injectable } from '@angular/core';
import { catchError, forkJoin, map, type Observable, of, switchMap } from 'rxjs';
import { StorageHelper } from '../storage/storage-helper';
import { JwtHelper } from './jwt-helper';

/** In the place of a patient's uid. */
const guest = 'guest';

/** A running visit as the device keeps it. It outlives a sign-out, but only its own patient or guest finds back into it. */
@Injectable({ providedIn: 'root' })
export class SavedVisit {
  private readonly storage = inject(StorageHelper);

  read<T extends object>(): Observable<T | null> {
    const saved$ = this.storage.get(StorageHelper.telehealthSessionData) as Observable<
      (T & { patientUid?: string }) | null
    >;
    return forkJoin([saved$, this.patientUid$()]).pipe(
      map(([saved, signedIn]) => {
        if (!saved) return null;
        const { patientUid, ...visit } = saved;
        const isSomebodyElses = patientUid && signedIn && patientUid !== signedIn;
        return isSomebodyElses ? null : (visit as unknown as T);
      }),
    );
  }

  store(visit: object): Observable<unknown> {
    return this.patientUid$().pipe(
      switchMap((patientUid) => this.storage.store(StorageHelper.telehealthSessionData, { ...visit, patientUid })),
    );
  }

  remove(): Observable<unknown> {
    return this.storage.remove(StorageHelper.telehealthSessionData);
  }

  private patientUid$(): Observable<string | undefined> {
    return this.storage.get(StorageHelper.tokenKey).pipe(
      map((token) => (JwtHelper.isGuest(token) ? guest : JwtHelper.getPatientUid(token))),
      catchError(() => of(undefined)), // nobody, or a token that can't be read
    );
  }
}
