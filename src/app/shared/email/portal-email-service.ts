import { inject, Injectable } from '@angular/core';
import { filter, from, type Observable, retry, Subject, switchMap, takeUntil, tap } from 'rxjs';
import { PortalPatientDetailsApi } from '../../api/portal/portal-patient-details-api';
import { TokenType } from '../../api/portal/sign-in';
import { PortalV2PatientDetailsApi } from '../../api/portal-v2/portal-v2-patient-details-api';
import { PortalV2PortalAccountApi } from '../../api/portal-v2/portal-v2-portal-account-api';
import { OnlyOnce } from '../../base/errors/only-once';
import { growingPause } from '../../base/helpers/growing-pause';
import { isSameEmail } from '../../base/helpers/string-helpers';
import { deviceId } from '../../base/native/device-id';
import { SessionTokens } from '../../core/session/session-tokens';
import { SignOut } from '../../core/session/sign-out';
import { TokenRefresh } from '../../core/session/token-refresh';
import { UserContextService } from '../../core/session/user-context-service';
import { StorageHelper } from '../../core/storage/storage-helper';
import { JwtHelper } from '../../core/token/jwt-helper';

/** Verifies the address that the patient signs in with: sends a code there and checks it. */
@Injectable({ providedIn: 'root' })
export class PortalEmailService {
  /** Emits true for each accepted code and false for each one given up. */
  readonly emailVerified$ = new Subject<boolean>();

  private readonly signOut = inject(SignOut);
  private readonly storage = inject(StorageHelper);
  private readonly tokens = inject(SessionTokens);
  private readonly userContext = inject(UserContextService);
  private readonly portal = inject(PortalPatientDetailsApi);
  private readonly portalV2 = inject(PortalV2PatientDetailsApi);
  private readonly accounts = inject(PortalV2PortalAccountApi);
  private readonly tokenRefresh = inject(TokenRefresh);
  private readonly verifying = new OnlyOnce();

  sendEmailVerification(email: string): Observable<unknown> {
    return this.userContext
      .forPatient((uid) => this.portal.v1PatientsPatientUidPortalVerificationsEmailPost(uid, { email }))
      .pipe(
        takeUntil(this.signOut.begun$),
        tap(() => {
          this.storage.write(StorageHelper.portalUserEmailKey, email);
          this.storage.write(StorageHelper.isEmailVerifiedKey, false);
        }),
      );
  }

  verifyCode(email: string, code: string): Observable<unknown> {
    return this.userContext
      .forPatient((uid) => this.verifyEmail$(uid, email, code))
      .pipe(
        tap(() => {
          this.storage.write(StorageHelper.isEmailVerifiedKey, true);
        }),
      );
  }

  /** Checks the code, then puts the new address into the session's token and the next sign-in. */
  verifyEmail$(patientUid: string, email: string, code: string): Observable<unknown> {
    const verified$ = from(this.getDeviceId()).pipe(
      switchMap((id) =>
        this.portalV2.v2PatientsPatientUidEmailVerificationsPost(patientUid, { code, email, deviceId: id }),
      ),
      tap(({ token }) => {
        this.replaceAddress(email);
        this.tokens.store({ token });
      }),
    );
    const foundVerified$ = this.accounts.v2PatientsPatientUidPortalAccountGet(patientUid).pipe(
      retry({ count: 3, delay: growingPause }),
      filter((account) => account.isEmailVerified && isSameEmail(account.email, email)),
      switchMap(() => {
        this.replaceAddress(email);
        return this.tokenRefresh.run(TokenType.Refresh); // for a token with the new address
      }),
    );
    // Ends when the patient signs out: the next person would otherwise get this patient's token.
    return this.verifying.run<unknown>(verified$, foundVerified$).pipe(takeUntil(this.signOut.begun$));
  }

  /**
   * Replaces the address of the present token: the one that the sign-in page fills in, and the one for signing in by face
   * or finger.
   */
  private replaceAddress(email: string): void {
    const { token } = this.userContext;
    const old = token && JwtHelper.getPortalUserEmail(token);
    if (!old) return;
    const isOld = (address: string) => isSameEmail(address, old);
    const logins = this.storage.read(StorageHelper.loginInformationsKey) ?? [];
    const renamed = logins.map((login) => (isOld(login.userName) ? { ...login, userName: email } : login));
    this.storage.write(StorageHelper.loginInformationsKey, renamed);
    const setup = this.storage.read(StorageHelper.biometricSetupKey);
    if (setup && isOld(setup.username))
      this.storage.write(StorageHelper.biometricSetupKey, { ...setup, username: email });
  }

  getDeviceId(): Promise<string> {
    return deviceId();
  }
}
