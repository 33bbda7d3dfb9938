import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import {
  catchError,
  defer,
  filter,
  firstValueFrom,
  forkJoin,
  map,
  type Observable,
  of,
  switchMap,
  takeUntil,
  tap,
  timer,
} from 'rxjs';
import { TokenType } from '../../../api/portal/sign-in';
import type { AccountSetupRequest } from '../../../api/portal-v2/account-activation';
import type { PortalAccountDto } from '../../../api/portal-v2/portal-account';
import { PortalV2PortalAccountApi } from '../../../api/portal-v2/portal-v2-portal-account-api';
import { isRefusal } from '../../../base/errors/errors';
import { Overlays } from '../../../base/feedback/overlays';
import { DeviceBiometrics } from '../../../core/biometrics/device-biometrics';
import { AppLogger } from '../../../core/logging/app-logger';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { AuthService } from '../../../core/session/auth-service';
import { PatientDetailsService } from '../../../core/session/patient-details-service';
import { SessionTokens } from '../../../core/session/session-tokens';
import { SignOut } from '../../../core/session/sign-out';
import { UserContextService } from '../../../core/session/user-context-service';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { JwtHelper } from '../../../core/token/jwt-helper';
import { Persona } from '../../../core/token/persona';
import { AccessCodeService } from './access-code-service';

interface PortalEmail {
  readonly email: string;
  readonly isVerified: boolean;
}

/** The service wants a moment between the checks and the new account. */
const pauseMs = 3000;

/** Makes the account and signs its owner in. */
@Injectable()
export class AccountSetupService {
  private readonly accessCodes = inject(AccessCodeService);
  private readonly accounts = inject(PortalV2PortalAccountApi);
  private readonly auth = inject(AuthService);
  private readonly biometrics = inject(DeviceBiometrics);
  private readonly logger = inject(AppLogger);
  private readonly navigation = inject(NavController);
  private readonly overlays = inject(Overlays);
  private readonly patientDetails = inject(PatientDetailsService);
  private readonly signOut = inject(SignOut);
  private readonly storage = inject(StorageHelper);
  private readonly tokens = inject(SessionTokens);
  private readonly userContext = inject(UserContextService);
  /** Whether an answer got lost: the account may exist then, and a second one is refused. */
  private mayExist = false;

  /**
   * The email address to sign in with: the one in the token or, since a new patient's token has none, the one on
   * record. Guardians and guarantors have an address of their own, and aren't shown the patient's.
   */
  loadPortalEmail(): Observable<PortalEmail> {
    return forkJoin([this.patientDetails.get(), this.getIsEmailVerified()]).pipe(
      map(([{ emails }, account]) => {
        const { token } = this.userContext;
        const claim = JwtHelper.getPortalUserEmail(token);
        const isPatient = JwtHelper.getUserPersonaFromType(token) === Persona.Patient;
        if (!claim && !isPatient) return { email: '', isVerified: false };
        const isVerified = !!claim || account.isEmailVerified;
        const onRecord = emails?.find(({ type }) => type === 'Portal')?.emailAddress;
        return { email: claim || (isVerified ? account.email : onRecord) || '', isVerified };
      }),
      tap(({ email, isVerified }) => {
        if (!email) return;
        this.storage.write(StorageHelper.portalUserEmailKey, email);
        this.storage.write(StorageHelper.isEmailVerifiedKey, isVerified);
      }),
    );
  }

  getIsEmailVerified(): Observable<PortalAccountDto> {
    return this.userContext
      .forPatient((patientUid) => this.accounts.v2PatientsPatientUidPortalAccountGet(patientUid))
      .pipe(
        tap((account) => {
          this.storage.write(StorageHelper.isEmailVerifiedKey, account.isEmailVerified);
        }),
      );
  }

  /**
   * Fails only when there is no account. If only getting in fails, the sign-in page opens. Ends with a sign-out, when
   * the next person may be signing in.
   */
  submit(account: AccountSetupRequest, userName: string): Observable<unknown> {
    return timer(pauseMs).pipe(
      switchMap(() =>
        this.userContext.forPatient((patientUid) =>
          this.accounts.v2PatientsPatientUidAccountsPost(account, patientUid),
        ),
      ),
      catchError((failure: unknown) => this.throwUnlessMade(failure)),
      switchMap(() => this.enter(userName).pipe(catchError((failure: unknown) => this.leadToSignIn(failure)))),
      takeUntil(this.signOut.begun$),
    );
  }

  private async throwUnlessMade(failure: unknown): Promise<void> {
    if (isRefusal(failure) && this.mayExist && (await firstValueFrom(this.exists()))) return;
    this.mayExist ||= !isRefusal(failure);
    throw failure;
  }

  /** Whether the account exists: without one, a renewed token only allows setting it up. */
  private exists(): Observable<boolean> {
    return this.auth.doRefresh(TokenType.Refresh).pipe(
      map(() => !this.userContext.isSettingUpAccount),
      catchError(() => of(false)),
    );
  }

  private enter(userName: string): Observable<unknown> {
    return defer(() => {
      this.storage.write(StorageHelper.isAccountActivatedKey, true);
      this.accessCodes.markUsed();
      this.tokens.sessionBegun$.next(); // from now on the mailed link counts as used
      return this.auth.doRefresh(TokenType.Refresh);
    }).pipe(
      switchMap(() => this.auth.getUserData()),
      switchMap(() => this.auth.storeLoginInformation()),
      switchMap(() => this.biometrics.requestToUseBiometricIfNeeded(userName)),
      switchMap(() => this.auth.validateBiometricAndRefresh()),
      filter((isRefreshed) => isRefreshed), // if not, the session is over, and the app starts again
      switchMap(() => this.navigation.navigateRoot(appRoutePaths.onboarding)),
    );
  }

  private async leadToSignIn(failure: unknown): Promise<void> {
    this.logger.error('Error entering a new account', failure);
    await this.auth.logOut();
    await this.overlays.showDismissToast('account-setup.READY', 'information');
  }
}
