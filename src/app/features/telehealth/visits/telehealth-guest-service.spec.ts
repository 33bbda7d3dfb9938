/*
 * Tests the guest's way through a visit with the real guest service and made-up server answers:
 * signing in by link, renewing the token, reading the appointment and finding a visit to join.
 * Tokens and the saved link go through the storage that `fillStorage` provides, so the tests can
 * check what remains on the device. The server mocks are shared by all tests; their recorded calls
 * are cleared after each one.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, type Observable, of, throwError } from 'rxjs';
import { PortalAuthenticationApi } from '../../../api/portal/portal-authentication-api';
import { EventManagementService } from '../../../api/telehealth/event-management-service';
import { GuestAccessService } from '../../../api/telehealth/guest-access-service';
import { GuestSessionService } from '../../../api/telehealth/guest-session-service';
import { NotFoundError, SessionTimedOutError } from '../../../base/errors/errors';
import { SessionTokens } from '../../../core/session/session-tokens';
import { SignOut } from '../../../core/session/sign-out';
import { fillStorage, tokenOf } from '../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { TelehealthGuestService } from './telehealth-guest-service';

/**
 * Shaped like a JWT with only the payload filled in, between the two dots. The guest scope in it
 * sets this token apart from a patient's.
 */
const guestToken = `.${btoa(JSON.stringify({ scope: 'guest' }))}.`;

describe('TelehealthGuestService', () => {
  const authentication = {
    v1OauthGuestTokenPost: vi.fn<() => Observable<{ token: string }>>(() => of({ token: guestToken })),
  };
  const links = { v1GuestAccessLinkIdGet: vi.fn() };
  const events = { v1SessionsSessionIdEventsAllGet: vi.fn() };
  let guests: TelehealthGuestService;
  let storage: StorageHelper;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        { provide: PortalAuthenticationApi, useValue: authentication },
        { provide: GuestAccessService, useValue: links },
        { provide: GuestSessionService, useValue: {} },
        { provide: EventManagementService, useValue: events },
        {
          provide: SignOut,
          // The default parameter is evaluated when the injector runs the factory, where `inject`
          // is allowed. This sign-out only forgets the tokens, which is enough to show that the
          // guest's token must be stored after it.
          useFactory: (tokens = inject(SessionTokens)) => ({
            start: () => {
              tokens.forget();
              return of(null);
            },
          }),
        },
      ],
    });
    storage = fillStorage();
    guests = TestBed.inject(TelehealthGuestService);
  });

  afterEach(() => {
    vi.useRealTimers();
    vi.clearAllMocks();
  });

  it('leaves nothing of whoever was signed in but the guest’s own token', async () => {
    storage.write(StorageHelper.tokenKey, 'patient-token');
    storage.write(StorageHelper.refreshTokenKey, 'refresh-token');
    await firstValueFrom(guests.getToken('link', 'harbor-lane'));
    // Another guest id on the same link counts as another guest, so this call goes through the
    // sign-out again.
    await firstValueFrom(guests.getToken('link', 'harbor-lane', 'somebody'));
    expect(storage.read(StorageHelper.tokenKey)).toBe(guestToken);
    expect(storage.read(StorageHelper.refreshTokenKey)).toBeNull();
    // The mock is typed without parameters, hence the cast. Flattening the calls leaves one
    // request for each: the first fell back to the service's own id, the second used the id it was
    // given.
    const guestIds = (authentication.v1OauthGuestTokenPost.mock.calls as unknown[][]).flat();
    expect(guestIds).toMatchObject([{ guestId: guests.guestId }, { guestId: 'somebody' }]);
  });

  it('renews the token with the link', async () => {
    await firstValueFrom(guests.getToken('link', 'harbor-lane'));
    // Only the part after the last dot differs, so the renewed token can be told from the first
    // and still belongs to a guest.
    const token = `${guestToken}2`;
    authentication.v1OauthGuestTokenPost.mockReturnValueOnce(of({ token }));
    expect(await firstValueFrom(guests.renew())).toBe(true);
    expect(storage.read(StorageHelper.tokenKey)).toBe(token);
    const [first, second] = authentication.v1OauthGuestTokenPost.mock.calls;
    // The renewal must repeat the whole request, guest id included, or the server would see a
    // different guest.
    expect(second).toEqual(first);
  });

  it('signs out everybody but this very guest, who may be on the way into the visit', async () => {
    const signOut = vi.spyOn(TestBed.inject(SignOut), 'start');
    // Clears the spy first, so that the result tells only whether this one visit to the link
    // caused a sign-out.
    const comeBy = async (linkId: string, guestId: string) => {
      signOut.mockClear();
      await firstValueFrom(guests.getToken(linkId, 'harbor-lane', guestId));
      return signOut.mock.calls.length > 0;
    };
    expect(await comeBy('link', 'kim')).toBe(true);
    expect(await comeBy('link', 'kim')).toBe(false);
    // From here on one thing changes at a time: first the link, then the guest id, and last the
    // token. Each alone is enough to end the earlier session.
    expect(await comeBy('another link', 'kim')).toBe(true);
    expect(await comeBy('another link', 'kim after a reload')).toBe(true);
    storage.write(StorageHelper.tokenKey, tokenOf({})); // a patient has signed in since
    // Link and guest id still match what was saved, so only the patient's token reveals that
    // somebody else is signed in.
    expect(await comeBy('another link', 'kim after a reload')).toBe(true);
  });

  it.each<[string, unknown, boolean]>([
    ['401', new SessionTimedOutError(), true],
    ['404', new NotFoundError(), true],
    ['410', new HttpErrorResponse({ status: 410 }), true],
    ['429', new HttpErrorResponse({ status: 429 }), false],
    ['500', new Error('Server error'), false],
    ['no connection', new HttpErrorResponse({ status: 0 }), false],
  ])('tells a refused link from a passing failure: %s', async (_, failure, isRefused) => {
    await firstValueFrom(guests.getToken('link', 'harbor-lane'));
    authentication.v1OauthGuestTokenPost.mockReturnValueOnce(throwError(() => failure));
    // Turns the failure into a value to compare. If `renew` succeeded by mistake, the value would
    // be true and the comparison would fail.
    const reason = await firstValueFrom(guests.renew()).catch((reason: unknown) => reason);
    expect(reason).toEqual(isRefused ? new SessionTimedOutError() : failure);
  });

  it.each([
    ['2026-12-22T23:30:00', 0],
    ['2026-12-23T00:30:00', 1],
  ])('counts the days to %s by the calendar', async (start, countdown) => {
    // It is 20:00 on 22 December, as months count from 0. A start at 23:30 is the same day and
    // gives 0; 00:30 is only four and a half hours away but already gives 1.
    vi.useFakeTimers({ now: new Date(2026, 11, 22, 20) });
    links.v1GuestAccessLinkIdGet.mockReturnValue(of({ guestLobbyAppointment: { rid: 1, start } }));
    // A date and time without a zone is read as local time, so the expected value fits whatever
    // time zone the test runs in.
    const startUtc = new Date(start).toISOString();
    expect(await firstValueFrom(guests.getAppointment('link'))).toMatchObject({ countdown, startUtc });
  });

  // A host in the list isn't enough: a start time in the year 1 means that they haven't started. A
  // failed request for the participants also gives null instead of an error.
  it.each([
    ['there', of({ participants: [{ isHost: true, startedTime: '2026-12-22T20:00:00' }] }), { id: 'a' }],
    ['not there yet', of({ participants: [{ isHost: true, startedTime: '0001-01-01T00:00:00' }] }), null],
    ['not there yet, nor anybody else', of({ participants: null }), null],
    ['unknown', throwError(() => new Error('offline')), null],
  ])('has a visit to join when the provider is %s', async (_, summary, session) => {
    links.v1GuestAccessLinkIdGet.mockReturnValue(of({ telehealthSession: { id: 'a' } }));
    events.v1SessionsSessionIdEventsAllGet.mockReturnValue(summary);
    expect(await firstValueFrom(guests.getActiveSession('link'))).toEqual(session);
  });
});
