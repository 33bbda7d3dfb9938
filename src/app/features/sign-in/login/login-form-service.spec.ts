/*
 * Tests LoginFormService with storage filled beforehand and with mocks for the session, biometrics
 * and navigation. A test sets the answers of the mocks, opens the form at a query with startAt,
 * signs in with signIn or loginWithBiometric, and checks signals, navigation and reports. Answers
 * made with of() arrive at once, while Subjects let a test choose when a sign-out, a router event
 * or a late answer comes.
 */
import { TestBed } from '@angular/core/testing';
import { type Event, NavigationCancel, NavigationCancellationCode, NavigationError, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslateService } from '@ngx-translate/core';
import { type Observable, of, Subject, throwError } from 'rxjs';
import { LockedError, SessionTimedOutError } from '../../../base/errors/errors';
import { Overlays } from '../../../base/feedback/overlays';
import { DeviceBiometrics } from '../../../core/biometrics/device-biometrics';
import { AppSettingsService } from '../../../core/config/app-settings-service';
import { AuthService } from '../../../core/session/auth-service';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { SignOut } from '../../../core/session/sign-out';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { LoginErrorEnum, LoginFormService } from './login-form-service';

/**
 * The older login comes first, so a form filled with the second address shows that the service
 * sorts by lastLogin.
 */
const logins = [
  { userName: 'old@example.com', clientId: 7, lastLogin: '2026-01-01T00:00:00Z' },
  { userName: 'Maya@example.com', clientId: 8, lastLogin: '2026-02-01T00:00:00Z' },
];

describe('LoginFormService', () => {
  const auth = {
    getTokenWithPatientAccounts: vi.fn<AuthService['getTokenWithPatientAccounts']>(),
    logOut: vi.fn(() => Promise.resolve()),
    refresh: vi.fn(),
    getUserData: vi.fn(() => of(true)),
    handleUserLoginWithMultiplePatients: vi.fn(() => of({ navigationAlreadyHandled: false })),
  };
  const biometrics = {
    hasBiometricSetup: () => of(true),
    biometricIconSource: () => of('face-id.svg'),
    // A leading space and other capitals than in the stored login: the offer has to hold all the
    // same.
    biometricUsername: () => of(' maya@EXAMPLE.com'),
    isBiometricAvailable: () => of('face'),
    consumeAutoPromptBiometric: vi.fn(() => false),
    loginWithBiometric: vi.fn(() => of(true)),
  };
  const practiceConfigCache$ = vi.fn((): Observable<unknown> => of({}));
  const navigation = { navigateRoot: vi.fn() };
  const overlays = { closeToasts: vi.fn(), showDismissToast: vi.fn() };
  const events = new Subject<Event>();
  // Shared by the tests: one that changes url has to put it back, or later tests start at another
  // page.
  const router = { url: '/login/login', events, currentNavigation: () => null };
  const signOuts = new Subject<void>();
  // Takes the place of the global reportError, so that a test can count and read what is reported.
  const raised = vi.fn();
  let storage: StorageHelper;
  let service: LoginFormService;

  beforeEach(() => {
    // Forgets the calls but not the answers set with mockReturnValue. Those last into the next
    // test, so each test that signs in sets the answer it needs.
    vi.clearAllMocks();
    storage = fillStorage(null, [StorageHelper.loginInformationsKey, logins]);
    vi.stubGlobal('reportError', raised);
    TestBed.configureTestingModule({
      providers: [
        LoginFormService,
        { provide: AuthService, useValue: auth },
        { provide: DeviceBiometrics, useValue: biometrics },
        { provide: NavController, useValue: navigation },
        { provide: Overlays, useValue: overlays },
        { provide: PracticeConfigService, useValue: { practiceConfigCache$ } },
        { provide: Router, useValue: router },
        { provide: SignOut, useValue: { begun$: signOuts } },
        { provide: TranslateService, useValue: { instant: (key: string) => key } },
      ],
    });
    service = TestBed.inject(LoginFormService);
  });

  afterEach(() => {
    vi.unstubAllGlobals();
    // The query would otherwise still be in the address when the next test starts.
    history.replaceState(null, '', '/');
  });

  const startAt = (query: string) => {
    history.replaceState(null, '', `/login/login${query}`);
    service.start();
  };
  const signIn = async (email: string) => {
    service.loginForm.setValue({ email, password: 'secret' });
    void service.login();
    // The request waits for deviceId(), so it may go out after login() has returned. With an
    // answer made by of(), the steps after it run in the same turn, up to navigateRoot.
    await vi.waitFor(() => {
      expect(auth.getTokenWithPatientAccounts).toHaveBeenCalled();
    });
  };

  // Each row holds the query, then the mode, the problem and the reported message it must lead to.
  // error=1 goes to reportError and leaves the form without a problem; error=2 and error=3 set
  // loginError and report nothing.
  it.each([
    ['', 'email', LoginErrorEnum.None, undefined],
    ['?mode=username', 'password', LoginErrorEnum.None, undefined],
    ['?canLoginWithBiometric=false', 'password', LoginErrorEnum.None, undefined],
    ['?mode=username&canLoginWithBiometric=false', 'password', LoginErrorEnum.None, undefined],
    ['?error=1', 'email', LoginErrorEnum.None, 'Session has timed out'],
    ['?error=2', 'email', LoginErrorEnum.BadPassword, undefined],
    ['?error=3', 'email', LoginErrorEnum.NoAccess, undefined],
    ['?mode=password&error=3', 'password', LoginErrorEnum.NoAccess, undefined],
  ])('opens as the address says: "%s"', (query, mode, error, message) => {
    startAt(query);
    expect(service.mode()).toBe(mode);
    expect(service.loginError()).toBe(error);
    expect(raised.mock.calls.map(([one]) => (one as Error).message)).toEqual(message ? [message] : []);
  });

  it('fills in the address of whoever was here last, and lets them sign in by face', () => {
    startAt('');
    expect(service.emailControl.value).toBe('Maya@example.com');
    expect(service.canLoginWithBiometric()).toBe(true);
    // Each change of the address recomputes the offer: another login takes it away, and the right
    // address with spaces around it brings it back.
    service.emailControl.setValue('old@example.com');
    expect(service.canLoginWithBiometric()).toBe(false);
    service.emailControl.setValue(' maya@example.com ');
    expect(service.canLoginWithBiometric()).toBe(true);
  });

  // Only an address that starts with /app/ is followed. The second row is decoded to
  // /app/pages/billing?x=1, query included; / and /login fall back to onboarding.
  it.each([
    ['', '/onboarding'],
    ['&returnUrl=%2Fapp%2Fpages%2Fbilling%3Fx%3D1', '/app/pages/billing?x=1'],
    ['&returnUrl=%2F', '/onboarding'],
    ['&returnUrl=%2Flogin', '/onboarding'],
  ])('leads on into the app: "%s"', async (query, address) => {
    auth.getTokenWithPatientAccounts.mockReturnValue(of({ navigatingToSelectAccount: false }));
    startAt(`?mode=username${query}`);
    await signIn('maya@example.com');
    expect(navigation.navigateRoot).toHaveBeenCalledExactlyOnceWith(address);
  });

  // The capital M decides: the first row equals the stored login and sends its clientId 8, the
  // second differs in case and sends none.
  it.each([
    ['Maya@example.com', 8],
    ['maya@example.com', undefined],
  ])('sends the practice of an earlier sign-in only for the very same address: %s', async (email, clientId) => {
    auth.getTokenWithPatientAccounts.mockReturnValue(of({ navigatingToSelectAccount: false }));
    startAt('?mode=username');
    await signIn(email);
    const [credentials] = auth.getTokenWithPatientAccounts.mock.lastCall ?? [];
    expect(credentials).toMatchObject({ email, userName: email });
    expect(credentials?.clientId).toBe(clientId);
  });

  it.each([
    [new SessionTimedOutError(), LoginErrorEnum.BadPassword, 0],
    [new LockedError(), LoginErrorEnum.Locked, 0],
    [new Error('500'), LoginErrorEnum.None, 1],
  ])('says why a password didn’t do, in place of what was wrong before: %s', async (failure, error, reports) => {
    auth.getTokenWithPatientAccounts.mockReturnValue(throwError(() => failure));
    // Opens with BadPassword already set, so None in the last row shows that the old problem was
    // cleared.
    startAt('?mode=username&error=2');
    await signIn('maya@example.com');
    expect(overlays.closeToasts).toHaveBeenCalledOnce();
    expect(service.loginError()).toBe(error);
    expect(raised).toHaveBeenCalledTimes(reports);
    expect(service.isLoading()).toBe(false);
    expect(auth.logOut).toHaveBeenCalledExactlyOnceWith(false);
  });

  it('keeps the session of whoever is choosing an account, though a late request fails', async () => {
    auth.getTokenWithPatientAccounts.mockReturnValue(of({ navigatingToSelectAccount: true }));
    // Only the request for the practice config fails. The service goes on without it, so this must
    // not count as a failed sign-in.
    practiceConfigCache$.mockReturnValueOnce(throwError(() => new Error('offline')));
    startAt('?mode=username');
    await signIn('maya@example.com');
    expect(navigation.navigateRoot).not.toHaveBeenCalled();
    expect(auth.logOut).not.toHaveBeenCalled();
  });

  // The pair at the end counts the expected toasts and reports: a refusal by a guard gives [1, 0],
  // a page that fails to load [0, 1].
  it.each([
    ['is closed', new NavigationCancel(2, '/app', '', NavigationCancellationCode.GuardRejected), [1, 0]],
    ['can’t be loaded', new NavigationError(2, '/app', new Error('lost')), [0, 1]],
  ])('gives the page back and says why when the way on %s', async (_, event, [refusals, failures]) => {
    auth.getTokenWithPatientAccounts.mockReturnValue(of({ navigatingToSelectAccount: false }));
    startAt('?mode=username');
    await signIn('maya@example.com');
    // A navigation replaced by a newer one is no refusal, so the page stays in its loading state.
    events.next(new NavigationCancel(1, '/app', '', NavigationCancellationCode.SupersededByNewNavigation));
    router.url = '/login/select-account'; // a refusal there doesn't concern the sign-in page
    events.next(event);
    expect(service.isLoading()).toBe(true);
    router.url = '/login/login';
    events.next(event);
    expect(overlays.showDismissToast).toHaveBeenCalledTimes(refusals ?? 0);
    expect(raised).toHaveBeenCalledTimes(failures ?? 0);
    await vi.waitFor(() => {
      expect(service.isLoading()).toBe(false);
    });
  });

  it('stops when the restored session can’t be renewed', async () => {
    auth.refresh.mockReturnValue(of(false));
    startAt('');
    // The name Event is taken by the type import from the router, so the DOM class is reached
    // through window.
    service.loginWithBiometric(new window.Event('click'));
    await vi.waitFor(() => {
      expect(auth.refresh).toHaveBeenCalledWith('Face');
    });
    await vi.waitFor(() => {
      expect(service.isLoading()).toBe(false);
    });
    expect(auth.getUserData).not.toHaveBeenCalled();
    expect(navigation.navigateRoot).not.toHaveBeenCalled();
  });

  it.each([
    [false, null, 1],
    [true, null, 0],
    [false, { API_BASE_PATH: 'https://other.test' }, 0],
  ])(
    'may ask for the face by itself, but not before a payment (%s) or a foreign server (%o) is read of',
    (isUnread, typed, times) => {
      // Both have to be set before startAt, since the service reads them while it starts.
      storage.write(StorageHelper.isPaymentUnreadKey, isUnread);
      TestBed.inject(AppSettingsService).appSettings = typed;
      startAt('');
      // The offer is first worked out for the empty form, which matches nobody, and again once
      // start() fills in the latest address: that gives the single call in the first row.
      expect(biometrics.consumeAutoPromptBiometric).toHaveBeenCalledTimes(times);
    },
  );

  it('says what failed after the phone has opened the session', async () => {
    auth.refresh.mockReturnValue(of(true));
    auth.getUserData.mockReturnValueOnce(throwError(() => new Error('500')));
    startAt('');
    service.loginWithBiometric(new window.Event('click'));
    await vi.waitFor(() => {
      expect(raised.mock.calls).toMatchObject([[{ failure: { message: '500' } }]]);
    });
    // Can be checked at once: the service signs out and frees the form before it passes the
    // failure on.
    expect(service.isLoading()).toBe(false);
    expect(auth.logOut).toHaveBeenCalledExactlyOnceWith(false);
  });

  it('goes nowhere once somebody has turned away', async () => {
    const config = new Subject();
    auth.getTokenWithPatientAccounts.mockReturnValue(of({ navigatingToSelectAccount: false }));
    practiceConfigCache$.mockReturnValueOnce(config);
    startAt('?mode=username');
    await signIn('maya@example.com');
    signOuts.next();
    // This answer comes after the sign-out has ended the chain, so it must have no effect.
    config.next({});
    expect(navigation.navigateRoot).not.toHaveBeenCalled();
  });
});
