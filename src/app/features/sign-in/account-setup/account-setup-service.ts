import { inject, Injectable } from '@angular/core';
import { catchError, delay, filter, forkJoin, from, map, type Observable, of, switchMap } from 'rxjs';
import type { AccountSetupRequest } from '../../../api/portal-v2/account-activation';
import type { PortalAccountDto } from '../../../api/portal-v2/portal-account';
import { PortalV2PortalAccountApi } from '../../../api/portal-v2/portal-v2-portal-account-api';
import { ContactPracticeError } from '../../../core/errors/errors';
import { AuthService } from '../../../core/session/auth-service';
import { JwtHelper } from '../../../core/session/jwt-helper';
import { PatientDetailsService } from '../../../core/session/patient-details-service';
import { StorageHelper } from '../../../core/storage/storage-helper';

interface PortalEmail {
  readonly email: string;
  readonly isVerified: boolean;
}

/** The service wants a moment between the checks and the new account. */
const pauseMs = 3000;

/** Makes the account, and of whoever has just activated it somebody who is signed in. */
@Injectable()
export class AccountSetupService {
  private readonly accounts = inject(PortalV2PortalAccountApi);
  private readonly auth = inject(AuthService);
  private readonly patientDetails = inject(PatientDetailsService);
  private readonly storage = inject(StorageHelper);
  private readonly patientUid$ = this.storage.get(StorageHelper.patientUidKey) as Observable<string>; // the clients refuse null

  /** The address to sign in with, as far as anybody knows it. A new patient's token doesn't name one yet. */
  loadPortalEmail(): Observable<PortalEmail> {
    return forkJoin([
      this.storage.get<string>(StorageHelper.tokenKey),
      this.patientDetails.get(),
      this.getIsEmailVerified(),
    ]).pipe(
      map(([token, { emails }, account]) => {
        const claim = JwtHelper.getPortalUserEmail(token);
        const isVerified = !!claim || account.isEmailVerified;
        const onRecord = emails?.find(({ type }) => type === 'Portal')?.emailAddress;
        return { email: claim || (isVerified ? account.email : onRecord) || '', isVerified };
      }),
      switchMap((known) => (known.email ? this.remember(known) : of(known))),
    );
  }

  getIsEmailVerified(): Observable<PortalAccountDto> {
    return this.patientUid$.pipe(
      switchMap((patientUid) => this.accounts.v2PatientsPatientUidPortalAccountGet(patientUid)),
      switchMap((account) =>
        this.storage.store(StorageHelper.isEmailVerifiedKey, account.isEmailVerified).pipe(map(() => account)),
      ),
    );
  }

  submit(account: AccountSetupRequest): Observable<unknown> {
    return this.patientUid$.pipe(
      delay(pauseMs),
      switchMap((patientUid) => this.accounts.v2PatientsPatientUidAccountsPost(account, patientUid)),
      switchMap(() => this.storage.store(StorageHelper.isAccountActivatedKey, true)),
      switchMap(() => this.auth.refresh()),
      filter((isRefreshed) => isRefreshed), // else the session is over, and the app starts anew
      switchMap(() => this.openAccount()),
    );
  }

  private remember(known: PortalEmail): Observable<PortalEmail> {
    return forkJoin([
      this.storage.store(StorageHelper.portalUserEmailKey, known.email),
      this.storage.store(StorageHelper.isEmailVerifiedKey, known.isVerified),
    ]).pipe(map(() => known));
  }

  /** The account is there already: who can't get in now signs in later. */
  private openAccount(): Observable<unknown> {
    return this.auth.getUserData().pipe(
      switchMap(() => this.auth.storeLoginInformation()),
      catchError(() =>
        from(this.auth.logOut()).pipe(
          map(() => {
            throw new ContactPracticeError();
          }),
        ),
      ),
    );
  }
}
