import { inject, Injectable, Injector } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import {
  catchError,
  defaultIfEmpty,
  defer,
  filter,
  firstValueFrom,
  from,
  ignoreElements,
  map,
  type Observable,
  of,
  switchMap,
  takeUntil,
  tap,
} from 'rxjs';
import { PortalAuthenticationApi } from '../../api/portal/portal-authentication-api';
import {
  type LoginResultDto,
  type PatientAccountSummary,
  type PreLoginDto,
  TokenType,
  type UserApiToken,
} from '../../api/portal/sign-in';
import { PortalV2PortalAccountApi } from '../../api/portal-v2/portal-v2-portal-account-api';
import { BadRequestError, ForbiddenError, NotFoundError, SessionTimedOutError } from '../../base/errors/errors';
import { withLoader } from '../../base/feedback/with-loader';
import { toBiometricType } from '../biometrics/biometric-type';
import { DeviceBiometrics } from '../biometrics/device-biometrics';
import { appRoutePaths } from '../routes/app-route-paths';
import { withLatestLogin } from '../storage/login-information';
import { StorageHelper } from '../storage/storage-helper';
import { JwtHelper } from '../token/jwt-helper';
import { Persona } from '../token/persona';
import { FreshStart } from './fresh-start';
import { HomePreparation } from './home-preparation';
import { InactivityWatch } from './inactivity-watch';
import { PracticeConfigService } from './practice-config-service';
import { SessionTokens, usersOwn } from './session-tokens';
import { SignOut } from './sign-out';
import { TokenRefresh } from './token-refresh';
import { UserContextService } from './user-context-service';
import { UserDataLoader } from './user-data-loader';

const refusalsOfKey = [BadRequestError, ForbiddenError, NotFoundError, SessionTimedOutError];

@Injectable({ providedIn: 'root' })
export class AuthService {
  private readonly authentication = inject(PortalAuthenticationApi);
  private readonly portalAccounts = inject(PortalV2PortalAccountApi);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly userContext = inject(UserContextService);
  private readonly userData = inject(UserDataLoader);
  private readonly biometrics = inject(DeviceBiometrics);
  private readonly storage = inject(StorageHelper);
  private readonly tokens = inject(SessionTokens);
  private readonly tokenRefresh = inject(TokenRefresh);
  private readonly signOut = inject(SignOut);
  private readonly freshStart = inject(FreshStart);
  private readonly navigation = inject(NavController);
  private readonly home = inject(HomePreparation);
  private readonly injector = inject(Injector);

  readonly loggedInStatus$ = this.tokens.loggedInStatus$;
  private _preLoginDto: PreLoginDto = {};
  /**
   * The key of the mailed sign-in link that was opened last, and the service's answer. Undefined again once the session
   * ends.
   */
  private redeemed: { readonly key: string | null; readonly result: LoginResultDto } | undefined;
  /** Whether a mailed key waits for a tap: the last try has failed, or a foreign server would get the key. */
  isKeyWaiting = false;

  constructor() {
    this.signOut.begun$.subscribe(() => {
      this.redeemed = undefined;
      this.isKeyWaiting = false;
    });
  }

  /** @uncalled */
  get preLoginDto(): PreLoginDto {
    return this._preLoginDto;
  }

  /** @uncalled */
  get isAtLogin(): boolean {
    return this.signOut.isAtLogin;
  }

  currentUserLogOnState$(): Observable<'signedIn' | 'signedOut'> {
    return defer(() => of(this.tokens.areStored() ? ('signedIn' as const) : ('signedOut' as const)));
  }

  /** @uncalled */
  preLogin(dto: PreLoginDto): void {
    this._preLoginDto = dto;
  }

  getTokenWithPatientAccounts(credentials: PreLoginDto): Observable<{ navigatingToSelectAccount: boolean }> {
    this.home.loadCode();
    return defer(() => {
      const { clientId, ...known } = this._preLoginDto; // leaves out the practice of an earlier try
      const request = { ...known, ...credentials };
      const { password, ...kept } = request;
      this._preLoginDto = kept;
      return this.authentication.v1OauthGetTokenFromUsernamePasswordPost(request);
    }).pipe(
      switchMap((result) => this.openSession(result)),
      switchMap(async (accounts) => {
        const navigatingToSelectAccount =
          accounts.length > 1 || accounts.some(({ associatedPatientRoleId }) => !!associatedPatientRoleId);
        if (navigatingToSelectAccount) await this.handleNavigateToSelectAccount(accounts);
        else this.loggedInStatus$.next(true);
        return { navigatingToSelectAccount };
      }),
    );
  }

  /**
   * Signs in with the key of a mailed link, which works once. A refused key leads to a page that says so; after any
   * other failure, a second call continues where the first one stopped.
   */
  loginWithKey(key: string | null): Observable<null> {
    return defer(() => {
      this.isKeyWaiting = false;
      const result = this.tokens.areStored() && this.redeemed?.key === key ? this.redeemed.result : null;
      return result ? this.getUserData().pipe(switchMap(() => this.completeSignIn(result))) : this.redeemKey(key);
    }).pipe(
      switchMap(async (accounts) => {
        if (accounts.length === 1) this.enter('/app');
        else await this.handleNavigateToSelectAccount(accounts);
      }),
      takeUntil(this.signOut.begun$),
      map(() => null),
      defaultIfEmpty(null),
      tap({
        error: () => {
          this.isKeyWaiting = true;
        },
      }),
    );
  }

  /** Whether the present session was opened with this mailed key. */
  isOpenedBy(key: string): boolean {
    return this.redeemed?.key === key;
  }

  requestLoginEmail(email: string, deviceId: string): Observable<unknown> {
    return defer(() => {
      this._preLoginDto = { email, deviceId };
      return this.authentication.v1OauthSendEmailLoginTokenPost({ email, deviceId });
    }).pipe(
      takeUntil(this.signOut.begun$),
      switchMap(() => this.navigation.navigateForward([appRoutePaths.emailSent], { queryParamsHandling: 'preserve' })),
    );
  }

  async handleNavigateToSelectAccount(accounts: readonly PatientAccountSummary[]): Promise<void> {
    this.storage.write(StorageHelper.patientAccountsKey, accounts);
    await this.navigation.navigateRoot(appRoutePaths.selectAccount);
  }

  switchToPatientAccount(patientUid: string): Observable<null> {
    return this.biometrics.hasBiometricSetup().pipe(
      switchMap((hasSetup) =>
        this.authentication.v1OauthSelectAccountPost({
          patientUid,
          ...(hasSetup && { tokenType: this.mapToTokenTypeFromBiometric() }),
        }),
      ),
      switchMap((pair) => {
        if (!pair?.token) return this.checkIsOpen(patientUid);
        this.tokens.forgetUser();
        return this.initializeDataFromUserApiToken(pair);
      }),
      takeUntil(this.signOut.begun$),
      map(() => {
        this.enter(appRoutePaths.onboarding);
        return null;
      }),
    );
  }

  /** Called after a sign-in by face or finger, which doesn't tell how many accounts there are. */
  handleUserLoginWithMultiplePatients(): Observable<{ navigationAlreadyHandled: boolean }> {
    return defer(() => {
      const persona = this.storage.read(StorageHelper.personaKey);
      const isAlone = persona === Persona.Patient && this.storage.read(StorageHelper.patientCountKey) === 1;
      if (isAlone) return of({ navigationAlreadyHandled: false });
      const accounts$ = this.userContext.forPatient((patientUid) =>
        this.portalAccounts.v2PatientsPatientUidPatientAccountsGet(patientUid),
      );
      return accounts$.pipe(
        switchMap(async (accounts) => {
          const navigationAlreadyHandled = accounts.length > 1 || persona !== Persona.Patient;
          if (navigationAlreadyHandled) await this.handleNavigateToSelectAccount(accounts);
          return { navigationAlreadyHandled };
        }),
      );
    });
  }

  initializeDataFromUserApiToken(pair: UserApiToken): Observable<UserApiToken> {
    return defer(() => {
      this.tokens.open(pair);
      this.storage.delete(StorageHelper.patientCountKey); // of an earlier sign-in: there may be more accounts by now
      this.storage.delete(StorageHelper.onboardingDataKey);
      this.storage.write(StorageHelper.isAccountActivatedKey, true);
      return this.getUserData();
    }).pipe(map(() => pair));
  }

  /** Loads what guards and screens need to know about the signed-in patient. */
  getUserData(): Observable<true> {
    return this.userData.load();
  }

  /** Remembers this sign-in for the sign-in page. */
  storeLoginInformation(): Observable<unknown> {
    return this.practiceConfig.practiceConfigCache$().pipe(
      tap(({ practiceName }) => {
        const { token } = this.userContext;
        const clientId = JwtHelper.getClientId(token);
        const userName = JwtHelper.getPortalUserEmail(token) ?? '';
        const known = this.storage.read(StorageHelper.loginInformationsKey) ?? [];
        const logins = withLatestLogin(known, { clientId, userName, practiceName });
        this.storage.write(StorageHelper.loginInformationsKey, logins);
      }),
    );
  }

  private redeemKey(key: string | null): Observable<PatientAccountSummary[]> {
    return this.authentication.v1OauthGetTokenFromPasswordKeyPost(key).pipe(
      catchError((failure: unknown) => {
        if (!refusalsOfKey.some((refusal) => failure instanceof refusal)) throw failure;
        return from(this.navigation.navigateRoot(appRoutePaths.expiredLink)).pipe(ignoreElements());
      }),
      switchMap((result) => {
        this.redeemed = { key, result };
        return this.openSession(result);
      }),
    );
  }

  private openSession(result: LoginResultDto): Observable<PatientAccountSummary[]> {
    this._preLoginDto = { ...this._preLoginDto, userName: result.portalEmail };
    return this.initializeDataFromUserApiToken(result.userApiToken).pipe(switchMap(() => this.completeSignIn(result)));
  }

  private completeSignIn({ portalEmail, patientAccounts }: LoginResultDto): Observable<PatientAccountSummary[]> {
    const accounts = patientAccounts ?? [];
    return this.storeLoginInformation().pipe(
      switchMap(() => {
        this.storage.write(StorageHelper.patientCountKey, accounts.length);
        return this.biometrics.requestToUseBiometricIfNeeded(portalEmail);
      }),
      switchMap(() => this.validateBiometricAndRefresh()),
      filter((isRefreshed) => isRefreshed), // false: the session is over, and the app restarts
      map(() => accounts),
    );
  }

  /**
   * Called when the service gives no token for the chosen account: fails unless that is open already. Loads the data
   * again if an earlier try didn't get to the geography, which is stored last.
   */
  private checkIsOpen(patientUid: string): Observable<unknown> {
    if (JwtHelper.getPatientUid(this.userContext.token) !== patientUid) throw new NotFoundError();
    return this.storage.read(StorageHelper.geographyDataKey) ? of(true) : this.getUserData();
  }

  /** Opens a page without waiting for it: its guards may first ask the patient something. */
  private enter(url: string): void {
    this.loggedInStatus$.next(true);
    void this.navigation.navigateRoot(url);
  }

  /** False if the session is over; the app then restarts. Fails if the service couldn't be reached. */
  refresh(type: TokenType = TokenType.Refresh): Observable<boolean> {
    return this.tokenRefresh.run(type);
  }

  doRefresh(type: TokenType): Observable<true> {
    return this.tokenRefresh.exchange(type);
  }

  /** Gets the kind of tokens needed for a sign-in by face or finger, if the patient uses that. */
  validateBiometricAndRefresh(): Observable<boolean> {
    return this.biometrics
      .hasBiometricSetup()
      .pipe(switchMap((hasSetup) => (hasSetup ? this.refresh(this.mapToTokenTypeFromBiometric()) : of(true))));
  }

  mapToTokenTypeFromBiometric(): TokenType {
    return toBiometricType(this.biometrics.biometricType);
  }

  logOut$(shouldNavigate = true): Observable<null> {
    return this.signOut.start(shouldNavigate);
  }

  async logOut(shouldNavigate = true): Promise<void> {
    await firstValueFrom(this.logOut$(shouldNavigate));
    this.injector.get(InactivityWatch).pause(); // injected late, because it also depends on signing out
  }

  /** @uncalled */
  processLogout(shouldNavigate: boolean): Observable<null> {
    return this.signOut.process(shouldNavigate);
  }

  /** @uncalled */
  cleanUpToken$(): Observable<unknown> {
    return defer(() => {
      this.tokens.forget();
      return of(null);
    });
  }

  /** @uncalled */
  cleanUpUserData$(): Observable<unknown>[] {
    return usersOwn.map((key) => this.storage.remove(key));
  }

  /** Signs out with an explanation, when the service refuses a screen to somebody who should see it. @uncalled */
  forbidden(): Observable<null> {
    return defer(() => this.logOut$(false)).pipe(
      switchMap(() => this.freshStart.at(`${appRoutePaths.login}?error=3`)),
      withLoader(),
      map(() => null),
    );
  }
}
