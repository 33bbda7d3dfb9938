import { inject, Injectable, Injector } from '@angular/core';
import {
  BehaviorSubject,
  catchError,
  defer,
  filter,
  finalize,
  forkJoin,
  map,
  type Observable,
  of,
  skip,
  Subject,
  switchMap,
  tap,
} from 'rxjs';
import type { UserApiToken } from '../../api/portal/sign-in';
import { Overlays } from '../../base/feedback/overlays';
import { deleteOpenedDocuments } from '../../base/native/opened-documents';
import { StorageHelper } from '../storage/storage-helper';
import { StorageGroup, type StorageKey } from '../storage/storage-key';
import { InactivityWatch } from './inactivity-watch';
import { JwtHelper } from './jwt-helper';

const forgotten = (Object.values(StorageHelper) as StorageKey[]).filter((key) => key.isForgottenAtSignOut);
const usersOwn = forgotten.filter(({ group }) => group === StorageGroup.User);
const theSessions = forgotten.filter(({ group }) => group !== StorageGroup.User);

/**
 * The only writer of the tokens; everybody can read them by their keys. When a session begins or ends, it also closes
 * all overlays.
 */
@Injectable({ providedIn: 'root' })
export class SessionTokens {
  private readonly storage = inject(StorageHelper);
  private readonly overlays = inject(Overlays);
  private readonly injector = inject(Injector);

  /** Null until the first sign-in or sign-out; true after a complete sign-in, false after each sign-out. */
  readonly loggedInStatus$ = new BehaviorSubject<boolean | null>(null);

  /** Emits false at each sign-out that comes after subscribing. */
  readonly signedOut$ = this.loggedInStatus$.pipe(
    skip(1), // the present state
    filter((isSignedIn) => isSignedIn === false),
  );

  /** Emits when a session begins: before the questions that may follow a sign-in. */
  readonly begun$ = new Subject<void>();

  areStored(): Observable<boolean> {
    return this.storage.get(StorageHelper.tokenKey).pipe(map((token) => !!token));
  }

  /** Begins a session. `userData` are further changes to the user's stored values. */
  open(pair: UserApiToken, userData: readonly Observable<unknown>[] = []): Observable<unknown> {
    return this.store(pair).pipe(
      tap(() => {
        // only here, not in `store`: a renewed token is no sign that the patient is there
        this.injector.get(InactivityWatch).start();
        this.begun$.next();
        this.overlays.closeAllOverlays();
        deleteOpenedDocuments(); // of another account, or of a session whose end was cut off
      }),
      // After the token is stored, because the names of these keys are made from it.
      switchMap(() =>
        forkJoin([
          this.storage.store(StorageHelper.patientUidKey, JwtHelper.getPatientUid(pair.token)),
          this.storage.store(StorageHelper.UserRidKey, JwtHelper.getUserId(pair.token)),
          // Removes a step that a tap during the last sign-out may have stored: the next patient would miss questions.
          this.storage.remove(StorageHelper.onboardingStepKey),
          ...userData,
        ]),
      ),
    );
  }

  /** Replaces the stored tokens. Without a new refresh token the old one stays. */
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

  /** Deletes all keys that `StorageHelper` marks `untilSignOut`, with the token, and then the opened documents. */
  forget(): Observable<unknown> {
    return defer(() => {
      this.overlays.endSession();
      return this.forgetUser();
    }).pipe(
      switchMap(() => forkJoin(theSessions.map((key) => this.storage.remove(key)))),
      finalize(deleteOpenedDocuments),
    );
  }

  /** Deletes the user's own keys. Must run before the token is deleted: their names are made from it. */
  forgetUser(): Observable<unknown> {
    return this.storage.getKeyName(StorageHelper.patientUidKey).pipe(
      map(() => true),
      catchError(() => of(false)),
      switchMap((isReadable) => (isReadable ? forkJoin(this.forgetUserData()) : of(null))),
    );
  }

  /** The deletions that `forgetUser` runs. */
  forgetUserData(): Observable<unknown>[] {
    return usersOwn.map((key) => this.storage.remove(key));
  }
}
