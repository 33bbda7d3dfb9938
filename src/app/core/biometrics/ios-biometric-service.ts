/*
 * Keeps the sign-in secret in the iOS store through the biometric plugin and supplies the texts
 * and icons for Face ID and Touch ID. The base class leads: it creates the secret before it asks
 * for storage here, and takes the released one to decrypt the tokens. Failed sign-ins come back
 * here too, as times that the base class reads for its lockout.
 */
import { AccessControl, BiometryType } from '@capgo/capacitor-native-biometric/dist/esm/definitions';
import { defer, map, type Observable } from 'rxjs';
import { StorageHelper } from '../storage/storage-helper';
import { BiometricError, BiometricErrorCode } from './biometric-errors';
import { biometricPlugin, releaseSecret } from './biometric-plugin';
import { BiometricService } from './biometric-service';
import type { BiometricType } from './biometric-type';

const key = 'biometric-secret';
const types: Partial<Record<BiometryType, BiometricType>> = {
  [BiometryType.TOUCH_ID]: 'finger',
  [BiometryType.FACE_ID]: 'face',
};

export class IosBiometricService extends BiometricService {
  private readonly plugin = biometricPlugin();

  biometricIconSource(): Observable<string> {
    const icons: Partial<Record<string, string>> = { face: 'face-id.svg', finger: 'touch-id.svg' };
    return this.getAvailableType().pipe(map((type) => icons[type ?? ''] ?? ''));
  }

  isBiometricAvailable(): Observable<BiometricType> {
    return defer(() => this.plugin.isAvailable({ useFallback: false })).pipe(
      map(({ isAvailable, biometryType }) => {
        // The base class turns this error into a null type, so no icon is shown and no patient is
        // asked to use biometrics.
        if (!isAvailable) throw new BiometricError(BiometricErrorCode.BIOMETRIC_UNAVAILABLE);
        return types[biometryType] ?? 'biometric';
      }),
    );
  }

  protected registerSecret(): Observable<unknown> {
    const accessControl = AccessControl.BIOMETRY_CURRENT_SET; // iOS deletes the secret when a face or finger is added
    return defer(() => this.plugin.setData({ key, value: this.secret, accessControl }));
  }

  protected loadSecret(): Observable<string> {
    return defer(() => releaseSecret(this.plugin, { key, reason: this.text('biometric.PLEASE_UNLOCK') }));
  }

  /**
   * Adds the time of this failure to those before it. The base class refuses a sign-in once three
   * lie within five minutes: after failures at 10:00, 10:01 and 10:02 a try at 10:03 is locked
   * out, while one at 10:06 finds only the last two at most. A lockout itself isn't added, so it
   * doesn't prolong the wait.
   */
  protected override handleFailBiometric(): Observable<unknown> {
    const history = [...this.getBiometricFailureHistory(), new Date().toISOString()];
    return this.storage.store(StorageHelper.biometricAttemptFailsHistoryKey, history);
  }

  protected getPromptMessages(type: BiometricType): [string, string] {
    switch (type) {
      case 'face':
        return [this.text('biometric.askToUseBiometric.FACE'), this.text('biometric.biometricUsageDescription.FACE')];
      case 'finger':
        return [
          this.text('biometric.askToUseBiometric.FINGER_IOS'),
          this.text('biometric.biometricUsageDescription.FINGER_IOS'),
        ];
      default:
        return ['', ''];
    }
  }
}
