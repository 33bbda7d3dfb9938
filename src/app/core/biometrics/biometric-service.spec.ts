import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom, of } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { type PretendedPhone, pretendPhone } from '../../base/native/pretended-phone.testing';
import { EnvironmentToken } from '../config/environment';
import { AppLogger } from '../logging/app-logger';
import { InactivityWatch } from '../session/inactivity-watch';
import { StorageHelper } from '../storage/storage-helper';
import type { StorageKey } from '../storage/storage-key';
import { AndroidBiometricService } from './android-biometric-service';
import type { BiometricService } from './biometric-service';
import { DevBiometricsService } from './dev-biometrics-service';
import { createBiometricService } from './device-biometrics';
import { IosBiometricService } from './ios-biometric-service';
import { NoopBiometricService } from './noop-biometric-service';

const encode = (claims: object) => `.${btoa(JSON.stringify(claims))}.`;
const tokenOf = (rid: number) => encode({ ptnrid: rid, sub: `uid-${String(rid)}`, PortalUserCustomClaim: 7 });
const refreshToken = (ageInSeconds = 0) => encode({ exp: Date.now() / 1000 + 3600 - ageInSeconds });
const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000);

/** A phone: the secrets it keeps, and how its next prompts fail. */
const phone = { kept: new Map<unknown, unknown>(), type: 2, failures: [] as string[] };

/** Fails as the phone does. */
function prompt(): void {
  const code = phone.failures.shift();
  if (code) throw Object.assign(new Error('refused'), { code });
}

const biometrics = {
  'NativeBiometric.isAvailable': () => ({
    isAvailable: phone.type > 0,
    strongBiometryIsAvailable: true,
    biometryType: phone.type,
  }),
  'NativeBiometric.setData': ({ key, value, accessControl }: Record<string, unknown>) =>
    phone.kept.set(key, accessControl && value),
  'NativeBiometric.getSecureData': ({ key }: Record<string, unknown>) => {
    prompt();
    return { value: phone.kept.get(key) };
  },
  'NativeBiometric.deleteData': ({ key }: Record<string, unknown>) => {
    prompt();
    return phone.kept.delete(key);
  },
};

describe('BiometricService', () => {
  const answers: string[] = [];
  const asked: (string | undefined)[] = [];
  const navigateRoot = vi.fn();
  const error = vi.fn();
  let bridge: PretendedPhone;
  let storage: StorageHelper;
  let service: BiometricService;

  /** Makes a new service, as when the app starts. */
  function start(system: 'ios' | 'android' | 'web', environment = {}): void {
    bridge = pretendPhone({ system, answers: biometrics });
    TestBed.resetTestingModule().configureTestingModule({
      providers: [
        { provide: TranslateService, useValue: { instant: (key: string) => key.replace('biometric.', '') } },
        {
          provide: Overlays,
          useValue: {
            askAlert: ({ header }: { header: string }) => (asked.push(header), Promise.resolve(answers.shift())),
            closeAllOverlays: () => undefined,
          },
        },
        { provide: NavController, useValue: { navigateRoot } },
        { provide: AppLogger, useValue: { error } },
        { provide: InactivityWatch, useValue: { start: () => undefined } },
        { provide: EnvironmentToken, useValue: environment },
      ],
    });
    storage = TestBed.inject(StorageHelper);
    service = TestBed.runInInjectionContext(createBiometricService);
    vi.spyOn(service, 'showBiometricAlert$').mockImplementation((message) => {
      asked.push(message);
      return of({ onDidDismiss: () => Promise.resolve({}) } as HTMLIonAlertElement);
    });
  }
  const store = (key: StorageKey, value: unknown) => firstValueFrom(storage.store(key, value));
  const get = (key: StorageKey) => firstValueFrom(storage.get(key));

  async function signIn(rid: number, answer: 'confirm' | 'cancel', refresh = refreshToken()): Promise<void> {
    await store(StorageHelper.tokenKey, tokenOf(rid));
    await store(StorageHelper.refreshTokenKey, refresh);
    await store(StorageHelper.patientCountKey, 2);
    answers.push(answer);
    await firstValueFrom(service.requestToUseBiometricIfNeeded('a@example.com'));
  }

  async function signOut(): Promise<void> {
    await firstValueFrom(storage.remove(StorageHelper.tokenKey));
    await firstValueFrom(storage.remove(StorageHelper.refreshTokenKey));
  }

  beforeEach(() => {
    sessionStorage.clear();
    localStorage.clear();
    Object.assign(phone, { kept: new Map(), type: 2, failures: [] });
    for (const list of [answers, asked]) list.length = 0;
    vi.clearAllMocks();
  });

  afterEach(() => {
    pretendPhone({ system: 'web' });
    sessionStorage.clear();
    localStorage.clear();
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it('signs a patient in by face after the app was closed', async () => {
    start('ios');
    await signIn(42, 'confirm');
    await signOut();
    start('ios');
    expect(await firstValueFrom(service.loginWithBiometric())).toBe(true);
    expect(await get(StorageHelper.tokenKey)).toBe(tokenOf(42));
    expect(await get(StorageHelper.patientUidKey)).toBe('uid-42');
    expect(await get(StorageHelper.UserRidKey)).toBe(7);
    expect(await get(StorageHelper.patientCountKey)).toBe(2);
    expect(await get(StorageHelper.personaKey)).toBe('patient');
  });

  it('knows of the accounts that were added since the face was asked for', async () => {
    start('ios');
    await signIn(42, 'confirm');
    await store(StorageHelper.patientCountKey, 3);
    await signOut();
    start('ios');
    await firstValueFrom(service.loginWithBiometric());
    expect(await get(StorageHelper.patientCountKey)).toBe(3);
  });

  const question = 'askToUseBiometric.FACE';
  it.each([
    ['nobody was asked before', null, 2, [question]],
    ['this patient refused', { patientRid: 42, useBiometric: false }, 2, []],
    ['this patient uses it', { patientRid: 42, useBiometric: true }, 2, []],
    ['this patient uses it with another address', { patientRid: 42, useBiometric: true, username: 'b' }, 2, [question]],
    ['another patient refused', { patientRid: 1, useBiometric: false }, 2, [question]],
    ['another patient uses it', { patientRid: 1, useBiometric: true }, 2, [question]],
    ['the phone can no longer do it', { patientRid: 42, useBiometric: true }, 0, []],
  ])('after a sign-in, when %s', async (_, setup, type, questions) => {
    start('ios');
    phone.type = type;
    await store(StorageHelper.biometricSetupKey, setup && { username: 'A@example.com', ...setup });
    await store(StorageHelper.encryptedTokensKey, 'old');
    await signIn(42, 'cancel');
    expect(asked).toEqual(questions);
    const isLeftAlone = type > 0 && questions.length === 0;
    expect(await get(StorageHelper.encryptedTokensKey)).toBe(isLeftAlone ? 'old' : null);
  });

  it('keeps nothing of the next patient, who refuses', async () => {
    start('ios');
    await signIn(42, 'confirm');
    await signIn(43, 'cancel');
    await firstValueFrom(service.storeTokens());
    expect(await get(StorageHelper.encryptedTokensKey)).toBeNull();
    expect(await get(StorageHelper.biometricSetupKey)).toMatchObject({ patientRid: 43, useBiometric: false });
  });

  it('keeps nothing of whoever comes after a sign-out, until they are asked', async () => {
    start('ios');
    await signIn(42, 'confirm');
    service.forgetSecret();
    await store(StorageHelper.tokenKey, tokenOf(43));
    await firstValueFrom(service.storeTokens());
    await signOut();
    expect(await firstValueFrom(service.loginWithBiometric())).toBe(true);
    expect(await get(StorageHelper.tokenKey)).toBe(tokenOf(42));
  });

  it.each([
    ['three failures just now', [0, 1, 4.9], false],
    ['one of three five minutes ago', [0, 1, 5], true],
  ])('asks for the face again after %s: %s', async (_, minutes, asks) => {
    vi.useFakeTimers({ toFake: ['Date'] });
    start('ios');
    await signIn(42, 'confirm');
    await store(StorageHelper.biometricAttemptFailsHistoryKey, minutes.map(minutesAgo));
    expect(await firstValueFrom(service.loginWithBiometric())).toBe(asks);
    expect(bridge.calls.some(({ name }) => name === 'NativeBiometric.getSecureData')).toBe(asks);
    expect(asked.includes('TOO_MANY_ATTEMPTS')).toBe(!asks);
  });

  it.each([
    ['the person cancels', '16', undefined, true, 1],
    ['the phone is locked', '2', 'TOO_MANY_ATTEMPTS', true, 0],
    ['the secret is gone', '21', 'SETUP_EXPIRED', false, 0],
    ['the phone can’t say why', '0', 'SETUP_EXPIRED', false, 0],
  ])('when %s', async (_, code, message, keepsSetup, failures) => {
    start('ios');
    await signIn(42, 'confirm');
    await signOut();
    phone.failures = [code];
    expect(await firstValueFrom(service.loginWithBiometric())).toBe(false);
    expect(asked[1]).toBe(message);
    expect(await firstValueFrom(service.hasBiometricSetup())).toBe(keepsSetup);
    expect((await get(StorageHelper.biometricAttemptFailsHistoryKey)) ?? []).toHaveLength(failures);
    expect(await get(StorageHelper.tokenKey)).toBeNull();
  });

  it('sends people whose kept sign-in is too old to their password', async () => {
    start('ios');
    await signIn(42, 'confirm', refreshToken(3601));
    await signOut();
    expect(await firstValueFrom(service.loginWithBiometric())).toBe(false);
    expect(asked[1]).toBe('credentialsExpired.MESSAGE');
    expect(navigateRoot).toHaveBeenCalledWith(['/login'], {
      queryParams: { canLoginWithBiometric: false },
      queryParamsHandling: 'merge',
    });
    expect(await firstValueFrom(service.hasBiometricSetup())).toBe(false);
  });

  it('on Android, allows three tries and survives a key that can’t be deleted', async () => {
    start('android');
    phone.type = 3;
    phone.failures = ['0'];
    await signIn(42, 'confirm');
    expect(error).toHaveBeenCalledOnce();
    phone.failures = ['4', '4'];
    expect(await firstValueFrom(service.loginWithBiometric())).toBe(true);
    phone.failures = ['4', '4', '4'];
    expect(await firstValueFrom(service.loginWithBiometric())).toBe(false);
    expect(asked.at(-1)).toBe('TOO_MANY_ATTEMPTS');
  });

  it.each([
    ['ios', false, true, IosBiometricService],
    ['android', false, true, AndroidBiometricService],
    ['web', true, false, DevBiometricsService],
    ['web', true, true, NoopBiometricService],
    ['web', false, false, NoopBiometricService],
  ] as const)('on %s, with the flag %s and production %s', (system, enableWebBiometricsForZuna, production, type) => {
    start(system, { enableWebBiometricsForZuna, production });
    expect(service).toBeInstanceOf(type);
  });
});
