/*
 * Tests which email address the setup service offers and how it makes an account. The API, the
 * sign-in steps and the navigation are stubs, while the user context and the tokens are real and
 * work on a filled storage. Each test builds its own set with setUp and changes the answers it
 * cares about. The account tests run on fake timers, because the service waits before it sends the
 * request.
 */
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom, type Observable, of, Subject, throwError } from 'rxjs';
import { PortalV2PortalAccountApi } from '../../../api/portal-v2/portal-v2-portal-account-api';
import { NotFoundError } from '../../../base/errors/errors';
import { Overlays } from '../../../base/feedback/overlays';
import { DeviceBiometrics } from '../../../core/biometrics/device-biometrics';
import { AppLogger } from '../../../core/logging/app-logger';
import { AuthService } from '../../../core/session/auth-service';
import { PatientDetailsService } from '../../../core/session/patient-details-service';
import { SignOut } from '../../../core/session/sign-out';
import { fillStorage, tokenOf } from '../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { AccessCodeService } from './access-code-service';
import { AccountSetupService } from './account-setup-service';

const account = { password: 'Passw0rd', confirmPassword: 'Passw0rd', birthDate: '1990-04-12' };

/**
 * The defaults describe a new patient: no address in the token, none verified, but one on record.
 * A test names only what differs.
 */
function setUp({ claim = '', isVerified = false, onRecord = 'record@example.com', role = '' } = {}) {
  // These are claims of the token: sub comes back as the patient id in the request. An empty role
  // leaves the last two claims out.
  const storage = fillStorage({
    sub: 'patient-1',
    PortalUserEmailCustomClaim: claim,
    ...(role && { UserPatientTypeCustomClaim: role, AssociatedPatientRoleIdCustomClaim: 'role' }),
  });
  const create = vi.fn((): Observable<unknown> => of(null));
  const biometrics = { requestToUseBiometricIfNeeded: vi.fn(() => of(null)) };
  const navigateRoot = vi.fn(() => Promise.resolve(true));
  const showDismissToast = vi.fn(() => Promise.resolve());
  // Each step succeeds by default. The last refresh has to emit true, as the service filters out
  // false and would then never open the onboarding.
  const auth = {
    doRefresh: vi.fn(() => of(true)),
    validateBiometricAndRefresh: vi.fn(() => of(true)),
    getUserData: vi.fn(() => of(true)),
    storeLoginInformation: vi.fn(() => of(null)),
    logOut: vi.fn(() => Promise.resolve()),
  };
  // Emitting here plays the start of a sign-out.
  const signOut$ = new Subject<void>();
  // The service looks for an entry of the type Portal; an empty onRecord gives a record with no
  // addresses at all.
  const emails = onRecord ? [{ type: 'Portal', emailAddress: onRecord }] : [];
  TestBed.configureTestingModule({
    providers: [
      AccountSetupService,
      { provide: AccessCodeService, useValue: { markUsed: () => undefined } },
      { provide: AppLogger, useValue: { error: vi.fn() } },
      { provide: AuthService, useValue: auth },
      { provide: DeviceBiometrics, useValue: biometrics },
      { provide: NavController, useValue: { navigateRoot } },
      { provide: Overlays, useValue: { showDismissToast } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
      { provide: PatientDetailsService, useValue: { get: () => of({ emails }) } },
      { provide: SignOut, useValue: { begun$: signOut$ } },
      {
        provide: PortalV2PortalAccountApi,
        useValue: {
          v2PatientsPatientUidAccountsPost: create,
          v2PatientsPatientUidPortalAccountGet: () => of({ email: 'account@example.com', isEmailVerified: isVerified }),
        },
      },
    ],
  });
  return {
    service: TestBed.inject(AccountSetupService),
    storage,
    create,
    auth,
    biometrics,
    navigateRoot,
    showDismissToast,
    signOut$,
  };
}

it.each([
  ['the token’s', { claim: 'token@example.com' }, 'token@example.com', true],
  ['the account’s', { isVerified: true }, 'account@example.com', true],
  ['the record’s', {}, 'record@example.com', false],
  ['none', { onRecord: '' }, '', false],
])('starts from the best known address: %s', async (_, known, email, isVerified) => {
  const { service, storage } = setUp(known);
  expect(await firstValueFrom(service.loadPortalEmail())).toEqual({ email, isVerified });
  // An empty address isn't stored, so reading it gives null.
  expect(storage.read(StorageHelper.portalUserEmailKey)).toBe(email || null);
  // Holds in the last row as well, because the request for the account has already stored its own
  // flag.
  expect(storage.read(StorageHelper.isEmailVerifiedKey)).toBe(isVerified);
});

// The account's address is verified here and a patient would be shown it, so the empty result
// comes from the role alone.
it.each([
  ['a guardian', '1'],
  ['somebody who pays', '2'],
])('doesn’t tell %s the patient’s address', async (_, role) => {
  const { service, storage } = setUp({ role, isVerified: true });
  expect(await firstValueFrom(service.loadPortalEmail())).toEqual({ email: '', isVerified: false });
  expect(storage.read(StorageHelper.portalUserEmailKey)).toBeNull();
});

describe('making the account', () => {
  // Has to happen before the service is called, since the pause is scheduled on subscribing.
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  // Subscribing is what starts the attempt. The spies are returned so that a test can tell success
  // from failure.
  function submit({ service }: ReturnType<typeof setUp>) {
    const outcome = { next: vi.fn(), error: vi.fn() };
    service.submit(account, 'ida@example.com').subscribe(outcome);
    return outcome;
  }

  it('waits a moment first, and signs the person in afterwards', async () => {
    const practice = setUp();
    submit(practice);
    // One millisecond short of the pause of 3000: nothing may have been sent yet, and the next
    // single millisecond sends it.
    await vi.advanceTimersByTimeAsync(2999);
    expect(practice.create).not.toHaveBeenCalled();
    // The async form also lets promises settle, so the chain has run up to the navigation
    // afterwards.
    await vi.advanceTimersByTimeAsync(1);
    expect(practice.create.mock.calls).toEqual([[account, 'patient-1']]);
    expect(practice.storage.read(StorageHelper.isAccountActivatedKey)).toBe(true);
    expect(practice.auth.storeLoginInformation).toHaveBeenCalledOnce();
    expect(practice.biometrics.requestToUseBiometricIfNeeded.mock.calls).toEqual([['ida@example.com']]);
    expect(practice.navigateRoot.mock.calls).toEqual([['/onboarding']]);
  });

  it('makes none once somebody else’s sign-in link has ended the session', async () => {
    const practice = setUp();
    submit(practice);
    // Comes during the pause, so the pending timer is dropped and the full 3000 ms pass without a
    // request.
    practice.signOut$.next();
    await vi.advanceTimersByTimeAsync(3000);
    expect(practice.create).not.toHaveBeenCalled();
  });

  it('fails when there is none', async () => {
    const practice = setUp();
    // On a first attempt no answer has been lost before, so the failure is passed on without
    // asking whether the account exists.
    practice.create.mockReturnValue(throwError(() => new Error('400')));
    const outcome = submit(practice);
    await vi.advanceTimersByTimeAsync(3000);
    expect(outcome.error).toHaveBeenCalledOnce();
    // Signing out belongs to the case where the account exists but can't be entered.
    expect(practice.auth.logOut).not.toHaveBeenCalled();
  });

  // The first attempt fails in both rows and leaves open whether an account was made. The second
  // is refused, and the scope of the token decides: with patient the account exists, so there is 1
  // failure and 2 - 1 = 1 navigation; with AccountSetupScopeRequirement there are 2 failures and 2
  // - 2 = 0 navigations.
  it.each([
    ['there is one', 'patient', 1],
    ['there is none', 'AccountSetupScopeRequirement', 2],
  ])('once an answer was lost, a refusal counts only if %s', async (_, scope, failures) => {
    const practice = setUp();
    // The stubbed refresh doesn't touch the token, so this scope is what the service finds after
    // renewing.
    practice.storage.write(StorageHelper.tokenKey, tokenOf({ scope }));
    // Answers set for one call are used up in order: the lost one for the first attempt, the
    // refusal for the second.
    practice.create.mockReturnValueOnce(throwError(() => new Error('offline')));
    practice.create.mockReturnValueOnce(throwError(() => new NotFoundError()));
    const outcomes = [submit(practice)];
    // The first attempt must have failed before the second starts, since that failure is what the
    // service remembers. Both attempts use the same service instance.
    await vi.advanceTimersByTimeAsync(3000);
    outcomes.push(submit(practice));
    await vi.advanceTimersByTimeAsync(3000);
    expect(outcomes.flatMap(({ error }) => error.mock.calls)).toHaveLength(failures);
    expect(practice.navigateRoot).toHaveBeenCalledTimes(2 - failures);
  });

  // In these cases the account has been made and only a later step fails, so the person is signed
  // out and told that it is ready. The names are keys of the auth stub, which lets one test body
  // replace any of them.
  it.each(['doRefresh', 'getUserData', 'storeLoginInformation', 'validateBiometricAndRefresh'] as const)(
    'doesn’t call it a failure when only %s fails',
    async (step) => {
      const practice = setUp();
      practice.auth[step].mockReturnValue(throwError(() => new Error('500')));
      const outcome = submit(practice);
      await vi.advanceTimersByTimeAsync(3000);
      expect(practice.auth.logOut).toHaveBeenCalledOnce();
      expect(practice.showDismissToast.mock.calls).toEqual([['account-setup.READY', 'information']]);
      expect(outcome.error).not.toHaveBeenCalled();
      // Opening the onboarding is the last step and isn't reached after a failure. The stubbed
      // sign-out doesn't navigate either.
      expect(practice.navigateRoot).not.toHaveBeenCalled();
    },
  );
});
