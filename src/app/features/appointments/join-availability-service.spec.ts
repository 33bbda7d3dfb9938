/*
 * Checks what the join button shows as time passes, as visits start and end, and for practices
 * that limit self check-in or providers. The clock stands at 9:50 on the day of a checked-in video
 * appointment that lasts from 10:00 to 10:50. The stubs read the `let` variables when they are
 * called or subscribed to, so a test sets them first and then calls `follow`, which collects what
 * is emitted.
 */
import { TestBed } from '@angular/core/testing';
import { defer, type Observable, of, Subject } from 'rxjs';
import type { AppointmentDto } from '../../api/portal/appointment';
import type { SessionSummary } from '../../api/telehealth/session';
import { TelehealthProvidersService } from '../../api/telehealth/telehealth-providers-service';
import { PracticeConfigService } from '../../core/session/practice-config-service';
import { TelehealthFeatureFlagService } from '../telehealth/flags/telehealth-feature-flag-service';
import { PatientTelehealthSessionService } from '../telehealth/visits/patient-telehealth-session-service';
import { SessionAuthorizer } from '../telehealth/visits/session-authorizer';
import { type JoinAvailability, JoinAvailabilityService } from './join-availability-service';

const appointment = {
  rid: 7,
  startUtc: '2026-03-10T10:00:00Z',
  endUtc: '2026-03-10T10:50:00Z',
  providerUid: 'lee',
  isTelehealthService: true,
  hasPatientCheckedIn: true,
} as AppointmentDto;

describe('the join button', () => {
  let running: Partial<SessionSummary>[];
  let mayUseTelehealth: boolean;
  let isProviderChecked: boolean;
  let enableSelfCheckIn: boolean;
  let allowedTelehealthProviders: number;
  let telehealthProviders: string[] | undefined;
  let visitsChange: Subject<void>;
  const getActiveSessions = vi.fn((): Observable<object> => of({ items: running }));
  const getSessionInfo = vi.fn((id: string) => of({ id }));

  beforeEach(() => {
    vi.useFakeTimers({ now: new Date('2026-03-10T09:50:00Z') });
    running = [];
    getActiveSessions.mockClear();
    mayUseTelehealth = true;
    isProviderChecked = false;
    enableSelfCheckIn = true;
    allowedTelehealthProviders = 3;
    telehealthProviders = [];
    visitsChange = new Subject();
    const sessions = {
      sessionUpdated$: () => visitsChange,
      // `defer` runs the mock once per subscription, so its call count is the number of requests
      // that really go out, and each request sees the current `running`.
      getActiveSessions: () => defer(getActiveSessions),
      getSessionInfo,
    };
    const flags = { hasEnableCheckProviderTelehealthPermission: () => of(isProviderChecked) };
    const practice = { practiceConfigCache$: () => of({ enableSelfCheckIn, allowedTelehealthProviders }) };
    TestBed.configureTestingModule({
      providers: [
        { provide: PatientTelehealthSessionService, useValue: sessions },
        { provide: SessionAuthorizer, useValue: { isTelehealthEnabled: () => of(mayUseTelehealth) } },
        { provide: TelehealthFeatureFlagService, useValue: flags },
        { provide: PracticeConfigService, useValue: practice },
        {
          provide: TelehealthProvidersService,
          useValue: { v1TelehealthProvidersIdsGet: () => of({ items: telehealthProviders }) },
        },
      ],
    });
  });
  afterEach(() => vi.useRealTimers());

  const follow = (changes: Partial<AppointmentDto> = {}) => {
    const seen: (JoinAvailability | null)[] = [];
    TestBed.inject(JoinAvailabilityService)
      .getJoinAvailability({ ...appointment, ...changes })
      .subscribe((availability) => seen.push(availability));
    return seen;
  };

  it('wakes when the waiting room opens and goes when the appointment is over', () => {
    const seen = follow();
    // Two hours carry the clock from 9:50 to 11:50, past the opening of the waiting room and the
    // end at 10:50. Each of these two events adds one entry to the first.
    vi.advanceTimersByTime(2 * 3_600_000);
    expect(seen).toEqual([
      { visible: true, disabled: true, checkedIn: true },
      { visible: true, disabled: false, checkedIn: true },
      { visible: false, disabled: true, checkedIn: true, isPassedEndTime: true },
    ]);
  });

  it('waits for the check-in where there is one', () => {
    expect(follow({ hasPatientCheckedIn: false })).toEqual([
      { visible: false, disabled: true, checkedIn: false, isPassedEndTime: false },
    ]);
    // A practice without self check-in counts everybody as checked in, so the same appointment now
    // has a button, though still a disabled one ten minutes before the start.
    enableSelfCheckIn = false;
    expect(follow({ hasPatientCheckedIn: false })).toEqual([{ visible: true, disabled: true, checkedIn: true }]);
  });

  it.each([true, false])(
    'joins a visit as long as it runs, whatever the time (telehealth: %s)',
    (isTelehealthService) => {
      // This is past the end, so without a visit the video appointment is hidden and the other
      // kind yields null. Only the visit with `appointmentRid` 7 brings the button back; the one
      // with 8 belongs to another appointment.
      vi.setSystemTime('2026-03-10T12:00:00Z');
      const seen = follow({ isTelehealthService, hasPatientCheckedIn: false });
      running = [
        { id: 'other', appointmentRid: 8 },
        { id: 'mine', appointmentRid: 7 },
      ];
      visitsChange.next();
      running = [];
      visitsChange.next();
      const idle = isTelehealthService
        ? { visible: false, disabled: true, checkedIn: false, isPassedEndTime: true }
        : null;
      expect(seen).toEqual([idle, { visible: true, disabled: false, telehealthSession: { id: 'mine' } }, idle]);
    },
  );

  it('asks once for all appointments on screen, and again when a visit starts', () => {
    const [first, second] = [new Subject<object>(), new Subject<object>()];
    getActiveSessions.mockReturnValueOnce(first).mockReturnValueOnce(second);
    const seen = [follow(), follow({ rid: 8 })];
    expect(getActiveSessions).toHaveBeenCalledOnce();
    visitsChange.next();
    // The second request goes out though the first is still open: news of a visit drops the old
    // request, and its late answer, given next, reaches nobody.
    expect(getActiveSessions).toHaveBeenCalledTimes(2);
    first.next({ items: [] });
    second.next({ items: [{ id: 'mine', appointmentRid: 8 }] });
    second.complete();
    expect(seen.map(([availability]) => availability?.telehealthSession)).toEqual([undefined, { id: 'mine' }]);
    // `second` is complete by now, so nothing keeps a new question from being sent.
    follow();
    expect(getActiveSessions).toHaveBeenCalledTimes(3);
  });

  it('is not there without an appointment, or for those without video visits', () => {
    mayUseTelehealth = false;
    // A visit is running, and the answer is null all the same: without telehealth access the
    // sessions don't count.
    running = [{ id: 'mine', appointmentRid: 7 }];
    expect(follow()).toEqual([null]);
  });

  it.each([
    ['nobody checks', false, 3, [], true],
    ['all may', true, -1, [], true],
    ['this one may', true, 3, ['kim', 'lee'], true],
    ['this one may not', true, 3, ['kim'], false],
    ['there is no list', true, 3, undefined, false],
  ])('asks whether the provider gives visits: %s', (_, isChecked, allowed, providers, visible) => {
    // The appointment's provider is `lee`. In the first two rows the empty list does no harm, as
    // it isn't consulted there; in the last row a missing list counts as an empty one and hides
    // the button.
    isProviderChecked = isChecked;
    allowedTelehealthProviders = allowed;
    telehealthProviders = providers;
    expect(follow()).toEqual([{ visible, disabled: true, checkedIn: true }]);
  });
});
