import { inject } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslateService } from '@ngx-translate/core';
import { catchError, defer, finalize, forkJoin, from, map, type Observable, of, switchMap } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { isSameEmail } from '../../base/helpers/string-helpers';
import { AppLogger } from '../logging/app-logger';
import { appRoutePaths } from '../routes/app-route-paths';
import { JwtHelper } from '../session/jwt-helper';
import { SessionTokens } from '../session/session-tokens';
import { StorageHelper } from '../storage/storage-helper';
import { BiometricError, BiometricErrorCode, BiometricTokenExpiredError } from './biometric-errors';
import { type BiometricType, BiometricTypeLabel } from './biometric-type';
import { createSecret } from './create-secret';

/** Whether a patient wants to sign in by face or finger on this device. */
export interface BiometricSetup {
  patientRid?: number | undefined;
  useBiometric: boolean;
  username: string;
}

interface EncryptedTokens {
  accessToken: string | null;
  refreshToken: string | null;
  patientCount: number | null;
}

const lockoutMs = 5 * 60_000;

/**
 * Signs a patient in again by face or finger. The phone gives out a secret only to its owner;
 * that secret opens the tokens, which lie encrypted on the device.
 */
export abstract class BiometricService {
  protected readonly storage = inject(StorageHelper);
  private readonly tokens = inject(SessionTokens);
  private readonly translate = inject(TranslateService);
  private readonly overlays = inject(Overlays);
  private readonly navigation = inject(NavController);
  private readonly logger = inject(AppLogger);

  readonly maxAttemptsAllowed = 3;
  /** What the phone offered when it was last asked; null if it couldn't tell. */
  biometricType: BiometricType | null = null;
  protected secret = '';
  private shouldAutoPromptBiometric = true;

  /** The picture of the button that starts it, in assets/icons; empty for no button. */
  abstract biometricIconSource(): Observable<string>;
  abstract isBiometricAvailable(): Observable<BiometricType>;
  /** Gives `secret` to the phone to keep. */
  protected abstract registerSecret(): Observable<unknown>;
  /** The phone asks for face or finger before it gives the secret back. */
  protected abstract loadSecret(): Observable<string | null>;
  /** The header and the message that ask a patient whether to use it. */
  protected abstract getPromptMessages(type: BiometricType): [header: string, message: string];

  protected deleteEncrypt(): Observable<unknown> {
    return of(null);
  }

  protected handleFailBiometric(): Observable<unknown> {
    return of(null);
  }

  /** True once in each run of the app: then the phone asks without a tap. */
  consumeAutoPromptBiometric(): boolean {
    const should = this.shouldAutoPromptBiometric;
    this.shouldAutoPromptBiometric = false;
    return should;
  }

  /** While nobody is signed in, it doesn't matter whose setup it is. */
  hasBiometricSetup(): Observable<boolean> {
    return forkJoin([this.getToken(), this.getSetup(), this.getAvailableType()]).pipe(
      map(([token, setup, type]) => {
        this.biometricType = type;
        return !!setup?.useBiometric && (!token || JwtHelper.getPatientRid(token) === setup.patientRid);
      }),
    );
  }

  biometricUsername(): Observable<string> {
    return this.getSetup().pipe(map((setup) => (setup?.useBiometric ? setup.username : '')));
  }

  /** After signing in another way: asks each patient once, and again for another address: the sign-in page goes by it. */
  requestToUseBiometricIfNeeded(username: string): Observable<unknown> {
    return this.attempt(this.storage.remove(StorageHelper.biometricAttemptFailsHistoryKey)).pipe(
      switchMap(() =>
        forkJoin([
          this.hasBiometricSetup(),
          this.getAvailableType(),
          this.hadDeclinedToUseBiometric(),
          this.getSetup(),
        ]),
      ),
      switchMap(([hasSetup, type, hasDeclined, setup]) => {
        const hasAnswered = (hasSetup || hasDeclined) && isSameEmail(setup?.username ?? '', username);
        if (type && hasAnswered) return of(null);
        return this.attempt(this.clearBiometricSetup()).pipe(
          switchMap(() => (type ? this.requestToUseBiometric(type, username) : of(null))),
        );
      }),
    );
  }

  /** True when the tokens are back; the caller renews them next. */
  loginWithBiometric(): Observable<boolean> {
    return this.getBiometricFailureHistory().pipe(
      switchMap((history) => this.checkBiometricSetupAndLockout(history)),
      switchMap((hasSetup) => this.loadSecretAndRestoreToken(hasSetup)),
      switchMap(() => this.attempt(this.storage.remove(StorageHelper.biometricAttemptFailsHistoryKey))),
      map(() => true),
      catchError((failure: unknown) => this.attempt(this.handleFailure(failure)).pipe(map(() => false))),
    );
  }

  /** Keeps the encrypted copy up to date while the secret is known. */
  storeTokens(): Observable<unknown> {
    return this.attempt(this.encryptTokens());
  }

  /** When a session ends: else the next person's tokens would be kept for this one. */
  forgetSecret(): void {
    this.secret = '';
  }

  clearBiometricSetup(): Observable<unknown> {
    return defer(() => {
      this.forgetSecret();
      return forkJoin([
        this.storage.remove(StorageHelper.biometricSetupKey),
        this.storage.remove(StorageHelper.encryptedTokensKey),
        this.storage.remove(StorageHelper.keyForAndroidFingerprintKey),
        this.deleteEncrypt(),
      ]);
    });
  }

  /** Delivers the alert as soon as it shows. */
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

  protected getBiometricFailureHistory(): Observable<string[]> {
    return this.storage.get(StorageHelper.biometricAttemptFailsHistoryKey).pipe(map((history) => history ?? []));
  }

  protected text(key: string, parameters?: Record<string, string>): string {
    return this.translate.instant(key, parameters) as string;
  }

  /** A refusal counts only for the patient who gave it. */
  private hadDeclinedToUseBiometric(): Observable<boolean> {
    return forkJoin([this.getToken(), this.getSetup()]).pipe(
      map(([token, setup]) => setup?.useBiometric === false && JwtHelper.getPatientRid(token) === setup.patientRid),
    );
  }

  private requestToUseBiometric(type: BiometricType, username: string): Observable<unknown> {
    const [header, message] = this.getPromptMessages(type);
    return this.ask({ header, message }, 'biometric.DONT_ALLOW', 'biometric.ALLOW').pipe(
      switchMap((isAllowed) => this.setupBiometric(isAllowed, username)),
    );
  }

  private setupBiometric(useBiometric: boolean, username: string): Observable<unknown> {
    const storeSetup = () =>
      this.getToken().pipe(
        map((token) => ({ patientRid: JwtHelper.getPatientRid(token), useBiometric, username })),
        switchMap((setup) => this.storage.store(StorageHelper.biometricSetupKey, setup)),
      );
    if (!useBiometric) return storeSetup();
    return defer(() => {
      this.secret = createSecret();
      return this.registerSecret();
    }).pipe(
      switchMap(storeSetup),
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
    return defer(() => {
      const { secret } = this;
      if (!secret) return of(null);
      return forkJoin({
        accessToken: this.getToken(),
        refreshToken: this.storage.get(StorageHelper.refreshTokenKey),
        patientCount: this.storage.get(StorageHelper.patientCountKey),
      } satisfies Record<keyof EncryptedTokens, unknown>).pipe(
        switchMap(async (tokens) => (await import('./salted-aes')).encrypt(JSON.stringify(tokens), secret)),
        switchMap((encrypted) => this.storage.store(StorageHelper.encryptedTokensKey, encrypted)),
      );
    });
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
    return this.storage.get(StorageHelper.encryptedTokensKey).pipe(
      switchMap(async (encrypted) => {
        if (!this.secret) throw new Error('Secret not found');
        if (!encrypted) throw new Error('Tokens not found');
        const { decrypt } = await import('./salted-aes');
        return JSON.parse(decrypt(encrypted, this.secret)) as EncryptedTokens;
      }),
      switchMap(({ accessToken, refreshToken, patientCount }) => {
        if (!accessToken || !refreshToken || this.isTokenExpired(refreshToken)) throw new BiometricTokenExpiredError();
        const pair = { token: accessToken, refreshToken };
        return this.tokens.open(pair, [this.storage.store(StorageHelper.patientCountKey, patientCount)]);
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
      // The phone has forgotten the secret, as it does when another face or finger is added.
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

  private getToken(): Observable<string | null> {
    return this.storage.get(StorageHelper.tokenKey);
  }

  private getSetup(): Observable<BiometricSetup | null> {
    return this.storage.get(StorageHelper.biometricSetupKey);
  }

  /** Only the buttons answer: "no" counts for good. */
  private ask(texts: AlertOptions, no: string, yes: string): Observable<boolean> {
    const buttons = [
      { text: no, role: 'cancel' },
      { text: yes, role: 'confirm' },
    ];
    return defer(() => {
      const over = new AbortController(); // nobody waits for the answer any more
      return from(this.overlays.askAlert({ mode: 'ios', backdropDismiss: false, ...texts, buttons }, over.signal)).pipe(
        map((role) => role === 'confirm'),
        finalize(() => {
          over.abort();
        }),
      );
    });
  }

  /** Biometrics are a comfort: what goes wrong with them beside the way is logged, and the sign-in goes on. */
  private attempt(step: Observable<unknown>): Observable<unknown> {
    return step.pipe(
      catchError((failure: unknown) => {
        this.logger.error('Biometrics', failure);
        return of(null);
      }),
    );
  }
}
