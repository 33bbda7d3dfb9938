/*
 * Answers each question about biometrics at once with no, an empty text or null. The overrides
 * replace the base class's flows as a whole, so they read no storage, open no alert and leave
 * `isAsking$` at false.
 */
import { type Observable, of } from 'rxjs';
import { BiometricService } from './biometric-service';
import type { BiometricType } from './biometric-type';

/** For devices without biometrics: always says no. */
export class NoopBiometricService extends BiometricService {
  biometricIconSource(): Observable<string> {
    return of('');
  }

  isBiometricAvailable(): Observable<BiometricType> {
    return of('');
  }

  override hasBiometricSetup(): Observable<boolean> {
    return of(false);
  }

  override biometricUsername(): Observable<string> {
    return of('');
  }

  override requestToUseBiometricIfNeeded(): Observable<unknown> {
    return of(null);
  }

  override loginWithBiometric(): Observable<boolean> {
    return of(false);
  }

  override storeTokens(): Observable<unknown> {
    return of(null);
  }

  override clearBiometricSetup(): Observable<unknown> {
    return of(null);
  }

  protected registerSecret(): Observable<unknown> {
    return of(null);
  }

  /**
   * The base class demands these last three, but the flows that would call them are overridden
   * above.
   */
  protected loadSecret(): Observable<null> {
    return of(null);
  }

  protected getPromptMessages(): [string, string] {
    return ['', ''];
  }
}
