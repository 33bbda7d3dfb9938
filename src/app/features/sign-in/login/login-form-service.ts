/*
 * Runs the sign-in form: start() fills it in, and login() or loginWithBiometric() does the rest.
 * In email mode login() asks for a link; in password mode it fetches a token, then the practice
 * config, and ends in finish(), which leads into the app. The biometric way restores a session,
 * refreshes it and meets the same finish(). Failures on these two ways go through giveUp(), which
 * signs out and frees the form. After a success isLoading stays true until giveUp() or the next
 * start() resets it.
 */
import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormGroup } from '@angular/forms';
import { NavController } from '@ionic/angular/nav-controller';
import {
  catchError,
  combineLatest,
  distinctUntilChanged,
  EMPTY,
  from,
  map,
  type Observable,
  of,
  startWith,
  Subscription,
  switchMap,
  takeUntil,
  tap,
} from 'rxjs';
import { LockedError, SessionTimedOutError } from '../../../base/errors/errors';
import { Overlays } from '../../../base/feedback/overlays';
import { compareDates } from '../../../base/helpers/date-helpers';
import { exclusive } from '../../../base/helpers/exclusive';
import { pathOf } from '../../../base/helpers/route-url-helpers';
import { isSameEmail } from '../../../base/helpers/string-helpers';
import { deviceId } from '../../../base/native/device-id';
import { toBiometricType } from '../../../core/biometrics/biometric-type';
import { DeviceBiometrics } from '../../../core/biometrics/device-biometrics';
import { AppSettingsService } from '../../../core/config/app-settings-service';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { AuthService } from '../../../core/session/auth-service';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { SessionTokens } from '../../../core/session/session-tokens';
import { SignOut } from '../../../core/session/sign-out';
import type { LoginInformation } from '../../../core/storage/login-information';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { predicateValidator, requiredValidator } from '../../../shared/forms/control-validators';
import { EmailValidator } from '../../../shared/forms/email-validator';
import { textControl } from '../../../shared/forms/text-control';
import { currentQueryParams } from '../../../shared/sign-in-frame/current-query-params';
import { LoginModeEnum, LoginQueryErrorEnum, raiseQueryError, withReturnUrl } from '../login-query';
import { requestLoginLink } from '../request-login-link';
import { whenTurnedAway } from '../when-turned-away';

/**
 * What the form shows as wrong. A failed password or biometric sign-in without a value here leaves
 * None and is thrown on.
 */
export const LoginErrorEnum = { None: 0, BadPassword: 1, MagicLogin: 2, NoAccess: 3, Locked: 4 } as const;
export type LoginErrorEnum = (typeof LoginErrorEnum)[keyof typeof LoginErrorEnum];

/** Signs in by mailed link, by password, or by face or finger. Each page has its own instance. */
@Injectable()
export class LoginFormService {
  private readonly auth = inject(AuthService);
  private readonly biometrics = inject(DeviceBiometrics);
  private readonly navigation = inject(NavController);
  private readonly overlays = inject(Overlays);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly settings = inject(AppSettingsService);
  private readonly signOut = inject(SignOut);
  private readonly storage = inject(StorageHelper);
  /**
   * For checkForBiometric, which runs outside an injection context, where takeUntilDestroyed()
   * can't find it by itself.
   */
  private readonly destroyRef = inject(DestroyRef);

  readonly mode = signal<LoginModeEnum>(LoginModeEnum.Email);
  readonly loginError = signal<LoginErrorEnum>(LoginErrorEnum.None);
  /** Why the account is locked: a key of the dictionary. */
  readonly lockReason = signal('');
  readonly isLoading = signal(false);
  readonly showPassword = signal(false);
  readonly canLoginWithBiometric = signal(false);
  readonly biometricIconSrc = signal('');
  readonly buttonText = computed(() => (this.mode() === LoginModeEnum.Email ? 'login.SEND_EMAIL_LINK' : 'login.LOGIN'));
  readonly changeModeText = computed(() =>
    this.mode() === LoginModeEnum.Email ? 'login.SWITCH_TO_PASSWORD_LOGIN' : 'login.SWITCH_TO_EMAIL_LOGIN',
  );

  readonly emailControl = textControl('', EmailValidator.create('Invalid email address'), requiredValidator);
  /**
   * The validator reads mode, which the control doesn't watch. setMode therefore sets the mode
   * first and then the value, which runs the check again.
   */
  readonly passwordControl = textControl(
    '',
    predicateValidator((password: string) => this.mode() === LoginModeEnum.Password && !password, 'Required'),
  );
  readonly loginForm = new FormGroup({ email: this.emailControl, password: this.passwordControl });

  /** Newest first. */
  private loginInformations: LoginInformation[] = [];
  /**
   * Holds one subscription at a time. EMPTY is already closed, so the first unsubscribe does
   * nothing.
   */
  private biometricOffer = Subscription.EMPTY;

  constructor() {
    // When the way on is refused or can't be loaded while the form waits, the session just opened
    // is ended and the form freed.
    whenTurnedAway(this.isLoading, () => void this.giveUp());
    const { sessionBegun$ } = inject(SessionTokens);
    sessionBegun$.pipe(takeUntilDestroyed()).subscribe(() => {
      this.loginError.set(LoginErrorEnum.None);
    });
  }

  /** Fills in the form each time the page is entered. */
  start(): void {
    // The order counts. setMode clears the password and the problem, so it comes before anything
    // that sets them. The query is read last, because filling in the address recomputes the
    // biometric offer and would undo canLoginWithBiometric=false.
    this.isLoading.set(false);
    this.setMode(LoginModeEnum.Email);
    this.checkForBiometric();
    const logins = this.storage.read(StorageHelper.loginInformationsKey) ?? [];
    this.loginInformations = logins.sort((a, b) => compareDates(a.lastLogin, b.lastLogin));
    const [latest] = this.loginInformations;
    if (latest) this.emailControl.setValue(latest.userName);
    this.handleRouteParams();
  }

  toggleMode(): void {
    this.setMode(this.mode() === LoginModeEnum.Email ? LoginModeEnum.Password : LoginModeEnum.Email);
  }

  readonly login = exclusive(() => {
    // Comes before isLoading is set, or an invalid form would stay in its loading state.
    if (this.loginForm.invalid) return EMPTY;
    this.isLoading.set(true);
    void this.overlays.closeToasts(); // toasts of the last try
    return this.mode() === LoginModeEnum.Email ? this.loginEmail() : this.loginPassword();
  });

  loginWithBiometric(tap: Event): void {
    tap.stopPropagation();
    void this.triggerBiometricLogin();
  }

  navigateActivateAccount(): void {
    void this.navigation.navigateForward(appRoutePaths.accountSetupInstructions, withReturnUrl());
  }

  navigateForgotPassword(): void {
    void this.navigation.navigateForward(appRoutePaths.forgotPassword, withReturnUrl());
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
    // The username mode has no form of its own here: it opens as password mode, and so does the
    // form when biometrics are ruled out.
    if (isBiometricOver || mode === LoginModeEnum.Username) this.setMode(LoginModeEnum.Password);
    const isRefused = error === LoginQueryErrorEnum.Forbidden;
    // mode=password counts only together with error=3; alone, it leaves the form in email mode.
    // The problem is set after setMode, which would clear it.
    if (isRefused && mode === LoginModeEnum.Password) this.setMode(LoginModeEnum.Password);
    if (isRefused) this.loginError.set(LoginErrorEnum.NoAccess);
    else if (error === LoginQueryErrorEnum.BadPassword) this.loginError.set(LoginErrorEnum.BadPassword);
    else raiseQueryError(error);
    // Other pages lead here when they find the account locked.
    const { problem } = (history.state ?? {}) as { problem?: string };
    if (!problem) return;
    this.tellLock(problem);
    history.replaceState({ ...history.state, problem: undefined }, ''); // told once: "back" and a reload lead here again
  }

  private tellLock(reason: string): void {
    this.lockReason.set(reason);
    this.loginError.set(LoginErrorEnum.Locked);
  }

  private loginEmail(): Observable<unknown> {
    return requestLoginLink(this.auth, this.emailControl.value).pipe(
      catchError(() => {
        this.isLoading.set(false);
        this.loginError.set(LoginErrorEnum.MagicLogin);
        return EMPTY;
      }),
    );
  }

  private loginPassword(): Observable<unknown> {
    const { email, password } = this.loginForm.getRawValue();
    const clientId = this.loginInformations.find(({ userName }) => userName === email)?.clientId;
    const credentials = { email, password, userName: email, ...(clientId !== undefined && { clientId }) };
    // The practice config is asked for only once the token is there. takeUntil stands before
    // catchError, so a sign-out that begins drops a running sign-in but doesn't cut off the
    // handling of a failure.
    return from(deviceId()).pipe(
      switchMap((uuid) => this.auth.getTokenWithPatientAccounts({ ...credentials, deviceId: uuid })),
      switchMap(({ navigatingToSelectAccount }) =>
        this.practiceConfig.practiceConfigCache$(true).pipe(
          catchError(() => of(null)), // without an answer, the settings loaded at the sign-in are used
          map(() => navigatingToSelectAccount),
        ),
      ),
      takeUntil(this.signOut.begun$),
      tap((isNavigating) => {
        // True when the choice of an account has taken over the navigation, so that finish()
        // doesn't start another.
        this.finish(isNavigating);
      }),
      catchError(async (failure: unknown) => {
        // Has to be over first: giveUp() resets loginError and would wipe out the reason set
        // below.
        await this.giveUp();
        if (failure instanceof SessionTimedOutError) this.loginError.set(LoginErrorEnum.BadPassword);
        else if (failure instanceof LockedError)
          this.tellLock('This account is locked for now. Please contact your practice.');
        else throw failure;
      }),
    );
  }

  /** Offers to sign in by face or finger while the form holds the email address of the person who has set that up. */
  private checkForBiometric(): void {
    // valueChanges doesn't emit the present value, and combineLatest waits for a first value from
    // each source. startWith gives that push; its '' goes no further, since map reads the control.
    const email$ = this.emailControl.valueChanges.pipe(
      startWith(''),
      map(() => this.emailControl.value),
      distinctUntilChanged(),
    );
    const isPaymentUnread = this.storage.read(StorageHelper.isPaymentUnreadKey) === true;
    // start() and a failed restore both come here. Without this, older subscriptions would go on
    // setting the offer and could ask for face or finger as well.
    this.biometricOffer.unsubscribe();
    this.biometricOffer = combineLatest([
      this.biometrics.hasBiometricSetup(),
      this.biometrics.biometricIconSource(),
      this.biometrics.biometricUsername(),
      email$,
    ])
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(([hasBiometricSetup, icon, username, email]) => {
        const canLogin = hasBiometricSetup && icon !== '' && username !== '' && isSameEmail(username, email);
        this.biometricIconSrc.set(`assets/icons/${icon}`);
        this.canLoginWithBiometric.set(canLogin);
        // The page first says how a payment went, or that a foreign server would get the session.
        if (isPaymentUnread || this.settings.getForeignHost() !== undefined) return;
        // The order of the && matters: consumeAutoPromptBiometric is called only while there is
        // something to offer.
        if (canLogin && this.biometrics.consumeAutoPromptBiometric()) void this.triggerBiometricLogin();
      });
  }

  private readonly triggerBiometricLogin = exclusive(() =>
    this.biometrics.loginWithBiometric().pipe(
      switchMap((isRestored) => {
        if (isRestored) return this.openRestoredSession();
        // Nothing was restored: the offer is worked out again, and EMPTY ends the attempt without
        // a navigation.
        this.checkForBiometric();
        return EMPTY;
      }),
      takeUntil(this.signOut.begun$),
      catchError(async (failure: unknown) => {
        // Signs out before the failure goes on: the throw rejects this async function, which makes
        // the observable fail with the same error.
        await this.giveUp();
        throw failure;
      }),
    ),
  );

  private openRestoredSession(): Observable<unknown> {
    // Set only here, once the phone has opened the session. If refresh() answers false, giveUp()
    // resets it and no user data is asked for.
    this.isLoading.set(true);
    return this.biometrics.isBiometricAvailable().pipe(
      switchMap((type) => this.auth.refresh(toBiometricType(type))),
      switchMap((isRefreshed) => (isRefreshed ? this.openAccount() : this.giveUp())),
    );
  }

  private openAccount(): Observable<unknown> {
    return this.auth.getUserData().pipe(
      switchMap(() => this.auth.handleUserLoginWithMultiplePatients()),
      tap(({ navigationAlreadyHandled }) => {
        this.finish(navigationAlreadyHandled);
      }),
    );
  }

  /** Signs out after an unfinished sign-in. */
  private giveUp(): Promise<void> {
    // finally also frees the form when the sign-out itself fails.
    return this.auth.logOut(false).finally(() => {
      this.isLoading.set(false);
      this.loginError.set(LoginErrorEnum.None);
    });
  }

  private finish(isOnTheWay: boolean): void {
    if (!isOnTheWay) void this.navigation.navigateRoot(addressAfterSignIn());
    this.biometrics.consumeAutoPromptBiometric(); // no question for face or finger right after signing out
  }
}

/**
 * The page of the signed-in app that was asked for, or else home. Other addresses may lead to the sign-in page again, and
 * the payment page no longer knows what was to be paid.
 */
function addressAfterSignIn(): string {
  // Without a returnUrl, '' fails the test below and leads to onboarding. The slash after /app
  // matters: /application would not pass.
  const { returnUrl = '' } = currentQueryParams();
  const isKnown = returnUrl.startsWith('/app/') && pathOf(returnUrl) !== appRoutePaths.payment;
  return isKnown ? returnUrl : appRoutePaths.onboarding;
}
