import { inject, Injectable, Injector } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import {
  AsyncSubject,
  BehaviorSubject,
  catchError,
  defer,
  filter,
  firstValueFrom,
  forkJoin,
  map,
  type Observable,
  of,
  Subject,
  Subscription,
  switchMap,
  takeUntil,
  tap,
} from 'rxjs';
import { PortalV2PortalAccountApi } from '../../api/portal-v2/portal-v2-portal-account-api';
import { PortalAuthenticationApi } from '../../api/portal/portal-authentication-api';
import {
  type LoginResultDto,
  type PatientAccountSummary,
  type PreLoginDto,
  TokenType,
  type UserApiToken,
} from '../../api/portal/sign-in';
import { withLoader } from '../../shared/feedback/with-loader';
import { DeviceBiometrics } from '../biometrics/device-biometrics';
import { toBiometricType } from '../biometrics/biometric-type';
import { AppLogger } from '../logging/app-logger';
import { StorageHelper } from '../storage/storage-helper';
import { WindowService } from '../window/window-service';
import { InactivityWatch } from './inactivity-watch';
import { JwtHelper } from './jwt-helper';
import { type LoginInformation, withLatestLogin } from './login-information';
import { Persona } from './persona';
import { PracticeConfigService } from './practice-config-service';
import { UserDataLoader } from './user-data-loader';

/** Signs people in, keeps them signed in, and signs them out. */
@Injectable({ providedIn: 'root' })
export class AuthService {
  private readonly authentication = inject(PortalAuthenticationApi);
  private readonly portalAccounts = inject(PortalV2PortalAccountApi);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly userData = inject(UserDataLoader);
  private readonly biometrics = inject(DeviceBiometrics);
  private readonly storage = inject(StorageHelper);
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  private readonly window = inject(WindowService);
  private readonly logger = inject(AppLogger);
  private readonly injector = inject(Injector);

  /** Null until somebody has signed in or out. */
  readonly loggedInStatus$ = new BehaviorSubject<boolean | null>(null);
  private _preLoginDto: PreLoginDto = {};
  private refreshing: Promise<boolean> | undefined;
  private readonly signOuts$ = new Subject<void>();
  private signingOut = Subscription.EMPTY;
  private signOutResult$: AsyncSubject<null> | undefined;

  get preLoginDto(): PreLoginDto {
    return this._preLoginDto;
  }

  get isAtLogin(): boolean {
    const { url } = this.router;
    return url === '/login' || url.includes('/login?code=');
  }

  currentUserLogOnState$(): Observable<'signedIn' | 'signedOut'> {
    return this.storage.get(StorageHelper.tokenKey).pipe(map((token) => (token ? 'signedIn' : 'signedOut')));
  }

  preLogin(dto: PreLoginDto): void {
    this._preLoginDto = dto;
  }

  getTokenWithPatientAccounts(credentials: PreLoginDto): Observable<{ navigatingToSelectAccount: boolean }> {
    return defer(() => {
      const { clientId, ...known } = this._preLoginDto; // the practice of whoever tried before
      this._preLoginDto = { ...known, ...credentials };
      return this.authentication.v1OauthGetTokenFromUsernamePasswordPost(this._preLoginDto);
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

  /** With the key of a mailed link. Never fails: a key that is no good leads to a page that says so. */
  loginWithKey(key: string | null): Observable<null> {
    return this.authentication.v1OauthGetTokenFromPasswordKeyPost(key).pipe(
      switchMap((result) => this.openSession(result)),
      switchMap(async (accounts) => {
        if (accounts.length === 1) this.enter('/app');
        else await this.handleNavigateToSelectAccount(accounts);
      }),
      catchError(() => {
        this.logOut$(false).subscribe(); // the session may be open already
        return this.navigation.navigateRoot('/login/expired-link');
      }),
      map(() => null),
    );
  }

  requestLoginEmail(email: string, deviceId: string): Observable<unknown> {
    return defer(() => {
      this._preLoginDto = { email, deviceId };
      return this.authentication.v1OauthSendEmailLoginTokenPost({ email, deviceId });
    }).pipe(switchMap(() => this.navigation.navigateForward('/login/email-sent')));
  }

  async handleNavigateToSelectAccount(accounts: readonly PatientAccountSummary[]): Promise<void> {
    await firstValueFrom(this.storage.store(StorageHelper.patientAccountsKey, accounts));
    await this.navigation.navigateRoot('/login/select-account');
  }

  switchToPatientAccount(patientUid: string): Observable<null> {
    return this.biometrics.hasBiometricSetup().pipe(
      switchMap((hasSetup) =>
        this.authentication.v1OauthSelectAccountPost({
          patientUid,
          ...(hasSetup && { tokenType: this.mapToTokenTypeFromBiometric() }),
        }),
      ),
      switchMap((pair) => (pair?.token ? this.initializeDataFromUserApiToken(pair) : of(null))),
      map(() => {
        this.enter('/onboarding');
        return null;
      }),
    );
  }

  /** After signing in by face or finger, which tells nothing of the accounts. */
  handleUserLoginWithMultiplePatients(): Observable<{ navigationAlreadyHandled: boolean }> {
    return forkJoin([
      this.storage.get(StorageHelper.patientUidKey) as Observable<string>,
      this.storage.get<number>(StorageHelper.patientCountKey),
      this.storage.get<Persona>(StorageHelper.personaKey),
    ]).pipe(
      switchMap(([patientUid, count, persona]) => {
        if (persona === Persona.Patient && count === 1) return of({ navigationAlreadyHandled: false });
        return this.portalAccounts.v2PatientsPatientUidPatientAccountsGet(patientUid).pipe(
          switchMap(async (answer: PatientAccountSummary[] | null) => {
            const accounts = answer ?? [];
            const navigationAlreadyHandled = accounts.length > 1 || persona !== Persona.Patient;
            if (navigationAlreadyHandled) await this.handleNavigateToSelectAccount(accounts);
            return { navigationAlreadyHandled };
          }),
        );
      }),
    );
  }

  initializeDataFromUserApiToken(pair: UserApiToken): Observable<UserApiToken> {
    return this.storeTokenPair(pair, [
      this.storage.remove(StorageHelper.onboardingDataKey),
      this.storage.store(StorageHelper.isAccountActivatedKey, true),
    ]).pipe(
      switchMap(() => this.getUserData()),
      map(() => pair),
    );
  }

  /** Takes over a session, wherever its tokens come from. `userData` are further changes of the user's own keys. */
  storeTokenPair(pair: UserApiToken, userData: readonly Observable<unknown>[] = []): Observable<unknown> {
    return this.storeTokens(pair).pipe(
      // Only now: the names of these keys are made from the token.
      switchMap(() =>
        forkJoin([
          this.storage.store(StorageHelper.patientUidKey, JwtHelper.getPatientUid(pair.token)),
          this.storage.store(StorageHelper.UserRidKey, JwtHelper.getUserId(pair.token)),
          ...userData,
        ]),
      ),
    );
  }

  /** What guards and screens ask of whoever is signed in. */
  getUserData(): Observable<true> {
    return this.userData.load();
  }

  /** Keeps for the sign-in page who has signed in here. */
  storeLoginInformation(): Observable<unknown> {
    return forkJoin([
      this.storage.get<string>(StorageHelper.tokenKey),
      this.storage.get<LoginInformation[]>(StorageHelper.loginInformationsKey),
      this.practiceConfig.practiceConfigCache$(),
    ]).pipe(
      switchMap(([token, known, { practiceName }]) => {
        const clientId = JwtHelper.getClientId(token);
        const userName = JwtHelper.getPortalUserEmail(token) ?? '';
        const logins = withLatestLogin(known ?? [], { clientId, userName, practiceName });
        return this.storage.store(StorageHelper.loginInformationsKey, logins);
      }),
    );
  }

  private openSession({
    portalEmail,
    userApiToken,
    patientAccounts,
  }: LoginResultDto): Observable<PatientAccountSummary[]> {
    this._preLoginDto = { ...this._preLoginDto, userName: portalEmail };
    return this.initializeDataFromUserApiToken(userApiToken).pipe(
      switchMap(() => this.storeLoginInformation()),
      switchMap(() => this.storage.store(StorageHelper.patientCountKey, patientAccounts.length)),
      switchMap(() => this.biometrics.requestToUseBiometricIfNeeded(portalEmail)),
      switchMap(() => this.validateBiometricAndRefresh()),
      filter((isRefreshed) => isRefreshed), // else the session is over, and the app starts anew
      map(() => patientAccounts),
    );
  }

  /** Doesn't wait for the page: its guards may ask the person something first. */
  private enter(url: string): void {
    this.loggedInStatus$.next(true);
    void this.navigation.navigateRoot(url);
  }

  /** One run for all who ask meanwhile; it goes on when they leave, and always tells how it ended. */
  refresh(type: TokenType = TokenType.Refresh): Observable<boolean> {
    return defer(() => (this.refreshing ??= this.runRefresh(type)));
  }

  doRefresh(type: TokenType): Observable<true> {
    return this.storage.get<string>(StorageHelper.refreshTokenKey).pipe(
      switchMap((refreshToken) => this.authentication.v1OauthPut({ refreshToken: refreshToken ?? '', type })),
      switchMap((pair) => this.storeTokens(pair)),
      switchMap(() => this.biometrics.storeTokens()),
      map(() => {
        this.loggedInStatus$.next(true);
        return true;
      }),
    );
  }

  /** The phone signs in by face or finger only with tokens that were asked for that. */
  validateBiometricAndRefresh(): Observable<boolean> {
    return this.biometrics
      .hasBiometricSetup()
      .pipe(switchMap((hasSetup) => (hasSetup ? this.refresh(this.mapToTokenTypeFromBiometric()) : of(true))));
  }

  mapToTokenTypeFromBiometric(): TokenType {
    return toBiometricType(this.biometrics.biometricType);
  }

  private runRefresh(type: TokenType): Promise<boolean> {
    const outcome = this.doRefresh(type).pipe(
      takeUntil(this.signOuts$), // a late answer would sign the person in again
      catchError(() => this.endRefusedSession()),
    );
    return firstValueFrom(outcome, { defaultValue: false }).finally(() => {
      this.refreshing = undefined;
    });
  }

  /** Must not fail: everybody who needs a token waits for the answer. */
  private async endRefusedSession(): Promise<false> {
    if ((await firstValueFrom(this.currentUserLogOnState$())) === 'signedOut') return false;
    const steps = [
      this.storage.remove(StorageHelper.refreshTokenKey),
      this.storage.remove(StorageHelper.tokenKey),
      this.storage.remove(StorageHelper.personaKey),
      this.biometrics.clearBiometricSetup(),
    ];
    const results = await Promise.allSettled(steps.map((step) => firstValueFrom(step)));
    for (const result of results) {
      if (result.status === 'rejected') this.logger.error('Error ending a refused session', result.reason);
    }
    await this.restartAt('/login?error=1');
    return false;
  }

  private storeTokens({ token, refreshToken }: UserApiToken): Observable<unknown> {
    return defer(() =>
      forkJoin([
        this.storage.store(StorageHelper.refreshTokenKey, refreshToken),
        this.storage.store(StorageHelper.tokenKey, token),
        this.storage.store(StorageHelper.personaKey, JwtHelper.getUserPersonaFromType(token)),
        this.storage.store(StorageHelper.accessLevelKey, JwtHelper.getAccessLevel(token)),
      ]),
    );
  }

  /** Takes the place of a sign-out that is still running; those who wait for that one hear the end of this one. */
  logOut$(shouldNavigate = true): Observable<null> {
    const result$ = (this.signOutResult$ ??= new AsyncSubject());
    const forget = () => {
      this.signOutResult$ = undefined;
    };
    this.signOuts$.next();
    this.signingOut.unsubscribe();
    this.signingOut = this.processLogout(shouldNavigate)
      .pipe(tap({ complete: forget, error: forget }))
      .subscribe(result$);
    return result$.asObservable();
  }

  async logOut(shouldNavigate = true): Promise<void> {
    await firstValueFrom(this.logOut$(shouldNavigate));
    this.injector.get(InactivityWatch).pause(); // taken only now: it signs out itself
  }

  processLogout(shouldNavigate: boolean): Observable<null> {
    const cleanUp = defer(() => {
      this.practiceConfig.reset();
      this.biometrics.forgetSecret();
      return this.currentUserLogOnState$();
    }).pipe(
      switchMap((state) => (state === 'signedIn' ? this.cleanUpToken$() : of(null))),
      tap(() => {
        this.loggedInStatus$.next(false);
      }),
    );
    const steps = shouldNavigate
      ? cleanUp.pipe(
          withLoader(),
          switchMap(() => this.showLogin()),
        )
      : cleanUp;
    return steps.pipe(map(() => null));
  }

  cleanUpToken$(): Observable<unknown> {
    // The user's keys first: their names are made from the token. One that can't be read names none, but must go too.
    return this.storage.getKeyName(StorageHelper.patientUidKey).pipe(
      catchError(() => of(null)),
      switchMap((name) => {
        if (!name) return of(null);
        return forkJoin([
          ...this.cleanUpUserData$(),
          this.storage.remove(StorageHelper.patientUidKey),
          this.storage.remove(StorageHelper.UserRidKey),
        ]);
      }),
      switchMap(() =>
        forkJoin([
          this.storage.remove(StorageHelper.tokenKey),
          this.storage.remove(StorageHelper.refreshTokenKey),
          this.storage.remove(StorageHelper.personaKey),
          this.storage.remove(StorageHelper.accessLevelKey),
        ]),
      ),
    );
  }

  cleanUpUserData$(): Observable<unknown>[] {
    return [
      StorageHelper.onboardingStepKey,
      StorageHelper.onboardingCompletedKey,
      StorageHelper.onboardingDataKey,
      StorageHelper.termsAccepted,
      StorageHelper.geographyDataKey,
      StorageHelper.portalUserEmailKey,
      StorageHelper.isEmailVerifiedKey,
      StorageHelper.dobKey,
      StorageHelper.isAccountActivatedKey,
    ].map((key) => this.storage.remove(key));
  }

  /** For a screen that the service refuses to somebody who should see it. */
  forbidden(): Observable<null> {
    return defer(() => this.logOut$(false)).pipe(
      switchMap(() => this.restartAt('/login?error=3')),
      withLoader(),
      map(() => null),
    );
  }

  private showLogin(): Promise<boolean> {
    // The sign-in page hears of a new address; at its own one nothing would happen.
    return this.navigation.navigateRoot(this.isAtLogin ? `/login?timestamp=${String(Date.now())}` : '/login');
  }

  /** A new start leaves nothing of the session in memory. */
  private async restartAt(url: string): Promise<void> {
    await this.navigation.navigateRoot(url, { animationDirection: 'back' }).catch((failure: unknown) => {
      this.logger.error('Error showing the sign-in page', failure);
    });
    this.window.reload();
  }
}
