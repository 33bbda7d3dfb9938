import { inject, Injectable } from '@angular/core';
import { StorageHelper } from '../storage/storage-helper';
import { JwtHelper } from '../token/jwt-helper';
import { UserContextService } from './user-context-service';

/**
 * How long a saved visit counts. Some practices never end a visit, and the next day another person may hold the phone.
 */
const lifetimeMs = 3 * 60 * 60_000;
/** Stored instead of a patient's uid. */
const guest = 'guest';

/** What the session knows of a saved visit: its page stores more. */
export interface Visit {
  readonly activeSession?: VisitAddress | null;
  readonly waitRoom?: { readonly providerStarted: boolean };
}

/** The query of a visit's address. `linkId` and `practiceRoute` lead a guest back to the lobby. */
export interface VisitAddress {
  readonly sessionId?: string;
  readonly linkId?: string;
  readonly practiceRoute?: string;
}

interface Saved extends Visit {
  readonly patientUid?: string;
  readonly savedAt?: number;
}

/**
 * The running visit, stored on the device. It survives a sign-out, but only its own patient or guest can return to it.
 */
@Injectable({ providedIn: 'root' })
export class SavedVisit {
  private readonly storage = inject(StorageHelper);
  private readonly userContext = inject(UserContextService);

  read(): Visit | null {
    const saved: Saved | null = this.storage.read(StorageHelper.telehealthSessionData);
    if (!saved) return null;
    const { patientUid, savedAt = Date.now(), ...visit } = saved;
    const signedIn = this.getPatientUid();
    const isSomebodyElses = patientUid && signedIn && patientUid !== signedIn;
    const isOld = Date.now() - savedAt > lifetimeMs;
    return isSomebodyElses || isOld ? null : visit;
  }

  store(visit: object): void {
    const patientUid = this.getPatientUid();
    this.storage.write(StorageHelper.telehealthSessionData, { ...visit, patientUid, savedAt: Date.now() });
  }

  remove(): void {
    this.storage.delete(StorageHelper.telehealthSessionData);
  }

  /** Undefined if nobody is signed in, or the token can't be read. */
  private getPatientUid(): string | undefined {
    if (this.userContext.isGuest) return guest;
    try {
      return JwtHelper.getPatientUid(this.userContext.token);
    } catch {
      return undefined;
    }
  }
}
