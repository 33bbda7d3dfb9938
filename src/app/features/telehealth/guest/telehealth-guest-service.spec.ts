import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of, throwError } from 'rxjs';
import { PortalAuthenticationApi } from '../../../api/portal/portal-authentication-api';
import { EventManagementService } from '../../../api/telehealth/event-management-service';
import { GuestAccessService } from '../../../api/telehealth/guest-access-service';
import { GuestSessionService } from '../../../api/telehealth/guest-session-service';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { TelehealthGuestService } from './telehealth-guest-service';

describe('TelehealthGuestService', () => {
  const authentication = { v1OauthGuestTokenPost: vi.fn(() => of({ token: 'guest-token' })) };
  const links = { v1GuestAccessLinkIdGet: vi.fn() };
  const events = { v1SessionsSessionIdEventsAllGet: vi.fn() };
  let guests: TelehealthGuestService;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        { provide: PortalAuthenticationApi, useValue: authentication },
        { provide: GuestAccessService, useValue: links },
        { provide: GuestSessionService, useValue: {} },
        { provide: EventManagementService, useValue: events },
      ],
    });
    guests = TestBed.inject(TelehealthGuestService);
  });

  afterEach(() => {
    vi.useRealTimers();
    vi.clearAllMocks();
  });

  it('leaves nothing of whoever was signed in but the guest’s own token', async () => {
    const storage = TestBed.inject(StorageHelper);
    await firstValueFrom(storage.store(StorageHelper.tokenKey, 'patient-token'));
    await firstValueFrom(storage.store(StorageHelper.refreshTokenKey, 'refresh-token'));
    await firstValueFrom(guests.getToken('link', 'harbor-lane'));
    await firstValueFrom(guests.getToken('link', 'harbor-lane', 'somebody'));
    expect(await firstValueFrom(storage.get(StorageHelper.tokenKey))).toBe('guest-token');
    expect(await firstValueFrom(storage.get(StorageHelper.refreshTokenKey))).toBeNull();
    const guestIds = (authentication.v1OauthGuestTokenPost.mock.calls as unknown[][]).flat();
    expect(guestIds).toMatchObject([{ guestId: guests.guestId }, { guestId: 'somebody' }]);
    await firstValueFrom(storage.remove(StorageHelper.tokenKey));
  });

  it.each([
    ['2026-12-22T23:30:00', 0],
    ['2026-12-23T00:30:00', 1],
  ])('counts the days to %s by the calendar', async (start, countdown) => {
    vi.useFakeTimers({ now: new Date(2026, 11, 22, 20) });
    links.v1GuestAccessLinkIdGet.mockReturnValue(of({ guestLobbyAppointment: { rid: 1, start } }));
    const startUtc = new Date(start).toISOString();
    expect(await firstValueFrom(guests.getAppointment('link'))).toMatchObject({ countdown, startUtc });
  });

  it.each([
    ['there', of({ participants: [{ isHost: true, startedTime: '2026-12-22T20:00:00' }] }), { id: 'a' }],
    ['not there yet', of({ participants: [{ isHost: true, startedTime: '0001-01-01T00:00:00' }] }), null],
    ['unknown', throwError(() => new Error('offline')), null],
  ])('has a visit to join when the provider is %s', async (_, summary, session) => {
    links.v1GuestAccessLinkIdGet.mockReturnValue(of({ telehealthSession: { id: 'a' } }));
    events.v1SessionsSessionIdEventsAllGet.mockReturnValue(summary);
    expect(await firstValueFrom(guests.getActiveSession('link'))).toEqual(session);
  });
});
