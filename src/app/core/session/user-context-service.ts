import { inject, Injectable } from '@angular/core';
import { map, type Observable, switchMap } from 'rxjs';
import { StorageHelper } from '../storage/storage-helper';
import { JwtHelper } from './jwt-helper';
import { hasLimitedAccess } from './persona';

/** Features that the practice allows a person, as the access token names them. */
export type Role = 'Billing' | 'Messaging' | 'Telehealth';

/** Who is signed in, and what they may do. Read again each time: the person may change. */
@Injectable({ providedIn: 'root' })
export class UserContextService {
  private readonly storage = inject(StorageHelper);
  private readonly token$ = this.storage.get(StorageHelper.tokenKey);

  readonly patientUid$ = this.storage.get(StorageHelper.patientUidKey);
  /** Fails at once if nobody is signed in. */
  readonly requiredPatientUid$ = this.patientUid$.pipe(
    map((patientUid) => {
      if (!patientUid) throw new Error('Patient UID not found. User may need to log in again.');
      return patientUid;
    }),
  );
  /** The practice's id. */
  readonly clientId$ = this.token$.pipe(map((token) => JwtHelper.getClientId(token)));
  readonly patientRid$ = this.token$.pipe(map((token) => JwtHelper.getPatientRid(token)));
  /** Null if unknown, which excludes the person from nothing. */
  readonly accessLevel$ = this.storage.get(StorageHelper.accessLevelKey);

  /** Calls a service about the patient's record. The service's client refuses the call if nobody is signed in. */
  forPatient<T>(call: (patientUid: string) => Observable<T>): Observable<T> {
    return (this.patientUid$ as Observable<string>).pipe(switchMap(call));
  }

  /** Calls a service about the person who is signed in, who may be acting for the patient. */
  forUser<T>(call: (userId: number) => Observable<T>): Observable<T> {
    return (this.storage.get(StorageHelper.UserRidKey) as Observable<number>).pipe(switchMap(call));
  }

  /** Whether somebody has only joined a patient's visit by a link. */
  isGuest(): Observable<boolean> {
    return this.token$.pipe(map((token) => !!token && JwtHelper.isGuest(token)));
  }

  /** Whether somebody only pays for or accompanies a patient, or has no access any more. */
  isLimited(): Observable<boolean> {
    return this.accessLevel$.pipe(map(hasLimitedAccess));
  }

  /** Fails if nobody is signed in. */
  hasRole(role: Role): Observable<boolean> {
    return this.token$.pipe(map((token) => JwtHelper.hasRole(JwtHelper.decodeToken(token), role)));
  }
}
