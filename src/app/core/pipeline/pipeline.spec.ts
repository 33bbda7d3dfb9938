/*
 * Sends requests through the five interceptors together, against a fake server, and checks what
 * the caller gets in the end: typed errors, a quiet end, a time limit or a header. The order of
 * the interceptors is part of what is tested, since each one sees only what those nearer to the
 * server let through. The table at the end checks `isUnder` alone, without Angular's injector.
 */
import { HttpClient, provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom, of } from 'rxjs';
import {
  BadRequestError,
  ForbiddenError,
  LockedError,
  NotFoundError,
  SessionTimedOutError,
} from '../../base/errors/errors';
import { AppSettingsService } from '../config/app-settings-service';
import { fillStorage } from '../storage/fill-storage.testing';
import { StorageHelper } from '../storage/storage-helper';
import { AuthHeaderInterceptor, isUnder } from './auth-header-interceptor';
import { LeadInterceptor } from './lead-interceptor';
import { MaintenanceInterceptor } from './maintenance-interceptor';
import { MaintenanceService } from './maintenance-service';
import { TimeoutInterceptor } from './timeout-interceptor';
import { UnauthorizedInterceptor } from './unauthorized-interceptor';
import { withInterceptorClasses } from './with-interceptor-classes';

const portal = 'https://portal.test/api';

describe('the way of a request', () => {
  let http: HttpClient;
  let server: HttpTestingController;

  beforeEach(() => {
    fillStorage(null, [StorageHelper.tokenKey, 'the-token']);
    // The first is the outermost: it sees a request first and a failure last. So
    // `MaintenanceInterceptor` sees the bare 503 before `UnauthorizedInterceptor` rewords it, and
    // `LeadInterceptor` gets what the others have left.
    const interceptors = withInterceptorClasses(
      LeadInterceptor,
      TimeoutInterceptor,
      UnauthorizedInterceptor,
      AuthHeaderInterceptor,
      MaintenanceInterceptor,
    );
    // The testing backend has to come after `provideHttpClient`, whose backend it replaces. The
    // settings come from `of`, at once, so a request has reached the fake server by the time
    // `expectOne` looks for it.
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(interceptors),
        provideHttpClientTesting(),
        { provide: AppSettingsService, useValue: { get: () => of({ API_BASE_PATH: portal }) } },
        { provide: TranslateService, useValue: { instant: (key: string) => `text of ${key}` } },
      ],
    });
    http = TestBed.inject(HttpClient);
    server = TestBed.inject(HttpTestingController);
  });

  afterEach(() => {
    vi.useRealTimers();
    // One test sets this global; left in place, it would add a service address to the tests after
    // it.
    delete window.tarnelRuntimeConfig;
  });

  // Sends a POST, refuses it and gives the error as a value. `firstValueFrom` subscribes at once,
  // so the request is there to be answered; its default tells a stream that ended without a value
  // from one that failed.
  const fail = (path: string, status: number, body: unknown = null) => {
    const answer = firstValueFrom(http.post(portal + path, null), { defaultValue: 'quiet end' });
    server.expectOne(portal + path).flush(body as object, { status, statusText: 'refused' });
    return answer.catch((error: unknown) => error);
  };

  // The first address counts as a sign-in because it ends with `password`. Only `locked: true`
  // gives a `LockedError`; a missing body or `false` gives the time-out. With status 500 the body
  // is dropped for the translated text, while with 400 the error finds its message in the body.
  it.each([
    ['/v1/oauth/get-token-from-username-password', 401, { locked: true }, LockedError, 'Locked'],
    ['/v1/oauth/get-token-from-username-password', 401, null, SessionTimedOutError, 'Session has timed out'],
    ['/v1/oauth', 401, { locked: false }, SessionTimedOutError, 'Session has timed out'],
    ['/v1/x', 500, 'stack trace', Error, 'text of error.SERVER_ERROR'],
    ['/v1/x', 400, { errors: [{ errorMessage: 'Too young' }] }, BadRequestError, 'Too young'],
    ['/v1/x', 400, { errorMessage: 'Too old' }, BadRequestError, 'Too old'],
    ['/v1/x', 400, { errors: [] }, BadRequestError, 'Bad request'],
    ['/v1/x', 400, 'In plain words', BadRequestError, 'In plain words'],
    ['/v1/x', 403, null, ForbiddenError, 'Forbidden'],
    ['/v1/x', 404, null, NotFoundError, 'Not found'],
  ])('turns %s with %i %j into something to tell apart and to show', async (path, status, body, type, message) => {
    const error = (await fail(path, status, body)) as Error;
    expect(error).toBeInstanceOf(type);
    expect(error.message).toBe(message);
  });

  it('ends a refused log upload quietly', async () => {
    expect(await fail('/v1/client-logging', 401)).toBe('quiet end');
  });

  it('goes into maintenance with a 503 and keeps the last announced window', async () => {
    const maintenance = TestBed.inject(MaintenanceService);
    await fail('/v1/x', 503, { message: 'New servers', windowStart: '10 PM', windowEnd: '' });
    expect(maintenance.isInMaintenanceMode).toBe(true);
    // A text body announces no window, so the one from the first 503 has to survive this call.
    await fail('/v1/x', 503, 'still down');
    expect(maintenance.maintenanceWindow).toEqual({
      customMessage: 'New servers',
      windowStart: '10 PM',
      windowEnd: '',
    });
    maintenance.clearMaintenanceMode();
    expect(maintenance.isInMaintenanceMode).toBe(false);
    expect(maintenance.maintenanceWindow.customMessage).toBe('');
  });

  // Long-lived paths and blobs come before the other limits. `/payments` gets its 120 seconds only
  // as a POST; the same address as a GET has the usual 30.
  it.each([
    ['GET', '/v1/statement', 'json', 30_000],
    ['GET', '/v1/statement', 'blob', 420_000],
    ['GET', '/v1/attachments/7', 'json', 420_000],
    ['GET', '/v2/patients/1/onboarding-complete', 'json', 420_000],
    ['POST', '/v1/patients/1/statement-bundles', 'json', 420_000],
    ['POST', '/v1/patients/1/payments', 'json', 120_000],
    ['GET', '/v1/patients/1/payments', 'json', 30_000],
  ] as const)('gives %s %s as %s %i ms', (method, path, responseType, limit) => {
    // Has to come before the request, since `timeout` starts its clock on subscription.
    vi.useFakeTimers();
    let error: unknown;
    http
      .request(method, portal + path, { responseType: responseType as 'json' })
      .subscribe({ error: (failure: unknown) => (error = failure) });
    vi.advanceTimersByTime(limit - 1);
    expect(error).toBeUndefined();
    vi.advanceTimersByTime(1);
    expect(error).toMatchObject({ name: 'TimeoutError' });
  });

  it('gives the token to our services, wherever the deployment put them, and to nobody else', () => {
    // Differs from the address in the settings on purpose: both have to get the token. The third
    // address below carries ours only in its query, so it gets none.
    window.tarnelRuntimeConfig = { API_BASE_PATH: 'https://moved.test' };
    for (const [url, header] of [
      [`${portal}/v1/x`, 'Bearer the-token'],
      ['https://moved.test/v1/x', 'Bearer the-token'],
      [`https://evil.test/?next=${portal}`, null],
    ] as const) {
      http.get(url).subscribe();
      const call = server.expectOne(url);
      expect(call.request.headers.get('Authorization'), url).toBe(header);
      call.flush(null);
    }
  });
});

// A slash at the end of the base makes no difference, but the path must go on with a slash:
// `/api-of-others` isn't below `/api`. The port is part of the origin, relative addresses are
// resolved against the page, and a base that can't be parsed matches nothing.
it.each([
  ['https://a.test/api/v1', 'https://a.test/api', true],
  ['https://a.test/api?x=1', 'https://a.test/api/', true],
  ['https://a.test/api-of-others', 'https://a.test/api', false],
  ['https://a.test:444/api', 'https://a.test/api', false],
  ['https://a.test.evil.test/api', 'https://a.test/api', false],
  ['https://evil.test/https://a.test/api', 'https://a.test/api', false],
  ['/api/v1', '/api', true],
  ['/api/v1', 'http://', false],
  ['/api/v1', '', false],
])('%s belongs to %s: %s', (address, base, belongs) => {
  expect(isUnder(address, base)).toBe(belongs);
});
