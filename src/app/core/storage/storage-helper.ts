import { inject, Injectable } from '@angular/core';
import { defer, type Observable, of } from 'rxjs';
import type { PatientDemographics } from '../../api/portal/patient-demographics';
import type { GuestTokenRequest, PatientAccountSummary } from '../../api/portal/sign-in';
import type { AppSettings } from '../config/app-settings';
import { JwtHelper } from '../token/jwt-helper';
import type { AccessLevel, Persona } from '../token/persona';
import type { BiometricSetup } from './biometric-setup';
import { forgetEarlierValues, type KeyedStore, PhoneStore, WebStore } from './keyed-store';
import type { LoginInformation } from './login-information';
import { StorageGroup, type StorageKey } from './storage-key';

type Fate = Pick<StorageKey, 'isForgottenAtSignOut'>;
const untilSignOut: Fate = { isForgottenAtSignOut: true };

const keyOf =
  (group: StorageGroup) =>
  <T>(name: string, fate: Fate = {}): StorageKey<T> => ({ name, group, ...fate });
const user = keyOf(StorageGroup.User);
const currentUser = keyOf(StorageGroup.CurrentUser);
const device = keyOf(StorageGroup.Device);

/**
 * All that the app stores on the device. The names of a user's keys hold the patient of the stored token, so store the
 * token before them and delete it after them.
 */
@Injectable({ providedIn: 'root' })
export class StorageHelper {
  static readonly personaKey = currentUser<Persona>('persona', untilSignOut);
  static readonly accessLevelKey = currentUser<AccessLevel>('access-level', untilSignOut);
  static readonly tokenKey = currentUser<string>('token', untilSignOut);
  static readonly refreshTokenKey = currentUser<string>('refresh-token', untilSignOut);
  static readonly guestLinkKey = currentUser<GuestTokenRequest>('guest-link', untilSignOut);
  /** When a guest last went to the phone's settings, in milliseconds since 1970. */
  static readonly leftForSettingsKey = currentUser<number>('left-for-settings', untilSignOut);
  static readonly telehealthSessionData = currentUser<object>('telehealth-session');
  static readonly onboardingStepKey = user<number>('onboarding-step', untilSignOut);
  static readonly onboardingCompletedKey = user<boolean>('onboarding-completed', untilSignOut);
  static readonly onboardingDataKey = user<PatientDemographics>('onboarding-data', untilSignOut);
  static readonly geographyDataKey = user<Record<string, string>>('geography-data', untilSignOut);
  static readonly termsAccepted = user<boolean>('terms-accepted', untilSignOut);
  static readonly portalUserEmailKey = user<string>('portal-user-email', untilSignOut);
  static readonly patientUidKey = user<string>('patient-uid', untilSignOut);
  static readonly UserRidKey = user<number>('user-rid', untilSignOut);
  static readonly isEmailVerifiedKey = user<boolean>('is-email-verified', untilSignOut);
  static readonly dobKey = user<string>('dob', untilSignOut);
  static readonly patientCountKey = user<number>('patient-count');
  static readonly isAccountActivatedKey = user<boolean>('is-account-activated', untilSignOut);
  static readonly BackgroundEffectKey = user<unknown>('background-effect');
  /** When the patient last paid, or tried to pay, an amount in US dollars: the practice's list may hear of it late. */
  static readonly paymentTimesKey = user<Readonly<Record<number, number | undefined>>>('payment-times');
  /** What the last payments have left of which balance, the newest first: the practice may still answer with the old one. */
  static readonly balancesLeftKey = user<readonly { balance: number; left: number; at: number }[]>('balances-left');
  static readonly languageKey = device<string>('language');
  static readonly appSettingsKey = device<Partial<AppSettings>>('app-settings');
  static readonly lastSkippedVersionKey = device<string>('last-skipped-version');
  static readonly loginInformationsKey = device<LoginInformation[]>('login-informations');
  static readonly biometricSetupKey = device<BiometricSetup>('biometric-setup');
  static readonly encryptedTokensKey = device<string>('encrypted-tokens');
  /** The end of the last one-time link that the phone may name again. */
  static readonly openedLinkKey = device<string>('opened-link');
  /** The same, once somebody has signed in after it. */
  static readonly spentLinkKey = device<string>('spent-link');
  /** The last access codes with which an account was made here. */
  static readonly usedAccessCodesKey = device<readonly string[]>('used-access-codes');
  static readonly patientAccountsKey = device<readonly PatientAccountSummary[]>('patient-accounts');
  static readonly biometricAttemptFailsHistoryKey = device<string[]>('biometric-attempts-history');
  static readonly keyForAndroidFingerprintKey = device<string>('key-android-fingureprint');
  /** Whether a patient has paid but hasn't seen the result yet. */
  static readonly isPaymentUnreadKey = device<boolean>('is-payment-unread');
  static readonly LastReceviedMessageKey = device<string>('last-read-message');
  /** Pictures as data URLs, by their original addresses. */
  static readonly BackgroundsKey = device<Readonly<Record<string, string>>>('backgrounds');

  private readonly phone = inject(PhoneStore, { optional: true });
  private readonly device: KeyedStore = this.phone ?? new WebStore(() => localStorage);
  /** Each browser tab has its own. A phone uses the device's store, which survives when the system closes the app. */
  private readonly session: KeyedStore = this.phone ?? new WebStore(() => sessionStorage);

  constructor() {
    if (!this.phone) forgetEarlierValues();
  }

  /** The value as it is now. Null if it is missing or unreadable; never fails. */
  read<T>(key: StorageKey<T>): T | null {
    try {
      const text = this.storeOf(key).get(this.nameOf(key));
      return text ? (JSON.parse(text) as T) : null;
    } catch {
      return null;
    }
  }

  /** Fails for a user's key while nobody is signed in, as `delete` does. */
  write<T>(key: StorageKey<T>, value: NoInfer<T> | null | undefined): void {
    this.storeOf(key).set(this.nameOf(key), JSON.stringify(value));
  }

  delete(key: StorageKey): void {
    this.storeOf(key).remove(this.nameOf(key));
  }

  /** Must end before `BackgroundsKey` is read. */
  async loadPictures(): Promise<void> {
    await this.phone?.loadPictures();
  }

  get<T>(key: StorageKey<T>): Observable<T | null> {
    return defer(() => of(this.read(key)));
  }

  store<T>(key: StorageKey<T>, value: NoInfer<T> | null | undefined): Observable<unknown> {
    return defer(() => {
      this.write(key, value);
      return of(null);
    });
  }

  remove(key: StorageKey): Observable<unknown> {
    return defer(() => {
      this.delete(key);
      return of(null);
    });
  }

  /** The name under which the value is stored. @uncalled */
  getKeyName(key: StorageKey): Observable<string> {
    return defer(() => of(this.nameOf(key)));
  }

  private storeOf(key: StorageKey): KeyedStore {
    return isSessions(key) ? this.session : this.device;
  }

  private nameOf({ name, group }: StorageKey): string {
    if (group !== StorageGroup.User && group !== StorageGroup.Practice) return `${group}_${name}`;
    const token = this.read(StorageHelper.tokenKey);
    const id = group === StorageGroup.User ? JwtHelper.getPatientRid(token) : JwtHelper.getClientId(token);
    return `${group}_${String(id)}_${name}`;
  }
}

const isSessions = ({ group, isForgottenAtSignOut }: StorageKey) =>
  isForgottenAtSignOut === true || group === StorageGroup.CurrentUser;
