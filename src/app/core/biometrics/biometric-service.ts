import { inject } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslateService } from '@ngx-translate/core';
import { BehaviorSubject, catchError, defer, finalize, from, map, type Observable, of, switchMap, tap } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { isSameEmail } from '../../base/helpers/string-helpers';
import { AppLogger } from '../logging/app-logger';
import { appRoutePaths } from '../routes/app-route-paths';
import { SessionTokens } from '../session/session-tokens';
import type { BiometricSetup } from '../storage/biometric-setup';
import { StorageHelper } from '../storage/storage-helper';
import { JwtHelper } from '../token/jwt-helper';
import { BiometricError, BiometricErrorCode, BiometricTokenExpiredError } from './biometric-errors';
import { type BiometricType, BiometricTypeLabel } from './biometric-type';
import { createSecret } from './create-secret';

interface EncryptedTokens {
  accessToken: string | null;
  refreshToken: string | null;
}

const lockoutMs = 5 * 60_000;

/**
 * Signs a patient in by face or finger. The tokens lie encrypted on the device; the phone gives out the secret that
 * decrypts them only after it has recognised its owner.
 */
export abstract class BiometricService {
  protected readonly storage = inject(StorageHelper);
  private readonly tokens = inject(SessionTokens);
  private readonly translate = inject(TranslateService);
  private readonly overlays = inject(Overlays);
  private readonly navigation = inject(NavController);
  private readonly logger = inject(AppLogger);

  readonly maxAttemptsAllowed = 3;
  /** Whether the phone is asking for face or finger, to sign somebody in. */
  readonly isAsking$ = new BehaviorSubject(false);
  /** The kind of biometrics that the phone last reported; null if the question failed. */
  biometricType: BiometricType | null = null;
  protected secret = '';
  private shouldAutoPromptBiometric = true;

  /** The file in assets/icons for the sign-in button; empty for no button. */
  abstract biometricIconSource(): Observable<string>;
  abstract isBiometricAvailable(): Observable<BiometricType>;
  /** Stores `secret` on the phone. */
  protected abstract registerSecret(): Observable<unknown>;
  /** The phone first asks for face or finger. */
  protected abstract loadSecret(): Observable<string | null>;
  /** The texts that ask a patient whether to use biometrics. */
  protected abstract getPromptMessages(type: BiometricType): [header: string, message: string];

  protected deleteEncrypt(): Observable<unknown> {
    return of(null);
  }

  protected handleFailBiometric(): Observable<unknown> {
    return of(null);
  }

  /** True only for the first call after the app's start: then the phone asks for face or finger without a tap. */
  consumeAutoPromptBiometric(): boolean {
    const should = this.shouldAutoPromptBiometric;
    this.shouldAutoPromptBiometric = false;
    return should;
  }

  /** Whether somebody uses biometrics on this device; while a patient is signed in, whether that patient does. */
  hasBiometricSetup(): Observable<boolean> {
    return this.getAvailableType().pipe(
      map((type) => {
        this.biometricType = type;
        const [token, setup] = [this.getToken(), this.getSetup()];
        return !!setup?.useBiometric && (!token || JwtHelper.getPatientRid(token) === setup.patientRid);
      }),
    );
  }

  biometricUsername(): Observable<string> {
    return defer(() => {
      const setup = this.getSetup();
      return of(setup?.useBiometric ? setup.username : '');
    });
  }

  /**
   * Asks whether to use biometrics, after a sign-in by other means. Each patient is asked once, and again after a
   * change of their email address.
   */
  requestToUseBiometricIfNeeded(username: string): Observable<unknown> {
    return defer(() => {
      this.storage.delete(StorageHelper.biometricAttemptFailsHistoryKey);
      return this.hasBiometricSetup();
    }).pipe(
      switchMap((hasSetup) => {
        const type = this.biometricType;
        const hasAnswered = hasSetup || this.hadDeclinedToUseBiometric();
        if (type && hasAnswered && isSameEmail(this.getSetup()?.username ?? '', username)) return of(null);
        return this.attempt(this.clearBiometricSetup()).pipe(
          switchMap(() => (type ? this.requestToUseBiometric(type, username) : of(null))),
        );
      }),
    );
  }

  /** True when the stored tokens are back in place; the caller renews them. */
  loginWithBiometric(): Observable<boolean> {
    return defer(() => {
      this.isAsking$.next(true);
      return this.checkBiometricSetupAndLockout(this.getBiometricFailureHistory());
    }).pipe(
      switchMap((hasSetup) => this.loadSecretAndRestoreToken(hasSetup)),
      map(() => {
        this.storage.delete(StorageHelper.biometricAttemptFailsHistoryKey);
        return true;
      }),
      catchError((failure: unknown) => this.attempt(this.handleFailure(failure)).pipe(map(() => false))),
      finalize(() => {
        this.isAsking$.next(false);
      }),
    );
  }

  /** Encrypts and stores the present tokens, if the secret is known. */
  storeTokens(): Observable<unknown> {
    return this.attempt(defer(() => this.encryptTokens()));
  }

  /** Called at the end of a session, so that the next patient's tokens aren't stored under this one's secret. */
  forgetSecret(): void {
    this.secret = '';
  }

  clearBiometricSetup(): Observable<unknown> {
    return defer(() => {
      this.forgetSecret();
      this.storage.delete(StorageHelper.biometricSetupKey);
      this.storage.delete(StorageHelper.encryptedTokensKey);
      this.storage.delete(StorageHelper.keyForAndroidFingerprintKey);
      return this.deleteEncrypt();
    });
  }

  /** Opens an alert, and emits it as soon as it is open. */
  showBiometricAlert$(
    message: string,
    header = '',
    buttonText = this.text('biometric.OK'),
  ): Observable<HTMLIonAlertElement> {
    return defer(async () => {
      const { AlertController } = await import('@ionic/angular/alert-controller');
      const buttons = [{ text: buttonText, role: 'cancel' }];
      const alert = await new AlertController().create({ mode: 'ios', header, message, buttons });
      await alert.present();
      return alert;
    });
  }

  protected getAvailableType(): Observable<BiometricType | null> {
    return this.isBiometricAvailable().pipe(catchError(() => of(null)));
  }

  protected getBiometricFailureHistory(): string[] {
    return this.storage.read(StorageHelper.biometricAttemptFailsHistoryKey) ?? [];
  }

  protected text(key: string, parameters?: Record<string, string>): string {
    return this.translate.instant(key, parameters) as string;
  }

  private hadDeclinedToUseBiometric(): boolean {
    const setup = this.getSetup();
    return setup?.useBiometric === false && JwtHelper.getPatientRid(this.getToken()) === setup.patientRid;
  }

  private requestToUseBiometric(type: BiometricType, username: string): Observable<unknown> {
    const [header, message] = this.getPromptMessages(type);
    return this.ask({ header, message }, 'biometric.DONT_ALLOW', 'biometric.ALLOW').pipe(
      switchMap((isAllowed) => this.setupBiometric(isAllowed, username)),
    );
  }

  private setupBiometric(useBiometric: boolean, username: string): Observable<unknown> {
    const storeSetup = () => {
      const patientRid = JwtHelper.getPatientRid(this.getToken());
      this.storage.write(StorageHelper.biometricSetupKey, { patientRid, useBiometric, username });
    };
    if (!useBiometric) {
      storeSetup();
      return of(null);
    }
    return defer(() => {
      this.secret = createSecret();
      return this.registerSecret();
    }).pipe(
      tap(storeSetup),
      switchMap(() => this.encryptTokens()),
      catchError(() =>
        this.ask(
          { header: 'biometric.SETUP_FAILED', subHeader: 'biometric.DO_YOU_WANT_RETRY' },
          'biometric.DONT_USE_BIOMETRIC',
          'biometric.RETRY',
        ).pipe(switchMap((wantsRetry) => (wantsRetry ? this.setupBiometric(true, username) : of(null)))),
      ),
    );
  }

  private encryptTokens(): Observable<unknown> {
    const { secret } = this;
    if (!secret) return of(null);
    const tokens: EncryptedTokens = {
      accessToken: this.getToken(),
      refreshToken: this.storage.read(StorageHelper.refreshTokenKey),
    };
    return defer(() => import('./salted-aes')).pipe(
      tap(({ encrypt }) => {
        this.storage.write(StorageHelper.encryptedTokensKey, encrypt(JSON.stringify(tokens), secret));
      }),
    );
  }

  private checkBiometricSetupAndLockout(history: string[]): Observable<boolean> {
    const recent = history.filter((time) => Date.parse(time) > Date.now() - lockoutMs);
    if (recent.length >= this.maxAttemptsAllowed) throw new BiometricError(BiometricErrorCode.BIOMETRIC_LOCKED_OUT);
    return this.hasBiometricSetup();
  }

  private loadSecretAndRestoreToken(hasSetup: boolean): Observable<unknown> {
    if (!hasSetup) throw new Error('No biometric setup');
    return this.loadSecret().pipe(
      switchMap((secret) => {
        this.secret = secret ?? '';
        return this.restoreToken();
      }),
    );
  }

  private restoreToken(): Observable<unknown> {
    return defer(async () => {
      const encrypted = this.storage.read(StorageHelper.encryptedTokensKey);
      if (!this.secret) throw new Error('Secret not found');
      if (!encrypted) throw new Error('Tokens not found');
      const { decrypt } = await import('./salted-aes');
      return JSON.parse(decrypt(encrypted, this.secret)) as EncryptedTokens;
    }).pipe(
      tap(({ accessToken, refreshToken }) => {
        if (!accessToken || !refreshToken || this.isTokenExpired(refreshToken)) throw new BiometricTokenExpiredError();
        this.tokens.open({ token: accessToken, refreshToken });
      }),
    );
  }

  private isTokenExpired(token: string): boolean {
    return JwtHelper.getExp(token).getTime() < Date.now();
  }

  private handleFailure(failure: unknown): Observable<unknown> {
    if (failure instanceof BiometricTokenExpiredError) return this.handleBiometricTokenExpired();
    switch (failure instanceof BiometricError && failure.code) {
      case BiometricErrorCode.BIOMETRIC_LOCKED_OUT:
        return this.showBiometricAlert$(this.text('biometric.TOO_MANY_ATTEMPTS'));
      // The phone no longer has the secret: it deletes it when another face or finger is added.
      case BiometricErrorCode.BIOMETRIC_UNKNOWN_ERROR:
      case BiometricErrorCode.BIOMETRIC_SECRET_NOT_FOUND:
        return this.attempt(this.clearBiometricSetup()).pipe(
          switchMap(() => this.showBiometricAlert$(this.text('biometric.SETUP_EXPIRED'))),
        );
      default:
        return this.handleFailBiometric();
    }
  }

  private handleBiometricTokenExpired(): Observable<unknown> {
    const label = { biometricType: BiometricTypeLabel[this.biometricType ?? ''] };
    const title = this.text('biometric.credentialsExpired.TITLE', label);
    const message = this.text('biometric.credentialsExpired.MESSAGE', label);
    const button = this.text('biometric.credentialsExpired.LOGIN_MANUALLY', label);
    return this.attempt(this.clearBiometricSetup()).pipe(
      switchMap(() => this.showBiometricAlert$(message, title, button)),
      switchMap((alert) => alert.onDidDismiss()),
      switchMap(() =>
        this.navigation.navigateRoot([appRoutePaths.login], {
          queryParams: { canLoginWithBiometric: false },
          queryParamsHandling: 'merge',
        }),
      ),
    );
  }

  private getToken(): string | null {
    return this.storage.read(StorageHelper.tokenKey);
  }

  private getSetup(): BiometricSetup | null {
    return this.storage.read(StorageHelper.biometricSetupKey);
  }

  /** Asks a question that only its buttons close, because the answer is kept for good. */
  private ask(texts: AlertOptions, no: string, yes: string): Observable<boolean> {
    const buttons = [
      { text: no, role: 'cancel' },
      { text: yes, role: 'confirm' },
    ];
    return defer(() => {
      const over = new AbortController(); // closes the question when its subscriber is gone
      return from(this.overlays.askAlert({ mode: 'ios', backdropDismiss: false, ...texts, buttons }, over.signal)).pipe(
        map((role) => role === 'confirm'),
        finalize(() => {
          over.abort();
        }),
      );
    });
  }

  /** Runs a step whose failure is only logged, so that the patient can still sign in. */
  private attempt(step: Observable<unknown>): Observable<unknown> {
    return step.pipe(
      catchError((failure: unknown) => {
        this.logger.error('Biometrics', failure);
        return of(null);
      }),
    );
  }
}
