import { inject, Injectable } from '@angular/core';
import { AccessControl, BiometryType } from '@capgo/capacitor-native-biometric/dist/esm/definitions';
import { TranslateService } from '@ngx-translate/core';
import { defer, map, type Observable, of, retry, tap, throwError } from 'rxjs';
import { StorageHelper } from '../storage/storage-helper';
import { BiometricError, BiometricErrorCode } from './biometric-errors';
import { biometricPlugin, releaseSecret } from './biometric-plugin';

const clientId = 'ZUNA';
const withFingerprint = [BiometryType.FINGERPRINT, BiometryType.MULTIPLE];

/** Stores a secret that Android gives out only for a fingerprint. */
@Injectable({ providedIn: 'root' })
export class FingerprintService {
  private readonly storage = inject(StorageHelper);
  private readonly translate = inject(TranslateService);
  private readonly plugin = biometricPlugin();

  isAvailable(): Observable<'finger' | ''> {
    return defer(() => this.plugin.isAvailable({ useFallback: false })).pipe(
      map(({ strongBiometryIsAvailable, biometryType }) =>
        strongBiometryIsAvailable && withFingerprint.includes(biometryType) ? 'finger' : '',
      ),
    );
  }

  /** Stores the secret after asking for a fingerprint, so that only the phone's owner can set this up. */
  encrypt(secret: string, title: string, message: string, hint: string): Observable<unknown> {
    return defer(async () => {
      await this.plugin.verifyIdentity({
        ...this.dialog(title, message, hint),
        allowedBiometryTypes: [BiometryType.FINGERPRINT],
        maxAttempts: 5, // Android's own limit
      });
      const accessControl = AccessControl.BIOMETRY_CURRENT_SET; // Android deletes the secret when a finger is added
      await this.plugin.setData({ key: clientId, value: secret, accessControl });
    }).pipe(
      tap(() => {
        this.storage.write(StorageHelper.keyForAndroidFingerprintKey, clientId);
      }),
    );
  }

  decrypt(maxAttempts: number, title: string, message: string, hint: string): Observable<string> {
    return defer(() => {
      const key = this.storage.read(StorageHelper.keyForAndroidFingerprintKey) ?? '';
      return releaseSecret(this.plugin, { key, ...this.dialog(title, message, hint) });
    }).pipe(
      // Asks again after an unknown finger, because the plugin closes its dialog each time.
      retry({
        count: maxAttempts - 1,
        delay: (failure: unknown) =>
          failure instanceof BiometricError && failure.code === BiometricErrorCode.BIOMETRIC_LOCKED_OUT
            ? of(true)
            : throwError(() => failure),
      }),
    );
  }

  delete(): Observable<unknown> {
    return defer(() => this.plugin.deleteData({ key: clientId }));
  }

  private dialog(title: string, subtitle: string, description: string) {
    return { title, subtitle, description, negativeButtonText: this.translate.instant('app.CANCEL') as string };
  }
}
