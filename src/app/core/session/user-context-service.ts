import { inject, Injectable } from '@angular/core';
import { map, type Observable, switchMap } from 'rxjs';
import { StorageHelper } from '../storage/storage-helper';
import { JwtHelper } from '../token/jwt-helper';
import { type AccessLevel, hasLimitedAccess } from '../token/persona';

/** Features that the practice allows a person, as the access token names them. */
export type Role = 'Billing' | 'Messaging' | 'Telehealth';

/**
 * Who is signed in at this moment, and what they may do. The person may change: so ask at each use, in a stream inside
 * `defer` or an operator. The answers never fail; a token that can't be read is nobody's.
 */
@Injectable({ providedIn: 'root' })
export class UserContextService {
  private readonly storage = inject(StorageHelper);

  readonly patientUid$ = this.storage.get(StorageHelper.patientUidKey);
  /** Fails at once if nobody is signed in. */
  readonly requiredPatientUid$ = this.patientUid$.pipe(
    map((patientUid) => {
      if (!patientUid) throw new Error('Patient UID not found. User may need to log in again.');
      return patientUid;
    }),
  );
  /** The practice's id. Fails if nobody is signed in, as `patientRid$` does. */
  readonly clientId$ = this.storage.get(StorageHelper.tokenKey).pipe(map((token) => JwtHelper.getClientId(token)));
  readonly patientRid$ = this.storage.get(StorageHelper.tokenKey).pipe(map((token) => JwtHelper.getPatientRid(token)));

  /** Null if nobody is signed in. */
  get token(): string | null {
    return this.storage.read(StorageHelper.tokenKey);
  }

  /** Null if unknown, which excludes the person from nothing. */
  get accessLevel(): AccessLevel | null {
    return this.storage.read(StorageHelper.accessLevelKey);
  }

  /** Whether somebody has only joined a patient's visit by a link. */
  get isGuest(): boolean {
    return this.tokenTells(JwtHelper.isGuest);
  }

  /** Whether the token only allows to set up an account. */
  get isSettingUpAccount(): boolean {
    return this.tokenTells(JwtHelper.isAccountSetupScope);
  }

  /** Whether somebody only pays for or accompanies a patient, or has no access any more. */
  get isLimited(): boolean {
    return hasLimitedAccess(this.accessLevel);
  }

  hasRole(role: Role): boolean {
    return this.tokenTells((token) => JwtHelper.hasRole(JwtHelper.decodeToken(token), role));
  }

  /** Calls a service about the patient's record. The service's client refuses the call if nobody is signed in. */
  forPatient<T>(call: (patientUid: string) => Observable<T>): Observable<T> {
    return (this.patientUid$ as Observable<string>).pipe(switchMap(call));
  }

  /** Calls a service about the person who is signed in, who may be acting for the patient. */
  forUser<T>(call: (userId: number) => Observable<T>): Observable<T> {
    return (this.storage.get(StorageHelper.UserRidKey) as Observable<number>).pipe(switchMap(call));
  }

  private tokenTells(read: (token: string | null) => boolean): boolean {
    try {
      return read(this.token);
    } catch {
      return false;
    }
  }
}
