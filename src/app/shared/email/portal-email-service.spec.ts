import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { of, Subject } from 'rxjs';
import { SignOut } from '../../core/session/sign-out';
import { TokenRefresh } from '../../core/session/token-refresh';
import { StorageHelper } from '../../core/storage/storage-helper';
import type { StorageKey } from '../../core/storage/storage-key';
import { PortalEmailService } from './portal-email-service';

function start(kept: Record<string, unknown>) {
  const storage = {
    get: ({ name }: StorageKey) => of(kept[name] ?? null),
    store: ({ name }: StorageKey, value: unknown) => of((kept[name] = value)),
  };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: StorageHelper, useValue: storage },
      { provide: SignOut, useValue: { begun$: new Subject<void>() } },
      { provide: TokenRefresh, useValue: {} },
    ],
  });
  const http = TestBed.inject(HttpTestingController);
  const expectCall = (path: string) => http.expectOne(({ url }) => url.endsWith(path));
  return { service: TestBed.inject(PortalEmailService), expectCall };
}

it('remembers the address once its code is on the way', () => {
  const kept = { 'patient-uid': 'p1', 'portal-user-email': 'old@example.com', 'is-email-verified': true };
  const before = { ...kept };
  const { service, expectCall } = start(kept);
  const [sent, failed] = [vi.fn(), vi.fn()];
  const send = () => {
    service.sendEmailVerification('new@example.com').subscribe({ next: sent, error: failed });
    return expectCall('/v1/patients/p1/portal-verifications-email');
  };

  send().flush('Taken', { status: 400, statusText: 'Bad Request' });
  expect(failed).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ status: 400 }));
  expect(kept).toEqual(before);

  const call = send();
  expect(call.request.body).toEqual({ email: 'new@example.com' });
  call.flush(null);
  expect(sent).toHaveBeenCalledOnce();
  expect(kept).toEqual({ ...before, 'portal-user-email': 'new@example.com', 'is-email-verified': false });
});

it('goes on with the token that an accepted code brings', async () => {
  const kept = { 'patient-uid': 'p1', 'refresh-token': 'refresh' };
  const { service, expectCall } = start(kept);
  vi.spyOn(service, 'getDeviceId').mockResolvedValue('phone');
  const done = vi.fn();
  service.verifyCode('new@example.com', '123456').subscribe(done);
  await Promise.resolve();
  const call = expectCall('/v2/patients/p1/email-verifications');
  expect(call.request.body).toEqual({ code: '123456', email: 'new@example.com', deviceId: 'phone' });

  const token = `.${btoa(JSON.stringify({ AssociatedPatientRoleIdCustomClaim: 'role', AccessLevelCustomClaim: '1' }))}.`;
  call.flush({ token });
  expect(done).toHaveBeenCalledOnce();
  expect(kept).toEqual({
    'patient-uid': 'p1',
    'refresh-token': 'refresh',
    token,
    persona: 'guardianLimited',
    'access-level': 'LimitedAccess',
    'is-email-verified': true,
  });
});

it('changes nothing once somebody signs out: the answer may find the next person here', () => {
  const kept = { 'patient-uid': 'p1', token: 'of p1' };
  const { service, expectCall } = start(kept);
  vi.spyOn(service, 'getDeviceId').mockReturnValue(of('phone') as never);
  service.sendEmailVerification('new@example.com').subscribe();
  service.verifyCode('new@example.com', '123456').subscribe();
  const calls = [expectCall('/portal-verifications-email'), expectCall('/email-verifications')];
  TestBed.inject(SignOut).begun$.next();
  expect(calls.map(({ cancelled }) => cancelled)).toEqual([true, true]);
});

it('lets the next sign-in know of the new address', () => {
  const claims = (email: string) => `.${btoa(JSON.stringify({ PortalUserEmailCustomClaim: email }))}.`;
  const kept: Record<string, unknown> = {
    token: claims('old@example.com'),
    'login-informations': [{ userName: 'Old@example.com', clientId: 7 }, { userName: 'tom@example.com' }],
    'biometric-setup': { username: 'old@example.com', useBiometric: true },
  };
  const { service, expectCall } = start(kept);
  vi.spyOn(service, 'getDeviceId').mockReturnValue(of('phone') as never);
  service.verifyEmail$('p1', 'new@example.com', '123456').subscribe();
  expectCall('/v2/patients/p1/email-verifications').flush({ token: claims('new@example.com') });
  expect(kept).toMatchObject({
    token: claims('new@example.com'),
    'login-informations': [{ userName: 'new@example.com', clientId: 7 }, { userName: 'tom@example.com' }],
    'biometric-setup': { username: 'new@example.com', useBiometric: true },
  });
});
