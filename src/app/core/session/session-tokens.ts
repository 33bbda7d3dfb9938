import { inject, Injectable, Injector } from '@angular/core';
import { BehaviorSubject, filter, skip, Subject } from 'rxjs';
import type { UserApiToken } from '../../api/portal/sign-in';
import { Overlays } from '../../base/feedback/overlays';
import { deleteOpenedDocuments } from '../../base/native/opened-documents';
import { StorageHelper } from '../storage/storage-helper';
import { StorageGroup, type StorageKey } from '../storage/storage-key';
import { JwtHelper } from '../token/jwt-helper';
import { InactivityWatch } from './inactivity-watch';

const forgotten = (Object.values(StorageHelper) as StorageKey[]).filter((key) => key.isForgottenAtSignOut);
/** The values of one patient that a sign-out deletes. */
export const usersOwn = forgotten.filter(({ group }) => group === StorageGroup.User);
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

  /** Emits when nothing of the last person may stay in memory: at the sign-out, and when another session begins. */
  readonly forgotten$ = new Subject<void>();

  /** Emits when a session begins: before the questions that may follow a sign-in. */
  readonly sessionBegun$ = new Subject<void>();

  areStored(): boolean {
    return !!this.storage.read(StorageHelper.tokenKey);
  }

  /** Begins a session. Other values of the person are stored after it: their names are made from the token. */
  open(pair: UserApiToken): void {
    this.store(pair);
    this.forgotten$.next();
    this.storage.write(StorageHelper.patientUidKey, JwtHelper.getPatientUid(pair.token));
    this.storage.write(StorageHelper.UserRidKey, JwtHelper.getUserId(pair.token));
    // Removes a step that a tap during the last sign-out may have stored: the next patient would miss questions.
    this.storage.delete(StorageHelper.onboardingStepKey);
    this.injector.get(InactivityWatch).start(); // only here, not in `store`: a renewed token is no sign of the patient
    this.sessionBegun$.next();
    this.overlays.closeAllOverlays();
    deleteOpenedDocuments(); // of another account, or of a session whose end was cut off
  }

  /** Replaces the stored tokens. Without a new refresh token the old one stays. */
  store({ token, refreshToken }: Pick<UserApiToken, 'token'> & Partial<UserApiToken>): void {
    // The token comes after what is read from it: one that can't be read changes nothing.
    this.storage.write(StorageHelper.personaKey, JwtHelper.getUserPersonaFromType(token));
    this.storage.write(StorageHelper.accessLevelKey, JwtHelper.getAccessLevel(token));
    this.storage.write(StorageHelper.tokenKey, token);
    if (refreshToken) this.storage.write(StorageHelper.refreshTokenKey, refreshToken);
  }

  /** Deletes all keys that `StorageHelper` marks `untilSignOut`, with the token, and then the opened documents. */
  forget(): void {
    this.overlays.endSession();
    this.forgetUser();
    for (const key of theSessions) this.storage.delete(key);
    deleteOpenedDocuments();
    this.forgotten$.next();
  }

  /** Deletes the user's own keys. Must run before the token is deleted or replaced: their names are made from it. */
  forgetUser(): void {
    try {
      for (const key of usersOwn) this.storage.delete(key);
    } catch {
      return; // nobody is signed in, or the token can't be read
    }
  }
}
