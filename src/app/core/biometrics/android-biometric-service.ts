import { inject } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { BiometricService } from './biometric-service';
import type { BiometricType } from './biometric-type';
import { FingerprintService } from './fingerprint-service';

/** Sign-in by fingerprint. Android itself counts failed tries. */
export class AndroidBiometricService extends BiometricService {
  private readonly fingerprint = inject(FingerprintService);

  biometricIconSource(): Observable<string> {
    return this.getAvailableType().pipe(map((type) => (type === 'finger' ? 'android-fingerprint.svg' : '')));
  }

  isBiometricAvailable(): Observable<BiometricType> {
    return this.fingerprint.isAvailable();
  }

  protected registerSecret(): Observable<unknown> {
    return this.fingerprint.encrypt(this.secret, ...this.getDialogTexts());
  }

  protected loadSecret(): Observable<string> {
    return this.fingerprint.decrypt(this.maxAttemptsAllowed, ...this.getDialogTexts());
  }

  protected override deleteEncrypt(): Observable<unknown> {
    return this.fingerprint.delete();
  }

  protected getPromptMessages(type: BiometricType): [string, string] {
    if (type !== 'finger') return ['', ''];
    return [
      this.text('biometric.askToUseBiometric.FINGER_ANDROID'),
      this.text('biometric.biometricUsageDescription.FINGER_ANDROID'),
    ];
  }

  private getDialogTexts(): [title: string, message: string, hint: string] {
    return [
      this.text('biometric.prompt.TITLE'),
      this.text('biometric.prompt.MESSAGE'),
      this.text('biometric.prompt.HINT'),
    ];
  }
}
