import { Injectable } from '@angular/core';
import { defer, type Observable } from 'rxjs';
import { JwtHelper } from '../session/jwt-helper';
import { openKeyedStore } from './keyed-store';
import { StorageGroup, type StorageKey } from './storage-key';

const user = (name: string): StorageKey => ({ name, group: StorageGroup.User });
const currentUser = (name: string): StorageKey => ({ name, group: StorageGroup.CurrentUser });
const device = (name: string): StorageKey => ({ name, group: StorageGroup.Device });

/**
 * What the app keeps on the device. Nothing is read or written before somebody subscribes.
 * A user's keys are named after the patient of the stored token: store the token before them, remove it after them.
 */
@Injectable({ providedIn: 'root' })
export class StorageHelper {
  static readonly personaKey = currentUser('persona');
  static readonly accessLevelKey = currentUser('access-level');
  static readonly tokenKey = currentUser('token');
  static readonly refreshTokenKey = currentUser('refresh-token');
  static readonly telehealthSessionData = currentUser('telehealth-session');
  static readonly onboardingStepKey = user('onboarding-step');
  static readonly onboardingCompletedKey = user('onboarding-completed');
  static readonly onboardingDataKey = user('onboarding-data');
  static readonly geographyDataKey = user('geography-data');
  static readonly termsAccepted = user('terms-accepted');
  static readonly portalUserEmailKey = user('portal-user-email');
  static readonly patientUidKey = user('patient-uid');
  static readonly UserRidKey = user('user-rid');
  static readonly isEmailVerifiedKey = user('is-email-verified');
  static readonly dobKey = user('dob');
  static readonly patientCountKey = user('patient-count');
  static readonly isAccountActivatedKey = user('is-account-activated');
  static readonly BackgroundEffectKey = user('background-effect');
  static readonly languageKey = device('language');
  static readonly appSettingsKey = device('app-settings');
  static readonly lastSkippedVersionKey = device('last-skipped-version');
  static readonly loginInformationsKey = device('login-informations');
  static readonly biometricSetupKey = device('biometric-setup');
  static readonly encryptedTokensKey = device('encrypted-tokens');
  static readonly patientAccountsKey = device('patient-accounts');
  static readonly biometricAttemptFailsHistoryKey = device('biometric-attempts-history');
  static readonly keyForAndroidFingerprintKey = device('key-android-fingureprint');
  static readonly LastReceviedMessageKey = device('last-read-message');
  static readonly BackgroundsKey = device('backgrounds');

  private readonly ready = openKeyedStore();

  /** Never fails: what can't be read is null. */
  get<T>(key: StorageKey): Observable<T | null> {
    return defer(() => this.read<T>(key));
  }

  store(key: StorageKey, value: unknown): Observable<unknown> {
    return defer(async () => {
      const [store, name] = await Promise.all([this.ready, this.nameOf(key)]);
      return store.set(name, JSON.stringify(value));
    });
  }

  remove(key: StorageKey): Observable<unknown> {
    return defer(async () => {
      const [store, name] = await Promise.all([this.ready, this.nameOf(key)]);
      return store.remove(name);
    });
  }

  getKeyName(key: StorageKey): Observable<string> {
    return defer(() => this.nameOf(key));
  }

  private async read<T>(key: StorageKey): Promise<T | null> {
    try {
      const [store, name] = await Promise.all([this.ready, this.nameOf(key)]);
      const text = await store.get(name);
      return text ? (JSON.parse(text) as T) : null;
    } catch {
      return null;
    }
  }

  private async nameOf({ name, group }: StorageKey): Promise<string> {
    if (group !== StorageGroup.User && group !== StorageGroup.Practice) return `${group}_${name}`;
    const token = await this.read<string>(StorageHelper.tokenKey);
    const id = group === StorageGroup.User ? JwtHelper.getPatientRid(token) : JwtHelper.getClientId(token);
    return `${group}_${String(id)}_${name}`;
  }
}
