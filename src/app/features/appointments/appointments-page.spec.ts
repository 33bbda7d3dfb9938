/*
 * Runs the appointments page with fake services and reads the drawn result as one line of text.
 * The helper opens the page on a list described by day counts and returns the fixture with a
 * function that redraws and reads it. The tests then change what the shared spies return, or send
 * a payment or a change, before they read again. They cover the sections, the request button, the
 * check-in after a payment, and loads that fail.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { defer, delay, NEVER, type Observable, of, Subject, throwError } from 'rxjs';
import type { AppointmentDto } from '../../api/portal/appointment';
import { AppLogger } from '../../core/logging/app-logger';
import { RecentChanges } from '../../core/requests/recent-changes';
import { PracticeConfigService } from '../../core/session/practice-config-service';
import { fillStorage } from '../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../core/storage/storage-helper';
import { AccessLevel } from '../../core/token/persona';
import { AppointmentSteps } from './appointment-steps';
import { AppointmentsPage } from './appointments-page';
import { AutoCheckInService } from './check-in/auto-check-in-service';
import { AppointmentService } from './list/appointment-service';
import { JoinTimingService } from './list/join-timing-service';
import { AppointmentItemComponent } from './parts/appointment-item-component';
import { AppointmentListComponent } from './parts/appointment-list-component';

/**
 * Shared by the whole file and handed to the page through the fake service, so that a test can
 * report a payment by its rid.
 */
const makePaymentSucceededSubject = new Subject<number>();
const getAppointments = vi.fn();
const autoCheckInIfNeeded = vi.fn(() => Promise.resolve());
const follow = vi.fn();

/** Opens the page with an appointment on each of these days, counted from today. */
function open(countdowns: readonly number[], more: { level?: AccessLevel; provider?: object | null } = {}) {
  // The defaults replace undefined but not null, so { provider: null } really opens the page
  // without a provider.
  const { level = AccessLevel.FullAccess, provider = {} } = more;
  fillStorage({}, [StorageHelper.accessLevelKey, level]);
  getAppointments.mockReturnValue(
    of(
      countdowns.map((countdown, at) => {
        // The index serves as the hour, the rid and the id, so two appointments on one day still
        // differ: [0, 0] gives 10 March at 0:00 with rid 0 and at 1:00 with rid 1.
        const startUtc = new Date(2026, 2, 10 + countdown, at).toISOString();
        return { countdown, rid: at, appointmentCustomId: String(at), startUtc } as AppointmentDto;
      }),
    ),
  );
  const appointments = {
    makePaymentSucceededSubject,
    checkInSucceededSubject: new Subject(),
    getAppointments,
    maxLengthForAppointments: 13,
    getProvider: () => of(provider),
    getFacility: () => of({}),
  };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      { provide: AppointmentService, useValue: appointments },
      { provide: AutoCheckInService, useValue: { autoCheckInIfNeeded } },
      {
        provide: PracticeConfigService,
        useValue: { practiceConfigCache$: () => of({ hasRequestAppointments: true }) },
      },
      { provide: JoinTimingService, useValue: { initialize: () => of(true), endsAndNewDay: () => NEVER } },
      { provide: AppLogger, useValue: { error: vi.fn() } },
    ],
  });
  // These go on the item component itself, since a component's own providers win over those of the
  // test module.
  const providers = [{ provide: AppointmentSteps, useValue: { follow, setPatientResponsibility: () => undefined } }];
  TestBed.overrideComponent(AppointmentListComponent, {}); // compiles the list again, with this spec's item component
  TestBed.overrideComponent(AppointmentItemComponent, { set: { template: '{{ item().countdown }}', providers } });
  const fixture = TestBed.createComponent(AppointmentsPage);
  // No Ionic outlet surrounds the page here, so the hook that announces it as shown has to be
  // called by hand.
  fixture.componentInstance.ionViewWillEnter();
  const read = () => {
    fixture.detectChanges();
    const parts = (fixture.nativeElement as HTMLElement).querySelectorAll(
      'ion-button, h2, kpt-appointment-item, .blank, b',
    );
    // Without translations the pipe shows the keys, so a heading reads as TODAY once its prefix is
    // cut. An item reads as its countdown, because its template was replaced above.
    return [...parts].map(({ textContent }) => textContent.trim().replace('appointments.', '')).join(' ');
  };
  return { fixture, read };
}

// Forgets the recorded calls of the shared spies but keeps what they do, so autoCheckInIfNeeded
// still returns a promise.
beforeEach(() => vi.clearAllMocks());

it.each([
  [[0, 0, 1, 7], 'TODAY 0 0 SCHEDULED 1 7'],
  [[1, 2, 7], 'YOUR_NEXT_APPOINTMENT 1 SCHEDULED 2 7'],
  [[1], 'YOUR_NEXT_APPOINTMENT 1 SCHEDULED NO_APPOINTMENT'],
  [[-1, 3, 4], 'YOUR_NEXT_APPOINTMENT 3 SCHEDULED 4'],
  [[], 'SCHEDULED NO_APPOINTMENT'],
])('sorts the days %j', async (countdowns, sections) => {
  // Polls because the schedule is drawn in a later task than the rest. The page is opened once,
  // and each attempt draws and reads it again.
  await expect.poll(open(countdowns).read).toBe(`REQUEST_APPOINTMENT ${sections}`);
});

it.each([{ level: AccessLevel.LimitedAccess }, { level: AccessLevel.NA }, { provider: null }])(
  'offers no request to %j',
  (more) => {
    expect(open([], more).read()).not.toContain('REQUEST_APPOINTMENT');
  },
);

it('goes on with the check-in to what has just been paid for, once', () => {
  const { fixture, read } = open([0]);
  read();
  makePaymentSucceededSubject.next(5);
  read();
  fixture.componentInstance.refreshData();
  read();
  // One call for each list that arrives: the first load, the one after the payment, and the
  // refresh. The 5 must be gone by the third, or a refresh would open the check-in again. No
  // listed appointment has that rid, as the spy just records what it is given.
  expect(autoCheckInIfNeeded.mock.calls).toEqual([null, 5, null].map((rid) => [[expect.anything()], rid]));
});

it('wakes the buttons of a page that is shown again even when its list can’t be had', () => {
  const { fixture, read } = open([0]);
  read();
  fixture.componentInstance.ionViewDidLeave();
  read();
  // Drops the calls from the first showing, so that the count below covers the return alone.
  follow.mockClear();
  // Has to be set before the page is entered, because entering starts the load that should fail.
  getAppointments.mockReturnValueOnce(throwError(() => new Error('offline')));
  fixture.componentInstance.ionViewWillEnter();
  expect(read()).toContain('LOAD_FAILED');
  // The failed load has not taken away the appointment with rid 0, whose steps are followed again.
  expect(follow).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ rid: 0 }));
});

it('looks again after a change: not while the list still loads, and a look that fails leaves it', async () => {
  vi.useFakeTimers();
  const { fixture, read } = open([0]);
  const list$ = getAppointments() as Observable<AppointmentDto[]>;
  const ask = vi.fn(() => list$.pipe(delay(3000)));
  // defer runs ask at each subscription, so ask counts real loads even if the observable is
  // fetched once and subscribed to again.
  getAppointments.mockReturnValue(defer(ask));
  fixture.componentInstance.refreshData();
  read();
  // The change comes while the refresh is still under way, which takes 3000 ms.
  TestBed.inject(RecentChanges).noteChange();
  await vi.advanceTimersByTimeAsync(3000);
  // Still one load at this point: the change has waited for the running one instead of starting a
  // second beside it.
  expect(ask).toHaveBeenCalledOnce();
  ask.mockReturnValue(throwError(() => new Error('offline')));
  await vi.advanceTimersByTimeAsync(2000);
  // The second look has been made and has failed. The user did not ask for it, so the list stays
  // and no error appears.
  expect(ask).toHaveBeenCalledTimes(2);
  expect(read()).toContain('TODAY 0');
  expect(read()).not.toContain('LOAD_FAILED');
  vi.useRealTimers();
});

it('says when the list can’t be had, and tries again', () => {
  const { fixture, read } = open([0]);
  // Fails one load only. The retry gets the list that the helper set as the lasting answer.
  getAppointments.mockReturnValueOnce(throwError(() => new Error('offline')));
  fixture.componentInstance.refreshData();
  expect(read()).toContain('LOAD_FAILED');
  (fixture.nativeElement as HTMLElement).querySelector<HTMLElement>('kpt-load-failed ion-button')?.click();
  expect(read()).toContain('TODAY 0');
});
