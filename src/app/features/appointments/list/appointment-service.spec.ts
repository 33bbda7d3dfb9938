/*
 * Tests `AppointmentService` against a fake server: loading and identifying appointments, counting
 * days, searching free times, amounts due and the check-in. A test subscribes first and then
 * answers the requests in the order in which they are sent, since the first list or search waits
 * for the scheduler flag before it picks an address. Results can be compared right after `flush`,
 * which runs the callbacks before it returns. Each test gets a new service, and one that leaves a
 * request unanswered fails in `afterEach`, so the number of requests is checked along the way.
 */
import { type HttpRequest, provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { addDays } from 'date-fns/addDays';
import { of } from 'rxjs';
import type { AppointmentDto, AppointmentRecord } from '../../../api/portal/appointment';
import type { SchedulerCacheFeatureFlag } from '../../../api/portal/feature-flags';
import type { PracticeConfigurationDto } from '../../../api/portal/practice-configuration';
import { readDate } from '../../../base/helpers/date-helpers';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { SessionTokens } from '../../../core/session/session-tokens';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { TelehealthFeatureFlagService } from '../../telehealth/flags/telehealth-feature-flag-service';
import { AppointmentService } from './appointment-service';
import type { SlotSearch } from './slot-search';

const appointmentAt = (start: Date, more: Partial<AppointmentRecord> = {}): AppointmentRecord => ({
  rid: 1,
  start: 'start',
  end: 'end',
  startUtc: start.toISOString(),
  endUtc: new Date(start.getTime() + 50 * 60_000).toISOString(),
  ...more,
});
/**
 * The start is a text and the end a `Date`, yet the requests must carry both as plain days,
 * `2026-03-08` and `2026-03-10`. Months count from 0, so 2 is March.
 */
const search: SlotSearch = {
  appointmentTypeId: '4',
  providerUids: ['lee'],
  facilityUids: ['harbor', 'hill'],
  startDate: '2026-03-08',
  endDate: new Date(2026, 2, 10),
};
const now = new Date();
/**
 * These share their start and have no provider, so they bear the same `appointmentName`; only the
 * `rid` tells them apart.
 */
const [a, b, c] = [1, 2, 3].map((rid) => appointmentAt(now, { rid }));

let service: AppointmentService;
let server: HttpTestingController;
let practice: Partial<PracticeConfigurationDto>;

beforeEach(() => {
  // Has to be there before the service is used: `sub` turns up in the request addresses, and 7 is
  // the number that `cacheIsOn` lists.
  fillStorage({ sub: 'maya', ClientCustomClaim: 7 });
  practice = { enableSelfCheckIn: true, requirePaymentForSelfCheckIn: false };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: PracticeConfigService, useValue: { practiceConfigCache$: () => of(practice) } },
      { provide: TelehealthFeatureFlagService, useValue: {} },
    ],
  });
  service = TestBed.inject(AppointmentService);
  server = TestBed.inject(HttpTestingController);
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  server.verify();
});

/** Answers the request to an address, and returns that request. */
function answer(path: string, body: object | null, status = 200) {
  const request = server.expectOne(({ url }) => url.endsWith(path));
  request.flush(body, { status, statusText: 'so' });
  return request.request as HttpRequest<unknown>;
}
const answerFlag = (flag: SchedulerCacheFeatureFlag) => answer('/SchedulerCacheFeatureFlag', flag);
const cacheIsOn = { useSchedulerCache: { enableForEveryone: false, clientRids: [7] } };

/**
 * Loads the list from the portal. The flag is asked for once per service, so later loads have no
 * such request, and `match` accepts that. The empty answer `{}` leaves the scheduler cache off.
 */
function load(items: (AppointmentRecord | undefined)[]): AppointmentDto[] {
  let list: AppointmentDto[] = [];
  service.getAppointments().subscribe((appointments) => (list = appointments));
  server
    .match(({ url }) => url.endsWith('/SchedulerCacheFeatureFlag'))
    .forEach((request) => {
      request.flush({});
    });
  answer('/appointments', { items });
  return list;
}

describe('the list', () => {
  it('comes from the scheduler cache where the practice has it, what is ahead first', () => {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 7, 31, 15) });
    const rids: number[][] = [];
    service.getAppointments().subscribe((appointments) => rids.push(appointments.map(({ rid }) => rid)));
    answerFlag(cacheIsOn);
    const { params } = answer('/appointments/patient-portal/maya', {
      upcomingAppointments: [a, b],
      previousAppointments: [c],
    });
    // The range runs from August 31 to February 28, the last day of the sixth month after it, as
    // that month has no 31st.
    expect(params.toString()).toBe('startDate=2026-08-31T00:00:00&endDate=2027-02-28T00:00:00&maxAppointments=13');

    // No flag is answered here, because the first answer is kept. An answer without either list
    // gives an empty one.
    service.getAppointments().subscribe((appointments) => rids.push(appointments.map(({ rid }) => rid)));
    answer('/appointments/patient-portal/maya', {});
    expect(rids).toEqual([[1, 2, 3], []]);
  });

  it('comes from the portal until the next start when nobody can tell', () => {
    service.getAppointments().subscribe();
    // A failed flag request counts as a no and is remembered as such, so both loads go to the
    // portal.
    answer('/SchedulerCacheFeatureFlag', null, 500);
    answer('/patients/maya/appointments', { items: [] });
    service.getAppointments().subscribe();
    answer('/patients/maya/appointments', {}); // without asking for the flag again
    expect(service.appointments).toEqual([]);
  });

  it('gives each appointment a new id each time', () => {
    const [old] = load([a]);
    const [fresh] = load([a]);
    // The first id is dead after the second load, though the appointment is the same.
    // `CheckInComponent` copes with that by writing the known id back onto the entry it gets.
    expect(service.getAppointmentDetail(old?.appointmentCustomId)).toBeUndefined();
    expect(service.getAppointmentDetail(fresh?.appointmentCustomId)).toBe(fresh);
  });

  it('belongs to one patient', () => {
    const [mine] = load([a]);
    const find = () => service.getAppointmentDetail(mine?.appointmentCustomId);
    expect(find()).toBe(mine);
    service.availableSlots = [];

    service.getAppointments().subscribe();
    // Caught before the session ends and answered after it. `flush` throws for a canceled request,
    // so the request has to stay open while its answer is ignored.
    const late = server.expectOne(({ url }) => url.endsWith('/patients/maya/appointments'));
    TestBed.inject(SessionTokens).forgotten$.next();
    expect([find(), service.availableSlots]).toEqual([undefined, undefined]);
    late.flush({ items: [a] });
    expect(service.appointments).toEqual([]);
  });

  it('takes up an appointment that came by another way, once', () => {
    const [known] = load([a]);
    expect(service.getParsedAppointment(a)).toBe(known);
    expect(service.getParsedAppointment({ ...appointmentAt(now), start: 'in other words' })).toBe(known);
    const added = service.getParsedAppointment(appointmentAt(addDays(now, 1)));
    expect(service.getParsedAppointment({ ...added })).toBe(added);
    expect(service.appointments).toEqual([known, added]);
    // `rid` 9 is new, but `parentId` 1 points to `added`, so the list doesn't grow. The older
    // record with `rid` 1 then finds the renumbered entry through the same `parentId`.
    const renumbered = service.getParsedAppointment({ ...added, rid: 9, parentId: added.rid });
    expect(service.getParsedAppointment({ ...added })).toBe(renumbered); // an older record
    expect(service.appointments).toEqual([known, renumbered]);
    expect(() => service.getParsedAppointment(null)).toThrow('appointment is required');
  });
});

describe('a list that comes late', () => {
  const series = { providerUid: 'lee', recurrencePattern: 'Weekly', version: 3 };
  const weekly = appointmentAt(new Date(2026, 2, 10, 10), series);
  // Has another `appointmentName`, since being 'Free' is part of it. `beside` keeps the name and
  // differs by its `rid` alone.
  const canceled = { ...weekly, availability: 'Free' };
  const beside = { ...weekly, rid: 2 };
  const checkIn = (key: number) => {
    load([weekly]);
    service.checkInAppointment(service.getParsedAppointment(weekly)).subscribe();
    answer('/appointments/1/check-in', { key });
  };
  const isCheckedIn = (record: AppointmentRecord) => !!load([record])[0]?.hasPatientCheckedIn;
  beforeEach(() => vi.useFakeTimers({ now: new Date(2026, 2, 10, 9) }));

  it('takes back no check-in for a minute, unless the appointment is canceled, another one or another patient’s', () => {
    checkIn(1);
    vi.advanceTimersByTime(79_000);
    expect([weekly, canceled, beside].map(isCheckedIn)).toEqual([true, false, false]);
    // The end of a session must drop the confirmed changes, or the next patient would see someone
    // else's check-in.
    TestBed.inject(SessionTokens).forgotten$.next(); // another patient has the same group appointment
    expect(isCheckedIn(weekly)).toBe(false);
    fillStorage({ sub: 'maya', ClientCustomClaim: 7 });
    checkIn(1);
    vi.advanceTimersByTime(80_000);
    expect(isCheckedIn(weekly)).toBe(false);
  });

  it.each([
    [
      'gets the new number, and has left its series',
      1,
      { rid: 8, parentId: 1, parentVersion: 3, recurrencePattern: null },
    ],
    ['keeps yet another number that the practice has given since', 9, { rid: 9 }],
  ])('%s', (_, rid, shown) => {
    // The check-in answers with 8. A list that still says 1 must then show 8, with 1 as the parent
    // and no recurrence. A list that says 9 has a number unknown to the check-in and keeps it.
    checkIn(8);
    expect(load([{ ...weekly, rid }])).toMatchObject([shown]);
  });

  it('keeps the check-in after a payment, though it lacks the number that the payment has given', () => {
    const [appointment] = load([weekly]) as [AppointmentDto];
    expect(service.confirmPayment(appointment, 8, 25, 25)).toBe(8);
    // The check-in runs under 8 while the late list still says 1. `ConfirmedChanges` keeps one
    // shared object under both numbers, so what is added under 8 is found under 1 too.
    const paid = { ...appointment, rid: 8 };
    service.checkInAppointment(paid).subscribe();
    answer('/appointments/8/check-in', { key: 8 });
    expect(load([weekly])).toMatchObject([{ rid: 8, hasPatientCheckedIn: true }]);
  });
});

// At 00:10 in Los Angeles it is 21:10 on the day before in Honolulu, so the list begins with the
// 30th; at 08:00 it is already 05:00 on the 31st there.
it.each([
  ['America/Los_Angeles', '00:10', '2026-08-30'],
  ['America/Los_Angeles', '08:00', '2026-08-31'],
  ['Asia/Ho_Chi_Minh', '08:00', '2026-08-30'], // it is Sunday evening in California
])('in %s the list begins at %s with the day that it may still be elsewhere: %s', (zone, time, day) => {
  vi.stubEnv('TZ', zone);
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`2026-08-31T${time}:00`) });
  service.getAppointments().subscribe();
  answerFlag(cacheIsOn);
  expect(answer('/appointments/patient-portal/maya', {}).params.get('startDate')).toBe(`${day}T00:00:00`);
});

describe.each(['Pacific/Honolulu', 'America/New_York', 'Europe/London', 'Asia/Ho_Chi_Minh'])('days in %s', (zone) => {
  beforeEach(() => vi.stubEnv('TZ', zone));

  // The clocks change on March 8 and November 1 in New York, on March 29 and October 25 in London.
  it.each(['2026-03-07', '2026-03-08', '2026-03-28', '2026-10-25', '2026-10-31', '2026-11-01'])(
    'are counted as the phone shows them: %s',
    (today) => {
      // Ten minutes before midnight, tomorrow's appointment at 00:10 is 20 minutes away and still
      // counts as 1 day. Yesterday's is left out, while today's stays with 0 though it is over.
      // Around a clock change a day has 23 or 25 hours, so dividing by 24 hours could miscount.
      vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${today}T23:50:00`) });
      const days = [0, 1, 2, 7];
      const list = load([-1, ...days].map((day) => appointmentAt(addDays(new Date(`${today}T00:10:00`), day))));
      expect(list.map(({ countdown }) => countdown)).toEqual(days);
    },
  );

  it.each([
    ['', '02:30'],
    ['.000', '02:30'],
    ['Z', '02:30'],
    ['+02:00', '00:30'],
    ['-0500', '07:30'],
  ])('begin and end with appointments in UTC, unless they name a zone: "%s"', (zone, utc) => {
    // 02:30 at +02:00 is 00:30 in UTC, and 02:30 at -0500 is 07:30. Without a zone the text counts
    // as UTC, whatever zone the phone is in.
    const time = `2026-03-08T02:30:00${zone}`;
    const [appointment] = service.parseDataAppointments([appointmentAt(new Date(), { startUtc: time, endUtc: time })]);
    const shown = [appointment?.startUtc, appointment?.endUtc].map((text) => readDate(text).toISOString());
    expect(shown).toEqual([`2026-03-08T${utc}:00.000Z`, `2026-03-08T${utc}:00.000Z`]);
  });

  it('leave an offered time as the practice gave it', () => {
    // In this hour clocks jump in New York.
    const slots = ['', 'Z', '.000Z'].map((ending) => ({
      startDateTime: `2026-03-08T02:30:00${ending}`,
      endDateTime: `2026-03-08T03:20:00${ending}`,
    }));
    service.searchAvailableSlots(search, new Map(), new Map()).subscribe();
    answerFlag({});
    answer('/available-slots', { items: slots });
    const times = service.availableSlots?.map(({ startDateTime, endDateTime }) => [startDateTime, endDateTime]);
    // The ending is cut off and the clock time kept. Read as a local `Date` in New York, 02:30
    // would become 03:30, as that hour is skipped.
    expect(times).toEqual(slots.map(() => ['2026-03-08T02:30:00', '2026-03-08T03:20:00']));
  });
});

describe('free times', () => {
  const slot = {
    startDateTime: '2026-03-08T09:00:00',
    endDateTime: '2026-03-08T09:50:00',
    providerRid: 5,
    facilityRid: 6,
  };
  // The first map names facilities by number, the second providers. The slot's provider 5 is
  // listed but its facility 6 isn't, so `facilityUid` stays undefined.
  const run = () => service.searchAvailableSlots(search, new Map([[7, 'hill']]), new Map([[5, 'lee']])).subscribe();
  const found = [{ ...slot, providerUid: 'lee', facilityUid: undefined }];
  const zone = Intl.DateTimeFormat().resolvedOptions().timeZone;
  const days = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

  it('come from the portal', () => {
    run();
    answerFlag({});
    const { params } = answer('/patients/maya/available-slots', { items: [slot] });
    expect(service.availableSlots).toEqual(found);
    expect(Object.fromEntries(params.keys().map((key) => [key, params.getAll(key)]))).toEqual({
      AppointmentTypeRid: ['4'],
      ProviderUids: ['lee'],
      FacilityUids: ['harbor', 'hill'],
      StartDate: ['2026-03-08'],
      EndDate: ['2026-03-10'],
      DaysOfWeek: days,
      MaxRows: ['50'],
      TimeZoneId: [zone],
    });
  });

  it('come from the scheduler cache', () => {
    run();
    answerFlag(cacheIsOn);
    const { body } = answer('/availability/patient-portal/maya', { availableTimeBlocks: [slot] });
    expect(service.availableSlots).toEqual(found);
    // The same search in another shape: a body with the appointment type as a number, and with
    // other names for days, limit and zone than in the portal's parameters.
    expect(body).toEqual({
      appointmentTypeRid: 4,
      providerUids: ['lee'],
      facilityUids: ['harbor', 'hill'],
      startDate: '2026-03-08',
      endDate: '2026-03-10',
      daysOfTheWeek: days,
      maxResults: 50,
      localTimeZone: zone,
    });
  });
});

describe('what the patient owes', () => {
  it('is what a payment has left of it, though the practice hears of that late', () => {
    vi.useFakeTimers({ now });
    const [paid, beside] = load([a, b]) as [AppointmentDto, AppointmentDto];
    const due = (appointment: AppointmentRecord, amount: number | null, status = 200) => {
      const amounts: unknown[] = [];
      service.getPatientResponsibility(appointment).subscribe(({ patientResponsbility }) => {
        amounts.push(patientResponsbility);
      });
      answer('/appointments/patient-responsibility', { patientResponsbility: amount }, status);
      return amounts[0];
    };
    // 25 were due and 25 are paid, which leaves 0 under the old number and under the new one, 8.
    // `beside` has the same name but another `rid`, so its 25 stand.
    service.confirmPayment(paid, 8, 25, 25);
    expect([due(paid, 25), due({ ...paid, rid: 8 }, 25), due(beside, 25)]).toEqual([0, 0, 25]);
    expect(due({ ...paid, rid: 8 }, null, 404)).toBe(0); // a copy that doesn't know the new number yet
    // 10 and null differ from the 25 that were due before the payment, so they are passed on as
    // they are.
    expect([due(paid, 10), due(paid, null)]).toEqual([10, null]); // the practice has added something since
    service.confirmPayment(paid, null, 30.1, 25);
    // In floating point 30.1 - 25 is 5.100000000000001, so the rest has to be rounded to cents.
    expect(due(paid, 30.1)).toBe(5.1);
    // After 80 seconds the payment is no longer held, and the practice's own answer counts again.
    vi.advanceTimersByTime(80_000);
    expect(due(paid, 30.1)).toBe(30.1);
  });

  const ask = (appointment: object) => {
    service.getPatientResponsibility(appointment as AppointmentRecord).subscribe();
    return answer('/appointments/patient-responsibility', {}).params.toString();
  };

  it('is asked with the fields that are there, and none of our own', () => {
    const [appointment] = service.parseDataAppointments([
      appointmentAt(new Date(0), { copay: 0, isDeleted: false, exceptions: ['x', 'y'], groupId: null, note: 'a+b' }),
    ]);
    // 0 and `false` are sent, while null is left out. Each entry of a list gets its own parameter,
    // and the plus sign is escaped, as a server may read a bare one as a space.
    expect(ask({ ...appointment, patientResponsibility: 3, nationalDrugCode: '9' })).toBe(
      'Copay=0&Exceptions=x&Exceptions=y&IsDeleted=false&Rid=1&Start=start&End=end&Note=a%2Bb',
    );
    // The parameters keep an order of their own, not that of the object's fields.
    expect(ask({ placeOfServiceUid: 'p', documentationStatus: 'd' })).toBe('DocumentationStatus=d&PlaceOfServiceUid=p');
  });
});

describe('the check-in', () => {
  const now = new Date(2026, 2, 10, 12);
  const ended = new Date(2026, 2, 10, 9);
  // Only 12 hours and 5 minutes after `now`, but on another day, which is enough to hide the
  // check-in.
  const tomorrow = new Date(2026, 2, 11, 0, 5);

  it.each<[string, Partial<AppointmentRecord>, Partial<PracticeConfigurationDto>, object]>([
    ['of today', {}, {}, { visible: true, disabled: false, checkedIn: false, allowCheckIn: true }],
    [
      'to be paid first',
      {},
      { requirePaymentForSelfCheckIn: true },
      { visible: true, disabled: true, requirePayment: true },
    ],
    ['done', { hasPatientCheckedIn: true }, {}, { visible: false, disabled: true, checkedIn: true }],
    ['at the desk only', {}, { enableSelfCheckIn: false }, { visible: false, disabled: true, checkedIn: true }],
    ['of tomorrow', appointmentAt(tomorrow), {}, { visible: false, disabled: false }],
    ['of a past one', appointmentAt(ended), {}, { visible: false, disabled: false }],
    [
      'of a canceled one',
      { availability: 'Free' },
      { requirePaymentForSelfCheckIn: true },
      { visible: false, disabled: false, requirePayment: false },
    ],
  ])('%s', (_, appointment, configuration, expected) => {
    vi.useFakeTimers({ now });
    Object.assign(practice, configuration);
    const results: unknown[] = [];
    const [parsed] = service.parseDataAppointments([{ ...appointmentAt(now), ...appointment }]);
    // Unsubscribing at once leaves just what was emitted on subscription, and that must be a
    // single result.
    service
      .getCheckInAvailability(parsed)
      .subscribe((result) => results.push(result))
      .unsubscribe();
    expect(results).toEqual([expect.objectContaining(expected)]);
  });

  it('is over with the appointment, and not for those with limited access', () => {
    vi.useFakeTimers({ now });
    fillStorage({}, [StorageHelper.accessLevelKey, 'LimitedAccess']);
    const results: unknown[] = [];
    service.getCheckInAvailability(service.getParsedAppointment(appointmentAt(now))).subscribe((result) => {
      results.push([result.visible, result.allowCheckIn]);
    });
    // The appointment lasts 50 minutes. One second after its end the check-in is still visible,
    // and one more millisecond takes it away. Limited access shows in `allowCheckIn` from the
    // start, not in `visible`.
    vi.advanceTimersByTime(50 * 60_000 + 1000);
    expect(results).toEqual([[true, false]]);
    vi.advanceTimersByTime(1);
    expect(results).toEqual([
      [true, false],
      [false, false],
    ]);
  });

  it('sends the appointment as the app holds it, and no end for one that has none', () => {
    const endless = { ...a, endUtc: null } as unknown as AppointmentRecord;
    const appointment = service.getParsedAppointment(endless);
    expect(appointment.endUtc).toBeNull();
    service.checkInAppointment(appointment).subscribe();
    const { method, body } = answer('/patients/maya/appointments/1/check-in', { key: 9 });
    expect([method, body]).toEqual(['PUT', appointment]);
  });
});
