import { HttpErrorResponse } from '@angular/common/http';
import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormGroup } from '@angular/forms';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslateService } from '@ngx-translate/core';
import {
  catchError,
  combineLatest,
  distinctUntilChanged,
  firstValueFrom,
  from,
  map,
  of,
  startWith,
  Subscription,
  switchMap,
} from 'rxjs';
import { DeviceBiometrics } from '../../../core/biometrics/device-biometrics';
import { toBiometricType } from '../../../core/biometrics/biometric-type';
import { SessionTimedOutError } from '../../../core/errors/errors';
import { IdleService } from '../../../core/idle/idle-service';
import { AuthService } from '../../../core/session/auth-service';
import type { LoginInformation } from '../../../core/session/login-information';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { Overlays } from '../../../shared/feedback/overlays';
import { predicateValidator, requiredValidator } from '../../../shared/forms/control-validators';
import { EmailValidator } from '../../../shared/forms/email-validator';
import { textControl } from '../../../shared/forms/text-control';
import { compareDates } from '../../../shared/helpers/date-helpers';
import { deviceId } from '../../../shared/native/device-id';
import { currentQueryParams } from '../../../shared/sign-in-frame/current-query-params';
import { LoginModeEnum, LoginQueryErrorEnum, raiseQueryError } from '../login-query';
import { requestLoginLink } from '../request-login-link';
import { whenTurnedAway } from '../when-turned-away';

export const LoginErrorEnum = { None: 0, BadPassword: 1, MagicLogin: 2 } as const;
export type LoginErrorEnum = (typeof LoginErrorEnum)[keyof typeof LoginErrorEnum];

/** Signs in by mailed link, by password, or by face or finger; one for each sign-in page. */
@Injectable()
export class LoginFormService {
  private readonly auth = inject(AuthService);
  private readonly biometrics = inject(DeviceBiometrics);
  private readonly idle = inject(IdleService);
  private readonly navigation = inject(NavController);
  private readonly overlays = inject(Overlays);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly storage = inject(StorageHelper);
  private readonly translate = inject(TranslateService);
  private readonly destroyRef = inject(DestroyRef);

  readonly mode = signal<LoginModeEnum>(LoginModeEnum.Email);
  readonly loginError = signal<LoginErrorEnum>(LoginErrorEnum.None);
  readonly isLoading = signal(false);
  readonly showPassword = signal(false);
  readonly canLoginWithBiometric = signal(false);
  readonly biometricIconSrc = signal('');
  readonly buttonText = computed(() => (this.mode() === LoginModeEnum.Email ? 'login.SEND_EMAIL_LINK' : 'app.NEXT'));
  readonly changeModeText = computed(() =>
    this.mode() === LoginModeEnum.Email ? 'login.SWITCH_TO_PASSWORD_LOGIN' : 'login.SWITCH_TO_EMAIL_LOGIN',
  );

  readonly emailControl = textControl('', EmailValidator.create('Invalid email address'), requiredValidator);
  readonly passwordControl = textControl(
    '',
    predicateValidator((password: string) => this.mode() === LoginModeEnum.Password && !password, 'Required'),
  );
  readonly loginForm = new FormGroup({ email: this.emailControl, password: this.passwordControl });

  /** Newest first. */
  private loginInformations: LoginInformation[] = [];
  private biometricOffer = Subscription.EMPTY;
  private processingBiometricLogin = false;

  constructor() {
    whenTurnedAway(this.isLoading, () => {
      this.giveUp();
    });
  }

  /** Each time the page is entered. */
  start(): void {
    this.isLoading.set(false);
    this.setMode(LoginModeEnum.Email);
    this.checkForBiometric();
    this.storage.get<LoginInformation[]>(StorageHelper.loginInformationsKey).subscribe((logins) => {
      this.loginInformations = (logins ?? []).sort((a, b) => compareDates(a.lastLogin, b.lastLogin));
      const [latest] = this.loginInformations;
      if (latest) this.emailControl.setValue(latest.userName);
    });
    this.handleRouteParams();
  }

  toggleMode(): void {
    this.setMode(this.mode() === LoginModeEnum.Email ? LoginModeEnum.Password : LoginModeEnum.Email);
  }

  login(): void {
    if (this.loginForm.invalid) return;
    this.isLoading.set(true);
    this.loginError.set(LoginErrorEnum.None);
    if (this.mode() === LoginModeEnum.Email) this.loginEmail();
    else this.loginPassword();
  }

  loginWithBiometric(tap: Event): void {
    tap.stopPropagation();
    void this.triggerBiometricLogin();
  }

  navigateActivateAccount(): void {
    void this.navigation.navigateForward('/account-setup/instructions');
  }

  navigateForgotPassword(): void {
    void this.navigation.navigateForward('/login/forgot-password');
  }

  private setMode(mode: LoginModeEnum): void {
    this.mode.set(mode);
    this.passwordControl.setValue('');
    this.loginError.set(LoginErrorEnum.None);
  }

  private handleRouteParams(): void {
    const { mode, canLoginWithBiometric, error } = currentQueryParams();
    const isBiometricOver = canLoginWithBiometric === 'false';
    if (isBiometricOver) this.canLoginWithBiometric.set(false);
    if (isBiometricOver || mode === LoginModeEnum.Username) this.setMode(LoginModeEnum.Password);
    const isRefusedPassword = error === LoginQueryErrorEnum.Forbidden && mode === LoginModeEnum.Password;
    if (isRefusedPassword) this.setMode(LoginModeEnum.Password);
    if (isRefusedPassword || error === LoginQueryErrorEnum.BadPassword) this.loginError.set(LoginErrorEnum.BadPassword);
    else raiseQueryError(error);
  }

  private loginEmail(): void {
    requestLoginLink(this.auth, this.emailControl.value).subscribe({
      error: () => {
        this.isLoading.set(false);
        this.loginError.set(LoginErrorEnum.MagicLogin);
      },
    });
  }

  private loginPassword(): void {
    const { email, password } = this.loginForm.getRawValue();
    const clientId = this.loginInformations.find(({ userName }) => userName === email)?.clientId;
    const credentials = { email, password, userName: email, ...(clientId !== undefined && { clientId }) };
    from(deviceId())
      .pipe(
        switchMap((uuid) => this.auth.getTokenWithPatientAccounts({ ...credentials, deviceId: uuid })),
        switchMap(({ navigatingToSelectAccount }) =>
          this.practiceConfig.practiceConfigCache$(true).pipe(
            catchError(() => of(null)), // what signing in has just loaded is good enough
            map(() => navigatingToSelectAccount),
          ),
        ),
      )
      .subscribe({
        next: (isNavigating) => {
          this.finish(isNavigating);
        },
        error: (failure: unknown) => {
          this.giveUp();
          if (failure instanceof SessionTimedOutError) this.loginError.set(LoginErrorEnum.BadPassword);
          else if (failure instanceof HttpErrorResponse && failure.status === 0) this.showNoConnection();
          else reportError(failure);
        },
      });
  }

  /** Elsewhere a lost connection is passed over in silence; here somebody waits for an answer. */
  private showNoConnection(): void {
    void this.overlays.showDismissToast(this.translate.instant('login.NO_CONNECTION') as string, 'error');
  }

  /** Offers the phone's own way in while the e-mail address is that of the person who has set it up. */
  private checkForBiometric(): void {
    const email$ = this.emailControl.valueChanges.pipe(
      startWith(''),
      map(() => normalize(this.emailControl.value)),
      distinctUntilChanged(),
    );
    this.biometricOffer.unsubscribe();
    this.biometricOffer = combineLatest([
      this.biometrics.hasBiometricSetup(),
      this.biometrics.biometricIconSource(),
      this.biometrics.biometricUsername(),
      email$,
    ])
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(([hasBiometricSetup, icon, username, email]) => {
        const canLogin = hasBiometricSetup && icon !== '' && username !== '' && normalize(username) === email;
        this.biometricIconSrc.set(`assets/icons/${icon}`);
        this.canLoginWithBiometric.set(canLogin);
        if (canLogin && this.biometrics.consumeAutoPromptBiometric()) void this.triggerBiometricLogin();
      });
  }

  private async triggerBiometricLogin(): Promise<void> {
    if (this.processingBiometricLogin) return;
    this.processingBiometricLogin = true;
    try {
      if (await firstValueFrom(this.biometrics.loginWithBiometric())) await this.openRestoredSession();
      else this.checkForBiometric();
    } catch {
      this.giveUp(); // the person still has the other ways
    } finally {
      this.processingBiometricLogin = false;
    }
  }

  private async openRestoredSession(): Promise<void> {
    this.isLoading.set(true);
    const type = await firstValueFrom(this.biometrics.isBiometricAvailable());
    const isRefreshed = await firstValueFrom(this.auth.refresh(toBiometricType(type)));
    if (!isRefreshed) throw new Error('The restored session is over');
    await firstValueFrom(this.auth.getUserData());
    const { navigationAlreadyHandled } = await firstValueFrom(this.auth.handleUserLoginWithMultiplePatients());
    this.finish(navigationAlreadyHandled);
  }

  /** Shows the form again. Half a sign-in may have opened a session; it would wait here for whoever has the phone next. */
  private giveUp(): void {
    this.isLoading.set(false);
    void this.auth.logOut(false);
  }

  private finish(isOnTheWay: boolean): void {
    if (!isOnTheWay) void this.navigation.navigateRoot(addressAfterSignIn());
    this.idle.start();
    this.biometrics.consumeAutoPromptBiometric(); // else signing out would lead straight in again
  }
}

/** Back to the page of the signed-in app that was asked for. Other addresses may lead to the sign-in page again. */
function addressAfterSignIn(): string {
  const { returnUrl } = currentQueryParams();
  return returnUrl?.startsWith('/app/') ? returnUrl : '/onboarding';
}

const normalize = (email: string) => email.trim().toLowerCase();
