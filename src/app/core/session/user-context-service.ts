import { inject, Injectable } from '@angular/core';
import { map, type Observable, switchMap } from 'rxjs';
import { StorageHelper } from '../storage/storage-helper';
import { JwtHelper } from './jwt-helper';
import { hasLimitedAccess } from './persona';

/** What the practice lets a person do, as the access token names it. */
export type Role = 'Billing' | 'Messaging' | 'Telehealth';

/** Who is signed in, and what they may do. Read anew each time: the next one on this phone may be somebody else. */
@Injectable({ providedIn: 'root' })
export class UserContextService {
  private readonly storage = inject(StorageHelper);
  private readonly token$ = this.storage.get(StorageHelper.tokenKey);

  readonly patientUid$ = this.storage.get(StorageHelper.patientUidKey);
  /** Fails at once while nobody is signed in. */
  readonly requiredPatientUid$ = this.patientUid$.pipe(
    map((patientUid) => {
      if (!patientUid) throw new Error('Patient UID not found. User may need to log in again.');
      return patientUid;
    }),
  );
  /** The practice. */
  readonly clientId$ = this.token$.pipe(map((token) => JwtHelper.getClientId(token)));
  readonly patientRid$ = this.token$.pipe(map((token) => JwtHelper.getPatientRid(token)));
  /** Null: not known, which bars nobody. */
  readonly accessLevel$ = this.storage.get(StorageHelper.accessLevelKey);

  /** Calls a service about the patient's record. While nobody is signed in, the service's client refuses the call. */
  forPatient<T>(call: (patientUid: string) => Observable<T>): Observable<T> {
    return (this.patientUid$ as Observable<string>).pipe(switchMap(call));
  }

  /** The same for calls about the person who has signed in, who may act for the patient. */
  forUser<T>(call: (userId: number) => Observable<T>): Observable<T> {
    return (this.storage.get(StorageHelper.UserRidKey) as Observable<number>).pipe(switchMap(call));
  }

  /** True for somebody who only joins a patient's visit. */
  isGuest(): Observable<boolean> {
    return this.token$.pipe(map((token) => !!token && JwtHelper.isGuest(token)));
  }

  /** True for who only pays or accompanies a patient, or may do nothing any more. */
  isLimited(): Observable<boolean> {
    return this.accessLevel$.pipe(map(hasLimitedAccess));
  }

  /** Fails while nobody is signed in. */
  hasRole(role: Role): Observable<boolean> {
    return this.token$.pipe(map((token) => JwtHelper.hasRole(JwtHelper.decodeToken(token), role)));
  }
}
