/*
 * Tests the e-mail service with real session and storage classes and a fake HTTP backend. Each
 * test calls start with token claims and stored values, subscribes to a method, answers the
 * expected request and then compares what the storage holds. Signing out and refreshing the token
 * are replaced by stubs, of which only begun$ does anything here.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { of, Subject } from 'rxjs';
import { SignOut } from '../../core/session/sign-out';
import { TokenRefresh } from '../../core/session/token-refresh';
import { fillStorage, type Stored, tokenOf } from '../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../core/storage/storage-helper';
import { PortalEmailService } from './portal-email-service';

function start(claims: Record<string, unknown>, ...values: Stored[]) {
  // "p1" is the patient's id in the token, and returns in the paths that the tests expect.
  const storage = fillStorage({ sub: 'p1', ...claims }, ...values);
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: SignOut, useValue: { begun$: new Subject<void>() } },
      { provide: TokenRefresh, useValue: {} },
    ],
  });
  const http = TestBed.inject(HttpTestingController);
  // Compares only the end of the address, so the tests don't depend on the server. expectOne fails
  // if no request matches or more than one does.
  const expectCall = (path: string) => http.expectOne(({ url }) => url.endsWith(path));
  return { service: TestBed.inject(PortalEmailService), expectCall, storage };
}

it('remembers the address once its code is on the way', () => {
  const { portalUserEmailKey, isEmailVerifiedKey } = StorageHelper;
  const { service, expectCall, storage } = start(
    {},
    [portalUserEmailKey, 'old@example.com'],
    [isEmailVerifiedKey, true],
  );
  const kept = () => [portalUserEmailKey, isEmailVerifiedKey].map((key) => storage.read<unknown>(key));
  const [sent, failed] = [vi.fn(), vi.fn()];
  // Subscribes and returns the open request; nothing is answered until the test flushes it.
  const send = () => {
    service.sendEmailVerification('new@example.com').subscribe({ next: sent, error: failed });
    return expectCall('/v1/patients/p1/portal-verifications-email');
  };

  // The failure comes first, to show that the old address and its verified mark survive a refused
  // request.
  send().flush('Taken', { status: 400, statusText: 'Bad Request' });
  expect(failed).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ status: 400 }));
  expect(kept()).toEqual(['old@example.com', true]);

  const call = send();
  expect(call.request.body).toEqual({ email: 'new@example.com' });
  call.flush(null);
  expect(sent).toHaveBeenCalledOnce();
  expect(kept()).toEqual(['new@example.com', false]);
});

it('goes on with the token that an accepted code brings', async () => {
  // The answer below brings only a token, so this value shows that storing it leaves the refresh
  // token alone.
  const { service, expectCall, storage } = start({}, [StorageHelper.refreshTokenKey, 'refresh']);
  vi.spyOn(service, 'getDeviceId').mockResolvedValue('phone');
  const done = vi.fn();
  service.verifyCode('new@example.com', '123456').subscribe(done);
  // The device's id comes from a promise, so the request goes out one microtask after subscribing.
  await Promise.resolve();
  const call = expectCall('/v2/patients/p1/email-verifications');
  expect(call.request.body).toEqual({ code: '123456', email: 'new@example.com', deviceId: 'phone' });

  // The persona and the access level aren't in the answer itself; they have to be worked out from
  // these claims when the token is stored.
  const token = tokenOf({ AssociatedPatientRoleIdCustomClaim: 'role', AccessLevelCustomClaim: '1' });
  call.flush({ token });
  expect(done).toHaveBeenCalledOnce();
  const { refreshTokenKey, tokenKey, personaKey, accessLevelKey, isEmailVerifiedKey } = StorageHelper;
  expect(
    [refreshTokenKey, tokenKey, personaKey, accessLevelKey, isEmailVerifiedKey].map((key) =>
      storage.read<unknown>(key),
    ),
  ).toEqual(['refresh', token, 'guardianLimited', 'LimitedAccess', true]);
});

it('changes nothing once somebody signs out: the answer may find the next person here', () => {
  const { service, expectCall } = start({});
  // An Observable in place of the promise delivers the id at once, so the request exists right
  // after subscribing and the test needn't wait.
  vi.spyOn(service, 'getDeviceId').mockReturnValue(of('phone') as never);
  service.sendEmailVerification('new@example.com').subscribe();
  service.verifyCode('new@example.com', '123456').subscribe();
  // Both requests must be open before the sign-out begins. Its signal unsubscribes from them,
  // which cancels them in the backend.
  const calls = [expectCall('/portal-verifications-email'), expectCall('/email-verifications')];
  TestBed.inject(SignOut).begun$.next();
  expect(calls.map(({ cancelled }) => cancelled)).toEqual([true, true]);
});

it('lets the next sign-in know of the new address', () => {
  // The claim tells the service which address is the old one. It is read from the token still in
  // use, so the stored logins must be renamed before the new token replaces it.
  const claims = (email: string) => ({ PortalUserEmailCustomClaim: email });
  const { service, expectCall, storage } = start(
    claims('old@example.com'),
    [
      StorageHelper.loginInformationsKey,
      [{ userName: 'Old@example.com', clientId: 7 }, { userName: 'tom@example.com' }],
    ],
    [StorageHelper.biometricSetupKey, { username: 'old@example.com', useBiometric: true }],
  );
  vi.spyOn(service, 'getDeviceId').mockReturnValue(of('phone') as never);
  service.verifyEmail$('p1', 'new@example.com', '123456').subscribe();
  expectCall('/v2/patients/p1/email-verifications').flush({ token: tokenOf(claims('new@example.com')) });
  expect(storage.read(StorageHelper.tokenKey)).toBe(tokenOf(claims('new@example.com')));
  expect(storage.read(StorageHelper.loginInformationsKey)).toEqual([
    { userName: 'new@example.com', clientId: 7 },
    { userName: 'tom@example.com' },
  ]);
  expect(storage.read(StorageHelper.biometricSetupKey)).toEqual({ username: 'new@example.com', useBiometric: true });
});
