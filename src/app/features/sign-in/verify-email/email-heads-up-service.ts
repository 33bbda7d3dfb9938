/*
 * Decides whether a person may go on or has to be asked about their email address first.
 * `showHeadsUpIfNeeded()` takes the addresses and the verified flag from `loadData()`, and either
 * emits true at once or opens the prompt and emits its answer. Both the loading and the prompt
 * write their result to `data`, which spares later calls the requests until `reset()` empties it.
 */
import { inject, Injectable } from '@angular/core';
import { defer, finalize, forkJoin, from, map, type Observable, of, ReplaySubject, switchMap, tap } from 'rxjs';
import type { PatientEmail } from '../../../api/portal/patient-demographics';
import { PortalV2PortalAccountApi } from '../../../api/portal-v2/portal-v2-portal-account-api';
import { Overlays } from '../../../base/feedback/overlays';
import { EmailHeadsUp } from '../../../core/guards/email-heads-up';
import { IdleService } from '../../../core/idle/idle-service';
import { PatientDetailsService } from '../../../core/session/patient-details-service';
import { UntilSignOut } from '../../../core/session/until-sign-out';
import { UserContextService } from '../../../core/session/user-context-service';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { Persona } from '../../../core/token/persona';
import { syncEmailsWithStoredPortalEmail } from '../../../shared/forms/sync-emails-with-stored-portal-email';

interface EmailData {
  readonly emails: readonly PatientEmail[];
  readonly verified: boolean;
}

/** Asks the signed-in person to verify their email address, unless it is verified. */
@Injectable({ providedIn: 'root' })
export class EmailHeadsUpService extends EmailHeadsUp {
  private readonly accounts = inject(PortalV2PortalAccountApi);
  private readonly idle = inject(IdleService);
  private readonly overlays = inject(Overlays);
  private readonly patientDetails = inject(PatientDetailsService);
  private readonly storage = inject(StorageHelper);
  private readonly userContext = inject(UserContextService);
  /**
   * Null means that nothing is remembered, so the next `loadData()` asks the server.
   */
  private readonly data = new UntilSignOut<EmailData | null>(() => null);

  reset(): void {
    this.data.next(null);
  }

  showHeadsUpIfNeeded(): Observable<boolean> {
    return this.loadData().pipe(switchMap(({ emails, verified }) => (verified ? of(true) : this.askToVerify(emails))));
  }

  loadData(): Observable<EmailData> {
    // Remembered data is used even if it says "not verified": the prompt then opens again without
    // new requests.
    if (this.data.value) return of(this.data.value);
    return this.userContext.requiredPatientUid$.pipe(
      switchMap((uid) =>
        forkJoin([this.patientDetails.get(), this.accounts.v2PatientsPatientUidPortalAccountGet(uid)]),
      ),
      switchMap(([{ emails }, { isEmailVerified }]) => {
        // Guardians and guarantors aren't shown the patient's own address, and get no code there.
        const isPatient = (this.storage.read(StorageHelper.personaKey) ?? Persona.Patient) === Persona.Patient;
        // For anybody but the patient the Portal entry is dropped before the merge with the stored
        // address, and the other types stay.
        const own = isPatient ? emails : emails?.filter(({ type }) => type !== 'Portal');
        return syncEmailsWithStoredPortalEmail(this.storage, own).pipe(
          map((merged) => ({ emails: merged, verified: isEmailVerified })),
        );
      }),
      tap((data) => {
        this.data.next(data);
      }),
    );
  }

  private askToVerify(emails: readonly PatientEmail[]): Observable<boolean> {
    // Nothing opens before somebody subscribes, and each subscription gets a prompt and an `over$`
    // of its own.
    return defer(() => {
      // Replays its signal, because the component is loaded on demand and may subscribe only after
      // the caller has gone.
      const over$ = new ReplaySubject<void>(1);
      this.idle.forceIdle = true; // inactivity counts in a video visit, too
      const answer = this.overlays.openModal<boolean>(
        () => import('./email-heads-up-component').then((m) => m.EmailHeadsUpComponent),
        { emails, over$ },
        { cssClass: 'modal-fullscreen', backdropDismiss: false, keyboardClose: false },
      );
      return from(answer).pipe(
        map((isVerified) => isVerified === true),
        tap((verified) => {
          // After a yes the next call passes without a prompt. After a no the addresses are kept
          // for the next prompt.
          this.data.next({ emails, verified });
        }),
        finalize(() => {
          // Runs after an answer, a failure and an unsubscribing alike. In the last case the modal
          // is still open, and this signal is what tells it to close.
          over$.next();
          this.idle.forceIdle = false;
        }),
      );
    });
  }
}
