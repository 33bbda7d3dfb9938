/*
 * Takes the phone's part in a browser, so that the base class can run its whole path of set-up,
 * encryption and sign-in. The kind is a constant face, and the secret goes to storage and comes
 * back without a question.
 */
import { type Observable, of } from 'rxjs';
import { StorageGroup, type StorageKey } from '../storage/storage-key';
import { BiometricService } from './biometric-service';
import type { BiometricType } from './biometric-type';

const secretKey: StorageKey<string> = { name: 'token', group: StorageGroup.Device };

/** For development in a browser: accepts everybody, and stores the secret unprotected. */
export class DevBiometricsService extends BiometricService {
  biometricIconSource(): Observable<string> {
    return of('face-id.svg');
  }

  isBiometricAvailable(): Observable<BiometricType> {
    return of('face');
  }

  protected registerSecret(): Observable<unknown> {
    return this.storage.store(secretKey, this.secret);
  }

  /**
   * A null from storage becomes an empty secret in the base class, and the sign-in then fails with
   * "Secret not found".
   */
  protected loadSecret(): Observable<string | null> {
    return this.storage.get(secretKey);
  }

  protected getPromptMessages(): [string, string] {
    return ['Biometrics', 'Verifying biometrics is not needed for Dev Biometrics Service.'];
  }
}
