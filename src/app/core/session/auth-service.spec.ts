/*
 * Tests the session from sign-in through renewal to sign-out, with the real storage, token refresh
 * and interceptors, while the server, the navigation, the biometrics and the page reload are
 * replaced. A test usually starts an action without awaiting it, answers the requests that this
 * causes, and then awaits the outcome. What the device stores is compared as a whole in many
 * tests, so a leftover entry fails them as surely as a missing one. The token in the storage
 * decides under which patient's name other entries are filed, so tests store it first.
 */
import { HttpClient, provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting, type TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom, of, throwError } from 'rxjs';
import type { MockInstance } from 'vitest';
import { TokenType } from '../../api/portal/sign-in';
import { SessionTimedOutError } from '../../base/errors/errors';
import { loader } from '../../base/feedback/loader-service';
import { pretendPhone } from '../../base/native/pretended-phone.testing';
import { DeviceBiometrics } from '../biometrics/device-biometrics';
import { AppLogger } from '../logging/app-logger';
import { AuthHeaderInterceptor } from '../pipeline/auth-header-interceptor';
import { LeadInterceptor } from '../pipeline/lead-interceptor';
import { UnauthorizedInterceptor } from '../pipeline/unauthorized-interceptor';
import { withInterceptorClasses } from '../pipeline/with-interceptor-classes';
import type { LoginInformation } from '../storage/login-information';
import { StorageHelper } from '../storage/storage-helper';
import type { StorageKey } from '../storage/storage-key';
import { WindowService } from '../window/window-service';
import { AuthService } from './auth-service';
import { GuestPass } from './guest-pass';
import { HomePreparation } from './home-preparation';
import { InactivityWatch } from './inactivity-watch';
import { TokenRefresh } from './token-refresh';

/**
 * Builds a token whose middle part is readable base64 JSON. The claims come last and so replace
 * the defaults. With undefined as patientRid, JSON.stringify drops ptnrid altogether, which is how
 * the guest's token is made.
 */
const tokenOf = (patientRid: unknown, claims: object = {}) =>
  `head.${btoa(JSON.stringify({ sub: `uid-${String(patientRid)}`, ptnrid: patientRid, ClientCustomClaim: 101, PortalUserCustomClaim: 5, PortalUserEmailCustomClaim: 'ana@mail.test', ...claims }))}.sign`;
/**
 * Equal arguments give equal tokens, so a test can work out what must be stored: pairOf(8) brings
 * refresh-8 as its refresh token.
 */
const pairOf = (patientRid: unknown, claims?: object) => ({
  token: tokenOf(patientRid, claims),
  refreshToken: `refresh-${String(patientRid)}`,
});

describe('the session', () => {
  const navigateRoot = vi.fn((url: string) => Promise.resolve(!!url));
  const reload = vi.fn();
  const pause = vi.fn();
  const log = vi.fn();
  const renewGuest = vi.fn();
  // A plain object in place of the router: a test moves the person to another page by setting the
  // url, without any navigation.
  const router = { url: '/app/pages/dashboard' };
  const biometrics = {
    biometricType: 'face',
    hasBiometricSetup: vi.fn(),
    requestToUseBiometricIfNeeded: vi.fn(),
    storeTokens: vi.fn(),
    forgetSecret: vi.fn(),
    clearBiometricSetup: vi.fn(),
  };
  let auth: AuthService;
  let storage: StorageHelper;
  let server: HttpTestingController;
  let hideLoader: MockInstance;

  const get = (key: StorageKey) => firstValueFrom(storage.get(key));
  const store = (key: StorageKey, value: unknown) => firstValueFrom(storage.store(key, value));
  /** All that the device stores, by the last part of each name. */
  const kept = () =>
    Object.fromEntries(
      [sessionStorage, localStorage]
        .flatMap((store) => Object.entries(store))
        .map(([name, value]) => [name.split('/').at(-1), JSON.parse(value as string)]),
    ) as Record<string, unknown>;
  /** Waits for a request, then answers it. */
  const answer = async (path: string, body: object | null, status = 200) => {
    // Requests often go out only after some asynchronous steps, so the look is repeated until
    // exactly one matches. The match is on the end of the address, which keeps /patients/uid-8
    // apart from /patients/uid-8/portal-account.
    const request = await vi.waitFor(() => server.expectOne(({ url }) => url.endsWith(path)));
    request.flush(body, { status, statusText: 'so' });
    return request.request;
  };
  // Answers the five requests that follow a new token. The 5 in the users' address is the token's
  // PortalUserCustomClaim. The last request is returned so that a caller can read its query
  // parameters.
  const answerUserData = async (patientRid: number, allowCanadianAddresses?: boolean) => {
    const patient = `/patients/uid-${String(patientRid)}`;
    await answer(patient, { personalDetails: { firstName: 'Ana' } });
    await answer(`${patient}/portal-account`, { isEmailVerified: true, isCompletedOnboarding: false });
    await answer('/users/5/terms-of-uses', { isConfirmed: true });
    await answer(`${patient}/practice-configurations`, { practiceName: 'Oak', allowCanadianAddresses });
    return answer(`${patient}/config-items/geography`, { OR: 'Oregon' });
  };

  beforeEach(() => {
    sessionStorage.clear();
    localStorage.clear();
    vi.clearAllMocks();
    // Lets every biometric step succeed with null, which also replaces whatever an earlier test
    // made it return. The type is a plain string and has nothing to set.
    for (const step of Object.values(biometrics)) if (typeof step !== 'string') step.mockReturnValue(of(null));
    biometrics.hasBiometricSetup.mockReturnValue(of(false));
    vi.spyOn(loader, 'present').mockReturnValue(of(null));
    hideLoader = vi.spyOn(loader, 'dismiss').mockResolvedValue();
    router.url = '/app/pages/dashboard';
    // The interceptors are the real ones, because the tests of renewal send ordinary requests that
    // meet a 401 and must be repeated with another token.
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(withInterceptorClasses(LeadInterceptor, UnauthorizedInterceptor, AuthHeaderInterceptor)),
        provideHttpClientTesting(),
        { provide: DeviceBiometrics, useValue: biometrics },
        { provide: GuestPass, useValue: { renew: renewGuest } },
        { provide: HomePreparation, useValue: { loadCode: () => undefined, askFlags: () => undefined } },
        { provide: NavController, useValue: { navigateRoot } },
        { provide: Router, useValue: router },
        { provide: WindowService, useValue: { reload } },
        { provide: AppLogger, useValue: { error: log } },
        { provide: InactivityWatch, useValue: { start: vi.fn(), pause } },
      ],
    });
    auth = TestBed.inject(AuthService);
    storage = TestBed.inject(StorageHelper);
    server = TestBed.inject(HttpTestingController);
  });

  afterEach(() => {
    // Some tests set this on the window, which outlives the TestBed, so it would otherwise reach
    // the tests after them.
    delete window.tarnelRuntimeConfig;
    sessionStorage.clear();
    localStorage.clear();
    vi.restoreAllMocks();
  });

  describe('begins', () => {
    const signIn = async (patientRid: number, accounts: object[]) => {
      // Not awaited here: the promise can settle only after the answers below have been given.
      const result = firstValueFrom(auth.getTokenWithPatientAccounts({ email: 'ana@mail.test', password: 'pw' }));
      await answer('/get-token-from-username-password', {
        portalEmail: 'ana@mail.test',
        userApiToken: pairOf(patientRid),
        patientAccounts: accounts,
      });
      const { params } = await answerUserData(patientRid);
      return { ...(await result), usOnly: params.get('usOnly') };
    };

    it("with the new patient's data under the new patient's name, whoever was here before", async () => {
      // Files the next entry under patient 7. It must still be there after patient 8 has signed
      // in, and must not be taken for patient 8's own, whose onboarding is not completed.
      await store(StorageHelper.tokenKey, tokenOf(7));
      await store(StorageHelper.onboardingCompletedKey, true);
      // The practice's configuration says nothing about Canadian addresses here, and then the
      // geography is requested for the US only.
      expect(await signIn(8, [{ patientUid: 'uid-8' }])).toEqual({ navigatingToSelectAccount: false, usOnly: 'true' });
      expect(auth.loggedInStatus$.value).toBe(true);
      expect(kept()).toEqual({
        'user_7_onboarding-completed': true,
        'current-user_token': tokenOf(8),
        'current-user_refresh-token': 'refresh-8',
        'current-user_persona': 'patient',
        'current-user_access-level': 'FullAccess',
        'user_8_patient-uid': 'uid-8',
        'user_8_user-rid': 5,
        'user_8_is-account-activated': true,
        'user_8_onboarding-data': { personalDetails: { firstName: 'Ana' } },
        'user_8_is-email-verified': true,
        'user_8_portal-user-email': 'ana@mail.test',
        'user_8_onboarding-completed': false,
        'user_8_terms-accepted': true,
        'user_8_geography-data': { OR: 'Oregon' },
        'user_8_patient-count': 1,
        'device_login-informations': [expect.objectContaining({ clientId: 101, practiceName: 'Oak' })],
      });
    });

    it('at the first question, although a tap at the end of the last session left a later step', async () => {
      await store(StorageHelper.tokenKey, tokenOf(8));
      // Lands under user_8, the very name that the following sign-in uses, so without a reset the
      // old step would be found again.
      await store(StorageHelper.onboardingStepKey, 1);
      await signIn(8, [{}]);
      expect(await get(StorageHelper.onboardingStepKey)).toBeNull();
    });

    it('with a choice where somebody acts for the patient, and counts as begun only after it', async () => {
      // A single account would normally need no choice; the role id of an associated person is
      // what asks for one here.
      const accounts = [{ patientUid: 'uid-8', associatedPatientRoleId: '3' }];
      expect(await signIn(8, accounts)).toMatchObject({ navigatingToSelectAccount: true });
      expect(await get(StorageHelper.patientAccountsKey)).toEqual(accounts);
      expect(navigateRoot).toHaveBeenCalledExactlyOnceWith('/login/select-account');
      // Null means undecided: neither signed in, which is true, nor signed out, which is false.
      expect(auth.loggedInStatus$.value).toBeNull();
    });

    it('and is remembered once for each user and practice, the latest first', async () => {
      const earlier = (clientId: number): LoginInformation => ({
        clientId,
        userName: 'ana@mail.test',
        lastLogin: '2026-01-01T00:00:00.000Z',
        uid: `entry-${String(clientId)}`,
        practiceName: 'Old name',
      });
      // The sign-in below is for practice 101, the second entry. That entry moves to the front
      // with its uid kept and its name and time renewed, while 202 stays as it was.
      await store(StorageHelper.loginInformationsKey, [earlier(202), earlier(101)]);
      await signIn(8, [{}]);
      const [latest, ...others] = (await get(StorageHelper.loginInformationsKey)) as LoginInformation[];
      expect(latest).toMatchObject({ uid: 'entry-101', practiceName: 'Oak' });
      expect(latest?.lastLogin).not.toBe('2026-01-01T00:00:00.000Z');
      expect(others).toEqual([earlier(202)]);
    });

    it("not at another person's practice, after that one's wrong password", async () => {
      // Sends credentials that are refused as locked, and returns the body that was sent, to show
      // what was carried over from the attempt before.
      const attempt = async (credentials: object) => {
        const result = firstValueFrom(auth.getTokenWithPatientAccounts(credentials));
        const request = await answer('/get-token-from-username-password', { locked: true }, 401);
        await expect(result).rejects.toThrow('Locked');
        return request.body as unknown;
      };
      await attempt({ email: 'ben@mail.test', clientId: 202, deviceId: 'd' });
      // The device id of the first attempt is sent again, but client 202 is not: it belonged to
      // the other person's practice.
      expect(await attempt({ email: 'ana@mail.test' })).toEqual({ email: 'ana@mail.test', deviceId: 'd' });
    });

    it.each([
      ['one account', [{}], '/app'],
      ['two accounts', [{}, {}], '/login/select-account'],
      ['a key that is no good', null, '/login/expired-link'],
    ])('by a mailed link: %s', async (_, patientAccounts, url) => {
      // The outcome is null in all three cases; only the address opened tells them apart. A
      // refused key is therefore no failure for the caller.
      const result = firstValueFrom(auth.loginWithKey('k+1'));
      const path = '/get-token-from-password-key';
      if (patientAccounts) {
        await answer(path, { portalEmail: 'ana@mail.test', userApiToken: pairOf(8), patientAccounts });
        await answerUserData(8);
      } else await answer(path, null, 401);
      expect(await result).toBeNull();
      expect(navigateRoot).toHaveBeenCalledExactlyOnceWith(url);
    });

    it('by a mailed link that works once, whatever fails on the way', async () => {
      const path = '/get-token-from-password-key';
      // The catch is attached at once, so that the rejection has a handler however early it comes.
      const unanswered = firstValueFrom(auth.loginWithKey('k')).catch(() => 'failed');
      (await vi.waitFor(() => server.expectOne(({ url }) => url.endsWith(path)))).error(new ProgressEvent('error'));
      expect(await unanswered).toBe('failed');

      // The first try got no answer at all, so the key is sent again. This time the tokens arrive,
      // and the failure comes later, while the patient's data is loading.
      const halfWay = firstValueFrom(auth.loginWithKey('k')).catch(() => 'failed');
      await answer(path, { portalEmail: 'ana@mail.test', userApiToken: pairOf(8), patientAccounts: [{}] });
      await answer('/patients/uid-8', null, 400);
      expect(await halfWay).toBe('failed');
      server.match(() => true); // drops the other requests of the same moment
      expect(navigateRoot).not.toHaveBeenCalled();

      const goOn = async () => {
        const result = firstValueFrom(auth.loginWithKey('k'));
        // Only the patient's data is answered, not the key: the tokens of the earlier try have to
        // be used again, because a key that was answered once would be refused.
        await answerUserData(8);
        await result;
      };
      await goOn();
      await goOn(); // a second try, as if the next page's script couldn't be loaded
      expect(navigateRoot.mock.calls).toEqual([['/app'], ['/app']]);
      server.expectNone(({ url }) => url.endsWith(path));
    });

    it('not at all for somebody who turns away meanwhile', async () => {
      const result = firstValueFrom(auth.loginWithKey('k'));
      const request = await vi.waitFor(() => server.expectOne(({ url }) => url.endsWith('-key')));
      // The sign-out cancels the request for the token, so a late answer can't sign the person in
      // again. The caller gets null instead of waiting for ever.
      await auth.logOut(false);
      expect([await result, request.cancelled]).toEqual([null, true]);
      expect(navigateRoot).not.toHaveBeenCalled();
    });

    it.each([
      [true, { patientUid: 'uid-9', tokenType: 'Face' }],
      [false, { patientUid: 'uid-9' }],
    ])('with another account, and nothing stays of the one before; signs in by face: %s', async (hasSetup, body) => {
      biometrics.hasBiometricSetup.mockReturnValue(of(hasSetup));
      // Patient 9's token is stored just long enough to file the count under user_9. After the
      // token of patient 7 replaces it, the switch has something old to clear on both sides.
      await store(StorageHelper.tokenKey, tokenOf(9));
      await store(StorageHelper.patientCountKey, 1);
      await store(StorageHelper.tokenKey, tokenOf(7));
      await store(StorageHelper.onboardingDataKey, { personalDetails: { firstName: 'Ben' } });
      const result = firstValueFrom(auth.switchToPatientAccount('uid-9'));
      // The token type is part of the request only where a biometric setup exists; otherwise the
      // property is missing, not null.
      expect((await answer('/select-account', pairOf(9))).body).toEqual(body);
      await answerUserData(9);
      await result;
      expect(navigateRoot).toHaveBeenCalledExactlyOnceWith('/onboarding');
      expect(Object.keys(kept()).filter((name) => name.startsWith('user_7'))).toEqual([]);
      expect(await get(StorageHelper.patientCountKey)).toBeNull(); // the next sign-in by face asks for the accounts
    });
  });

  // The server may answer a switch without a token. That is fine for account 7, which is open
  // already, but for account 9 it must fail, or the person would go on with the data of patient 7.
  it.each([
    ['7', '/onboarding', 'its data is there'],
    ['7', '/onboarding', 'its data got lost at the first try'],
    ['9', undefined, 'its data is there'],
  ])('goes on without a token for account %s only if it is open: %s; %s', async (patientRid, url, data) => {
    await store(StorageHelper.tokenKey, tokenOf(7));
    await store(StorageHelper.patientUidKey, 'uid-7');
    await store(StorageHelper.UserRidKey, 5);
    // The stored geography stands for complete data. Without it, the five requests for the
    // patient's data are made again before the page opens.
    if (data === 'its data is there') await store(StorageHelper.geographyDataKey, { OR: 'Oregon' });
    const result = firstValueFrom(auth.switchToPatientAccount(`uid-${patientRid}`)).catch((error: unknown) => error);
    await answer('/select-account', null);
    if (data !== 'its data is there') await answerUserData(7);
    expect((await result) instanceof Error).toBe(!url);
    // Where nothing was opened, the flattened list is empty and its first item undefined, which
    // matches the url of the failing case.
    expect(navigateRoot.mock.calls.flat()[0]).toBe(url);
  });

  describe('is renewed', () => {
    beforeEach(async () => {
      await store(StorageHelper.tokenKey, tokenOf(7));
      await store(StorageHelper.refreshTokenKey, 'refresh-7');
    });

    it('once for all who wait, though the first of them leaves', async () => {
      // The first caller starts the refresh and leaves at once. The request has to go on, and the
      // two later callers join it: a second request would make the lookup in answer fail.
      auth.refresh().subscribe().unsubscribe();
      const waiting = Promise.all([firstValueFrom(auth.refresh()), firstValueFrom(auth.refresh())]);
      const request = await answer('/v1/oauth', pairOf(7, { AccessLevelCustomClaim: '1' }));
      expect(request.body).toEqual({ refreshToken: 'refresh-7', type: 'Refresh' });
      expect(await waiting).toEqual([true, true]);
      expect(await get(StorageHelper.accessLevelKey)).toBe('LimitedAccess');

      // A finished refresh must not be shared any longer, so this call has to cause a request of
      // its own.
      const next = firstValueFrom(auth.refresh());
      await answer('/v1/oauth', pairOf(7));
      expect(await next).toBe(true);
    });

    describe('for a guest by the link', () => {
      beforeEach(async () => {
        await store(StorageHelper.tokenKey, tokenOf(undefined, { scope: 'guest' }));
        await store(StorageHelper.guestLinkKey, { linkId: 'a link', routeName: 'harbor-lane', guestId: 'kim' });
        await store(StorageHelper.telehealthSessionData, { waitRoom: { providerStarted: true } });
        // The stored visit counts as started, so in the tests below it is the page's address that
        // decides whether a refused link ends the session.
        renewGuest.mockReturnValue(throwError(() => new SessionTimedOutError()));
      });
      afterEach(() => {
        for (const touch of [biometrics.storeTokens, biometrics.clearBiometricSetup])
          expect(touch).not.toHaveBeenCalled(); // they are the patient's own
        // A guest's renewal goes through GuestPass, so no request may be left open at the server.
        server.verify();
      });

      it('or ends in the lobby, which says what is wrong with the link', async () => {
        // A value set for one call goes before the general one: the first refresh succeeds, and
        // the second meets the refusal set up above.
        renewGuest.mockReturnValueOnce(of(true));
        expect(await firstValueFrom(auth.refresh())).toBe(true);
        expect(await firstValueFrom(auth.refresh())).toBe(false);
        expect(kept()).toEqual({});
        // The lobby's address is built from the stored link, which must be read before the storage
        // is cleared. The space in the id becomes a plus sign.
        const lobby = '/guest-access/lobby?practiceRoute=harbor-lane&id=a+link';
        expect(navigateRoot).toHaveBeenCalledExactlyOnceWith(lobby, { animationDirection: 'back' });
        expect(reload).toHaveBeenCalledOnce();
      });

      it('or goes on when the link is refused in a running visit, or before the token has run out', async () => {
        // The page is still the dashboard here, so no visit protects the session. It goes on
        // because a refresh ahead of time only rejects, and the current token can still be used.
        await expect(firstValueFrom(TestBed.inject(TokenRefresh).runAhead(TokenType.Refresh))).rejects.toThrow();
        router.url = '/app/telehealth?sessionId=s1';
        await expect(firstValueFrom(auth.refresh())).rejects.toThrow();
        expect(await get(StorageHelper.tokenKey)).not.toBeNull();
        expect(reload).not.toHaveBeenCalled();
      });
    });

    it('for three requests that meet an old token; each is sent once again, with the new one', async () => {
      window.tarnelRuntimeConfig = { API_BASE_PATH: 'https://portal.test' };
      const address = 'https://portal.test/v1/x';
      // Waits until all three requests are there, checks the token that each one carries, and
      // answers them with the given status.
      const meet = async (token: string, status: number) => {
        const requests: TestRequest[] = [];
        await vi.waitFor(() => {
          // A request that was matched is gone from the next look, so the finds are collected
          // across the repeated tries; three may come one by one.
          requests.push(...server.match(address)); // each look takes the requests that it finds
          expect(requests).toHaveLength(3);
        });
        for (const { request } of requests) expect(request.headers.get('Authorization')).toBe(`Bearer ${token}`);
        requests.forEach((request, at) => {
          request.flush(at, { status, statusText: 'so' });
        });
      };
      const http = TestBed.inject(HttpClient);
      const results = Promise.allSettled([1, 2, 3].map(() => firstValueFrom(http.get(address))));
      await meet(tokenOf(7), 401);
      // The new pair is for patient 8 only to make the token differ: a pair for 7 would be equal
      // to the old one, and the check of the header would prove nothing.
      await answer('/v1/oauth', pairOf(8));
      // The second refusal is final. There are seven requests in all: three, one refresh, and
      // three again. A further refresh would be left open and fail the verification.
      await meet(tokenOf(8), 401);
      expect(await results).toEqual(
        Array(3).fill({ status: 'rejected', reason: expect.objectContaining({ status: 401 }) as unknown }),
      );
      server.verify();
    });

    // None of these answers says that the refresh token is refused, so the session stays as it is
    // and only the waiting request fails.
    it.each([0, 500, 503, 404])('or goes on, when the service answers %i, and the next try works', async (status) => {
      window.tarnelRuntimeConfig = { API_BASE_PATH: 'https://portal.test' };
      const before = kept();
      const needed = firstValueFrom(TestBed.inject(HttpClient).get('https://portal.test/v1/x'));
      // Set up before the failure happens, so that the rejection is already expected when it
      // arrives.
      const failure = expect(needed).rejects.toBeInstanceOf(Object);
      await answer('/v1/x', null, 401);
      const refresh = await vi.waitFor(() => server.expectOne(({ url }) => url.endsWith('/v1/oauth')));
      // Status 0 is what a lost connection looks like, and it is simulated by an error event
      // instead of an answer.
      if (status) refresh.flush(null, { status, statusText: 'so' });
      else refresh.error(new ProgressEvent('error'));
      await failure;
      expect(kept()).toEqual(before);
      expect(biometrics.clearBiometricSetup).not.toHaveBeenCalled();
      expect(reload).not.toHaveBeenCalled();

      const next = firstValueFrom(auth.refresh());
      await answer('/v1/oauth', pairOf(7));
      expect(await next).toBe(true);
    });

    it('for a new password, too; only a second refusal means that the old one was wrong', async () => {
      window.tarnelRuntimeConfig = { API_BASE_PATH: 'https://portal.test' };
      // A 401 for this request can mean an old token or a wrong password. The first one is
      // therefore met with a refresh and a repetition; if the repetition is refused as well, the
      // caller gets the SessionTimedOutError.
      const change = () =>
        firstValueFrom(TestBed.inject(HttpClient).put('https://portal.test/v1/users/5/password', {}));
      for (const status of [204, 401]) {
        const result = change().catch((error: unknown) => error);
        await answer('/password', null, 401);
        await answer('/v1/oauth', pairOf(7));
        await answer('/password', null, status);
        expect((await result) instanceof SessionTimedOutError).toBe(status === 401);
      }
    });

    // These answers count as a refusal of the refresh token, unlike the ones above, and end the
    // session.
    it.each([400, 401, 403])('or ends with %i; a clean-up that fails keeps nobody waiting', async (status) => {
      await store(StorageHelper.onboardingDataKey, { personalDetails: { firstName: 'Ana' } });
      biometrics.clearBiometricSetup.mockReturnValue(throwError(() => new Error('plugin')));
      // The biometric clean-up and the navigation both fail here, yet the storage must be empty,
      // the page reloaded, and the caller told false.
      navigateRoot.mockRejectedValueOnce(new Error('no page'));
      const outcome = firstValueFrom(auth.refresh());
      await answer('/v1/oauth', null, status);
      expect(await outcome).toBe(false);
      expect(kept()).toEqual({});
      expect(navigateRoot).toHaveBeenCalledExactlyOnceWith('/login?error=1', { animationDirection: 'back' });
      expect(reload).toHaveBeenCalledOnce();
    });

    // A visit is spared only when both signs agree: the address is the visit's page and the
    // provider has started. With one of them missing, the session ends.
    it.each([
      ['in a visit that is running', '/app/telehealth?sessionId=s1', true, false],
      ['in the waiting room', '/app/telehealth?sessionId=s1', false, true],
      ['after the visit', '/app/pages/dashboard', true, true],
    ])('or refused %s', async (_, url, providerStarted, ends) => {
      await store(StorageHelper.telehealthSessionData, { waitRoom: { providerStarted } });
      router.url = url;
      // Turns a rejection into a value, because some rows end in false and others in an error.
      const outcome = firstValueFrom(auth.refresh()).catch((failure: unknown) => failure);
      await answer('/v1/oauth', null, 401);
      if (ends) expect(await outcome).toBe(false);
      else expect(await outcome).toBeInstanceOf(SessionTimedOutError);
      expect(reload).toHaveBeenCalledTimes(Number(ends));
    });

    it('or refused in a visit, whose page then tells of its end in peace', async () => {
      const refresh = async () => {
        const outcome = firstValueFrom(auth.refresh()).catch((failure: unknown) => failure);
        await answer('/v1/oauth', null, 401);
        return outcome;
      };
      await store(StorageHelper.telehealthSessionData, { waitRoom: { providerStarted: true } });
      router.url = '/app/telehealth?sessionId=s1';
      expect(await refresh()).toBeInstanceOf(SessionTimedOutError);
      // The stored visit is removed while its page is still open. The next refusal must still not
      // end the session, or the page would vanish before the person has read it; that happens once
      // the address has changed.
      await firstValueFrom(storage.remove(StorageHelper.telehealthSessionData));
      expect(await refresh()).toBeInstanceOf(SessionTimedOutError);
      router.url = '/app/pages/dashboard';
      expect(await refresh()).toBe(false);
    });

    // The refresh token is still stored and is sent, but without an access token there is no
    // session to end. So nothing is cleared, opened or reloaded.
    it('or not, if nobody is signed in: then nothing happens', async () => {
      await firstValueFrom(storage.remove(StorageHelper.tokenKey));
      const outcome = firstValueFrom(auth.refresh());
      await answer('/v1/oauth', null, 401);
      expect(await outcome).toBe(false);
      expect(kept()).toEqual({ 'current-user_refresh-token': 'refresh-7' });
      expect(reload).not.toHaveBeenCalled();
    });

    describe('while the person signs out', () => {
      const steps: string[] = [];
      // Brings a sign-out into the middle of a refresh. The steps are shared by the tests, hence
      // the reset at the start.
      const signOutDuringRefresh = async () => {
        steps.length = 0;
        biometrics.storeTokens.mockImplementation(() => of(steps.push('copy')));
        biometrics.forgetSecret.mockImplementation(() => steps.push('forget secret'));
        const outcome = firstValueFrom(auth.refresh());
        // The sign-out may begin only when this request is open, or it would find no refresh to
        // wait for. The promises are returned inside an object, since a promise returned directly
        // would be awaited along with the helper.
        const request = await vi.waitFor(() => server.expectOne(({ url }) => url.endsWith('/v1/oauth')));
        return { outcome, request, signOut: auth.logOut() };
      };

      it('in time: the copy for face and finger is kept up to date, and no other refresh begins', async () => {
        const { outcome, request, signOut } = await signOutDuringRefresh();
        // Gets its answer at once, while the first request is still open.
        expect(await firstValueFrom(auth.refresh())).toBe(false);
        request.flush(pairOf(7));
        expect(await outcome).toBe(true);
        await signOut;
        // The order matters: the new tokens have to be copied before the secret is forgotten, or
        // the copy would keep a refresh token that has been replaced.
        expect(steps).toEqual(['copy', 'forget secret']);
        expect(kept()).toEqual({});
      });

      it('too late: after three seconds the answer is dropped', async () => {
        // Only these two are faked; the clock and the other timers stay real.
        vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
        const { outcome, request, signOut } = await signOutDuringRefresh();
        // Stops one millisecond short of the limit, where the refresh may still succeed. The next
        // step reaches 3000 ms and cancels it.
        await vi.advanceTimersByTimeAsync(2999);
        expect(request.cancelled).toBe(false);
        await vi.advanceTimersByTimeAsync(1);
        expect(request.cancelled).toBe(true);
        expect(await outcome).toBe(false);
        await signOut;
        expect(kept()).toEqual({});
        vi.useRealTimers();
      });
    });
  });

  describe('ends', () => {
    it("with everything of the patient's, and nothing of the device's", async () => {
      // Stored first, so that the entries below are filed under user_7. The loop leaves this key
      // out, because an 'x' in its place would name no patient.
      await store(StorageHelper.tokenKey, tokenOf(7));
      for (const key of Object.values(StorageHelper) as Partial<StorageKey>[]) {
        if (key.group && key !== StorageHelper.tokenKey) await store(key as StorageKey, 'x');
      }
      await auth.logOut();
      // The five entries that outlast a sign-out although they don't belong to the device. A new
      // key that the sign-out doesn't clear shows up here and makes the test fail.
      expect(Object.keys(kept()).filter((name) => !name.startsWith('device_'))).toEqual([
        'current-user_telehealth-session',
        'user_7_patient-count',
        'user_7_background-effect',
        'user_7_payment-times',
        'user_7_balances-left',
      ]);
      // Adds the fifteen entries of the device, so one that is cleared by mistake is noticed as
      // well.
      expect(Object.keys(kept())).toHaveLength(5 + 15);
      expect(navigateRoot).toHaveBeenCalledExactlyOnceWith('/login');
      expect(hideLoader).toHaveBeenCalledOnce();
      expect(pause).toHaveBeenCalledOnce();
      expect(biometrics.forgetSecret).toHaveBeenCalledOnce();
      expect(auth.loggedInStatus$.value).toBe(false);
    });

    // One token can't be decoded at all; the other can, but its patient isn't a number. The
    // entries of the current user have to go in both cases.
    it.each(['unreadable', tokenOf('seven')])('although the token names nobody: %s', async (token) => {
      await store(StorageHelper.tokenKey, token);
      await store(StorageHelper.personaKey, 'patient');
      await auth.logOut(false);
      expect(kept()).toEqual({});
      expect(navigateRoot).not.toHaveBeenCalled();
    });

    it('at once, though the phone never answers whether the opened documents are deleted', async () => {
      await store(StorageHelper.tokenKey, tokenOf(7));
      // The promise never settles, so a sign-out that awaited this deletion would hang and the
      // test would time out.
      const phone = pretendPhone({ system: 'ios', answers: { 'Filesystem.rmdir': new Promise(() => undefined) } });
      await auth.logOut();
      pretendPhone({ system: 'web' });
      expect(phone.calls).toHaveLength(2);
      expect(kept()).toEqual({});
    });

    it('again at the sign-in page itself', async () => {
      router.url = '/login';
      await auth.logOut();
      // The router by default ignores a navigation to the address that is already open. The time
      // in milliseconds, thirteen digits, makes the address a different one.
      expect(navigateRoot).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/^\/login\?timestamp=\d{13}$/));
    });

    it('once, with the latest request; whoever made an earlier one hears of it too', async () => {
      await store(StorageHelper.tokenKey, tokenOf(7));
      await store(StorageHelper.refreshTokenKey, 'refresh-7');
      // As long as this refresh is unanswered, the first sign-out can't finish, which leaves time
      // for the second request to replace it.
      const refresh = firstValueFrom(auth.refresh()); // holds up the first one
      const first = firstValueFrom(auth.logOut$());
      const second = firstValueFrom(auth.logOut$(false));
      await answer('/v1/oauth', pairOf(7));
      expect(await Promise.all([first, second, refresh])).toEqual([null, null, true]);
      // The first request wanted the sign-in page and the second did not. The latest one counts,
      // yet both callers get their null.
      expect(navigateRoot).not.toHaveBeenCalled();
      expect(hideLoader).toHaveBeenCalledOnce();
    });

    it('after a failure the next request works', async () => {
      await store(StorageHelper.tokenKey, tokenOf(7));
      navigateRoot.mockRejectedValueOnce(new Error('no page'));
      await expect(auth.logOut()).rejects.toThrow('no page');
      // The watch for inactivity is paused only after the page has opened, so it is still running
      // after this failure.
      expect(pause).not.toHaveBeenCalled();
      // A failed sign-out must not be kept as the running one, or this call would only join it and
      // fail too.
      await auth.logOut();
      expect(kept()).toEqual({});
    });
  });
});
