import { inject, Injectable, Injector } from '@angular/core';
import { BehaviorSubject, catchError, defer, forkJoin, map, type Observable, of, switchMap, tap } from 'rxjs';
import type { UserApiToken } from '../../api/portal/sign-in';
import { Overlays } from '../../base/feedback/overlays';
import { StorageHelper } from '../storage/storage-helper';
import { StorageGroup, type StorageKey } from '../storage/storage-key';
import { InactivityWatch } from './inactivity-watch';
import { JwtHelper } from './jwt-helper';

const forgotten = (Object.values(StorageHelper) as StorageKey[]).filter((key) => key.isForgottenAtSignOut);
const usersOwn = forgotten.filter(({ group }) => group === StorageGroup.User);
const theSessions = forgotten.filter(({ group }) => group !== StorageGroup.User);

/**
 * Keeps the tokens of whoever is signed in. Nobody else writes them; everybody reads them by their keys.
 * Where a session begins or ends, what lies over the page closes: it was asked of somebody else.
 */
@Injectable({ providedIn: 'root' })
export class SessionTokens {
  private readonly storage = inject(StorageHelper);
  private readonly overlays = inject(Overlays);
  private readonly injector = inject(Injector);

  /** Null until somebody has signed in or out; true once a sign-in is complete, false after each sign-out. */
  readonly loggedInStatus$ = new BehaviorSubject<boolean | null>(null);

  areStored(): Observable<boolean> {
    return this.storage.get(StorageHelper.tokenKey).pipe(map((token) => !!token));
  }

  /** Begins a session, wherever its tokens come from. `userData` are further changes of the user's own keys. */
  open(pair: UserApiToken, userData: readonly Observable<unknown>[] = []): Observable<unknown> {
    return this.store(pair).pipe(
      tap(() => {
        this.injector.get(InactivityWatch).start(); // renewed tokens don't: nobody has touched the phone for them
        this.overlays.closeAllOverlays();
      }),
      // Only now: the names of these keys are made from the token.
      switchMap(() =>
        forkJoin([
          this.storage.store(StorageHelper.patientUidKey, JwtHelper.getPatientUid(pair.token)),
          this.storage.store(StorageHelper.UserRidKey, JwtHelper.getUserId(pair.token)),
          // Whoever taps on while a session ends leaves a step behind; the next one would pass over its questions.
          this.storage.remove(StorageHelper.onboardingStepKey),
          ...userData,
        ]),
      ),
    );
  }

  /** Takes the place of the tokens that there are; without a new refresh token the old one stays. */
  store({ token, refreshToken }: Pick<UserApiToken, 'token'> & Partial<UserApiToken>): Observable<unknown> {
    return defer(() =>
      forkJoin([
        this.storage.store(StorageHelper.tokenKey, token),
        this.storage.store(StorageHelper.personaKey, JwtHelper.getUserPersonaFromType(token)),
        this.storage.store(StorageHelper.accessLevelKey, JwtHelper.getAccessLevel(token)),
        refreshToken ? this.storage.store(StorageHelper.refreshTokenKey, refreshToken) : of(null),
      ]),
    );
  }

  /** Removes what belongs to the session: each key in `StorageHelper` says whether it does. */
  forget(): Observable<unknown> {
    return defer(() => {
      this.overlays.closeAllOverlays();
      return this.forgetUser();
    }).pipe(switchMap(() => forkJoin(theSessions.map((key) => this.storage.remove(key)))));
  }

  /** Goes before the token: the names of the user's keys are made from it. One that can't be read names none. */
  forgetUser(): Observable<unknown> {
    return this.storage.getKeyName(StorageHelper.patientUidKey).pipe(
      map(() => true),
      catchError(() => of(false)),
      switchMap((isReadable) => (isReadable ? forkJoin(this.forgetUserData()) : of(null))),
    );
  }

  /** The steps of `forgetUser`: none of it has started yet. */
  forgetUserData(): Observable<unknown>[] {
    return usersOwn.map((key) => this.storage.remove(key));
  }
}
