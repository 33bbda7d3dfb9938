/*
 * Checks the patient's way through a visit: joining, finding active visits, being let in or sent
 * to the check-in, and leaving. The real service, store and router run against a fake HTTP
 * backend, while sign-in, practice settings and appointments are stubs. These stubs read variables
 * that beforeEach resets, so a test changes `owed` or `practice` before the service asks. Requests
 * stay open until a test answers them, and answering one often triggers the next, so the order of
 * the expectOne calls follows the service's own steps.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { NEVER, of, Subject, throwError } from 'rxjs';
import type { AppointmentDto, AppointmentRecord } from '../../../api/portal/appointment';
import type { PracticeConfigurationDto } from '../../../api/portal/practice-configuration';
import { AppLogger } from '../../../core/logging/app-logger';
import { AuthService } from '../../../core/session/auth-service';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { SessionTokens } from '../../../core/session/session-tokens';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { JwtHelper } from '../../../core/token/jwt-helper';
import { AppointmentService } from '../../appointments/list/appointment-service';
import { buildAppointmentIdentifier } from './build-appointment-identifier';
import { meetingEventSubject } from './meeting-events';
import { PatientTelehealthSessionService } from './patient-telehealth-session-service';
import { TelehealthActions } from './telehealth-actions';
import { initialTelehealthState } from './telehealth-state';
import { TelehealthSelectors, TelehealthStore } from './telehealth-store';

/**
 * Shown by the catch-all route, so that any URL can be navigated to and then read back from the
 * router.
 */
@Component({ template: '' })
class EmptyPage {}

/**
 * The id in the path is the `sub` that beforeEach puts into the storage; the two must stay the
 * same.
 */
const sessions = '//v1/patients/maya/sessions';
/**
 * Rid 7 becomes 'custom-7' in the appointment stub, the id that the check-in URL and `checkedIn`
 * use below.
 */
const appointment = { rid: 7, hasPatientCheckedIn: false } as AppointmentRecord;

let server: HttpTestingController;
let service: PatientTelehealthSessionService;
/**
 * Undefined means that the answer holds no amount, which is not the same as owing 0.
 */
let owed: number | undefined;
let practice: Partial<PracticeConfigurationDto>;
/**
 * Created once for the whole run, like `refresh` and `logOut`: what a test leaves in these mocks
 * is still there in the next one.
 */
const checkedIn = new Subject<string>();
const refresh = vi.fn(() => of(true));
/**
 * Also publishes the signed-out status, so that whoever listens to it reacts as the test runs. It
 * doesn't navigate, so the URL stays where it was.
 */
const logOut = vi.fn(() => {
  TestBed.inject(SessionTokens).loggedInStatus$.next(false);
  return Promise.resolve();
});

// Starts from the strictest case: 25 owed, and the practice wants payment at the self check-in.
// Tests loosen one condition at a time.
beforeEach(() => {
  fillStorage({ sub: 'maya', [JwtHelper.rolesKey]: 'Telehealth' });
  owed = 25;
  practice = { enableSelfCheckIn: true, requirePaymentForSelfCheckIn: true };
  const appointments = {
    checkInSucceededSubject: checkedIn,
    getParsedAppointment: ({ rid }: AppointmentRecord) => ({ appointmentCustomId: `custom-${String(rid)}` }),
    getPatientResponsibility: () => of({ patientResponsbility: owed }),
  };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      provideRouter([{ path: '**', component: EmptyPage }]),
      {
        provide: NavController,
        // Both ways of navigating end in the real router, so tests can judge the result by its
        // URL.
        useFactory: () => ({
          navigateForward: (url: string) => TestBed.inject(Router).navigateByUrl(url),
          navigateRoot: (url: string) => TestBed.inject(Router).navigateByUrl(url),
        }),
      },
      { provide: AppLogger, useValue: { log: () => undefined } },
      { provide: AuthService, useValue: { refresh, logOut } },
      { provide: PracticeConfigService, useValue: { practiceConfigCache$: () => of(practice) } },
      { provide: AppointmentService, useValue: appointments },
    ],
  });
  server = TestBed.inject(HttpTestingController);
  service = TestBed.inject(PatientTelehealthSessionService);
});

// Real timers come back even after a failed test, and verify() fails a test that leaves a request
// unanswered.
afterEach(() => {
  vi.useRealTimers();
  server.verify();
});

describe('joining', () => {
  beforeEach(() => vi.useFakeTimers());

  // Four requests in all: the first and one after each pause. Each pause is checked on both sides,
  // for example nothing after 3999 ms and a request at 4000 ms.
  it('tries again 1, 4 and 9 seconds after a failure, then gives up', () => {
    const failures: unknown[] = [];
    service.joinSession('s1').subscribe({ error: (error: unknown) => failures.push(error) });
    // expectOne takes the request off the open list, so each call can only match a new try.
    const refuse = () => {
      server.expectOne(`${sessions}/s1`).flush(null, { status: 500, statusText: 'refused' });
    };
    refuse();
    for (const seconds of [1, 4, 9]) {
      vi.advanceTimersByTime(seconds * 1000 - 1);
      server.expectNone(`${sessions}/s1`);
      vi.advanceTimersByTime(1);
      refuse();
    }
    // The last refusal isn't reported at once: `retryEvent` waits one more second before it passes
    // the failure on, so the list is still empty here.
    expect(failures).toEqual([]);
    vi.advanceTimersByTime(60_000);
    expect(failures).toHaveLength(1);
  });

  it('keeps the first failure to itself when the second try succeeds', () => {
    const answers: unknown[] = [];
    service.joinSession('s1').subscribe((answer) => answers.push(answer));
    server.expectOne(`${sessions}/s1`).error(new ProgressEvent('lost'));
    vi.advanceTimersByTime(1000);
    server.expectOne(`${sessions}/s1`).flush({ sessionId: 's1' });
    expect(answers).toEqual([{ sessionId: 's1' }]);
  });

  // Three requests follow one another: the creation answers with the id 'a', the PUT gives the
  // room that `roomOf` keeps, and the GET gives the session that the caller receives.
  it('keeps the way into a new visit for that visit alone', () => {
    const created: unknown[] = [];
    service
      .createTelehealthSession({ appointment: { rid: 7, version: 2 } as AppointmentDto, closeCurrentSession: true })
      .subscribe((info) => created.push(info));
    const creation = server.expectOne(sessions);
    expect(creation.request.body).toEqual({
      createSessionRequest: { appointmentRid: 7, isGroup: false, closeOpenSessions: true },
      appointmentIdentifier: { rid: 7, version: 2, schedulerAppointmentType: 'OneTime' },
    });
    creation.flush('a');
    // The PUT and the GET have the same URL, so they are matched by method too.
    server.expectOne({ method: 'PUT', url: `${sessions}/a` }).flush({ sessionId: 'a' });
    server.expectOne({ method: 'GET', url: `${sessions}/a` }).flush({ id: 'a' });
    expect(created).toEqual([{ id: 'a' }]);
    expect([service.roomOf('a'), service.roomOf('b')]).toEqual([{ sessionId: 'a' }, null]);
  });
});

// Of five visits only b remains: a has no start time, c has the server's unset one, d is refused
// with 404 and e lists no participants. One refusal must not cost the patient the whole list.
it('finds only visits whose provider is there, whatever the practice refuses to tell of others', () => {
  const found: unknown[] = [];
  const look = () => service.getActiveSessions(13).subscribe(({ items }) => found.push(items));
  const page = `${sessions}?Active=true&PageNumber=1&PageSize=13`;
  look();
  server.expectOne(page).flush({ items: null });
  look();
  server.expectOne(page).flush({ items: ['a', 'b', 'c', 'd', 'e'].map((id) => ({ id })) });
  for (const [id, startedTime] of [
    ['a', null],
    ['b', '2026-07-01T10:00:00'],
    ['c', '0001-01-01T00:00:00'],
  ]) {
    server.expectOne(`//v1/sessions/${String(id)}/events/all`).flush({ participants: [{ isHost: true, startedTime }] });
  }
  server.expectOne('//v1/sessions/d/events/all').flush(null, { status: 404, statusText: 'gone' });
  server.expectOne('//v1/sessions/e/events/all').flush({ participants: null });
  expect(found).toEqual([[], [{ id: 'b' }]]);
});

// Unlike a 404, a lost connection (0) or a busy server (429) says nothing about the provider, so
// the call fails instead of giving an empty list.
it.each([0, 429])('finds none while it isn’t known whether the provider is there: %i', (status) => {
  // Serves as both next and error handler: one call with an object that has the status proves that
  // no list came before the failure.
  const ended = vi.fn();
  service.getActiveSessions().subscribe({ next: ended, error: ended });
  server.expectOne(`${sessions}?Active=true&PageNumber=1&PageSize=1`).flush({ items: [{ id: 'a' }] });
  server.expectOne('//v1/sessions/a/events/all').error(new ProgressEvent('lost'), { status });
  expect(ended).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ status }));
});

// The first row has a parentId but no exceptionDate: the date decides first, so it is a one-time
// appointment and the parent is left out.
it.each([
  [{ rid: 7, version: 1, parentId: 3 }, { schedulerAppointmentType: 'OneTime' }],
  [
    { rid: 7, version: 1, exceptionDate: '2026-07-01' },
    { schedulerAppointmentType: 'Recurring', exceptionDate: '2026-07-01' },
  ],
  [
    { rid: 7, version: 1, exceptionDate: '2026-07-01', parentId: 3, parentVersion: 2 },
    { schedulerAppointmentType: 'Exception', exceptionDate: '2026-07-01', parentId: 3, parentVersion: 2 },
  ],
])('names the occurrence %o', (given, named) => {
  expect(buildAppointmentIdentifier(given as AppointmentRecord)).toEqual({ rid: 7, version: 1, ...named });
});

describe('asked whether the patient may go in', () => {
  let answers: unknown[];
  // The session is requested twice before the service decides, so both requests need an answer.
  const ask = async (info: Partial<AppointmentRecord> | null = {}) => {
    answers = [];
    service.validateTelehealthSession('s1').subscribe((answer) => answers.push(answer));
    await answerSession(info);
    await answerSession(info);
  };
  // Null stands for a session without an appointment; the default applies only when the argument
  // is left out. waitFor repeats the block until the request exists, as expectOne throws before
  // that.
  const answerSession = (info: Partial<AppointmentRecord> | null = {}) =>
    vi.waitFor(() => {
      const appointmentCheckInInfo = info && { ...appointment, ...info };
      server.expectOne(`${sessions}/s1`).flush({ id: 's1', appointmentCheckInInfo });
    });
  const atCheckIn = () =>
    vi.waitFor(() => {
      expect(TestBed.inject(Router).url).toBe('/app/pages/appointments/checkin/custom-7');
    });

  // Each row removes one reason for the check-in and keeps the others, so each must be enough by
  // itself.
  it.each([
    ['has checked in', { hasPatientCheckedIn: true }, {}, 25],
    ['has no appointment to pay for', null, {}, 25],
    ['owes nothing', {}, {}, 0],
    ['needn’t pay first', {}, { requirePaymentForSelfCheckIn: false }, 25],
    ['can’t check in here', {}, { enableSelfCheckIn: false }, 25],
  ])('says yes to a patient who %s', async (_, info, rules, amount) => {
    Object.assign(practice, rules);
    owed = amount;
    await ask(info);
    expect(answers).toEqual([true]);
  });

  // One cent is enough to be sent there, and so is an unknown amount.
  it.each([0.01, undefined])('sends a patient who owes %s to the check-in, and asks again after it', async (amount) => {
    owed = amount;
    await ask();
    await atCheckIn();
    // Neither the check-in of another appointment nor the step to the payment page may end the
    // wait, so there is still no answer.
    checkedIn.next('another');
    await TestBed.inject(Router).navigateByUrl('/app/pages/payment');
    expect(answers).toEqual([]);
    owed = 0;
    checkedIn.next('custom-7');
    await answerSession();
    expect(answers).toEqual([true]);
  });

  // The "no" is the appointment itself, not false, so callers must compare with true rather than
  // test for truthiness.
  it('says no when the patient leaves the check-in undone, so that the button works again', async () => {
    await ask();
    await atCheckIn();
    await TestBed.inject(Router).navigateByUrl('/app/pages/dashboard');
    expect(answers).toEqual([appointment]);
  });
});

// A patient stays signed in and gets home unless the renewal is answered with false; no answer or
// an error isn't a refusal. A guest is signed out in any case.
it.each([
  [true, 'renewed', of(true), '/app/pages/dashboard', 0],
  [true, 'offline', throwError(() => new Error('offline')), '/app/pages/dashboard', 0],
  [true, 'on a dead connection', NEVER, '/app/pages/dashboard', 0],
  [true, 'refused', of(false), '/app/telehealth', 1],
  [false, 'renewed', of(true), '/app/telehealth', 1],
])('leaves nothing of the visit (patient: %s, tokens: %s)', async (isPatient, _, refreshed$, url, signOuts) => {
  refresh.mockReturnValueOnce(refreshed$);
  logOut.mockClear();
  await TestBed.inject(Router).navigateByUrl('/app/telehealth');
  const store = TestBed.inject(TelehealthStore);
  store.dispatch(TelehealthActions.LEAVE_MEETING());
  vi.useFakeTimers();
  const leaving = service.navigateAwayTelehealthInAppAndResetState(isPatient);
  // In the NEVER row no answer ever comes, so leaving has to go on by itself within these three
  // seconds, or the await below would hang.
  await vi.advanceTimersByTimeAsync(3000);
  await leaving;
  vi.useRealTimers();
  expect(TestBed.inject(Router).url).toBe(url);
  expect(logOut).toHaveBeenCalledTimes(signOuts);
  expect(store.selectSignal(TelehealthSelectors.status)()).toBe('init');
  // Drops a queued answer that a row didn't use, which would otherwise reach a later test.
  refresh.mockReset().mockReturnValue(of(true));
});

// A navigation that is already under way wins over the way home; only if its page fails to load
// does the patient land on the dashboard. Nobody is signed out here, not even the guest.
it.each([
  ['a patient', true, 'opens', '/app/pages/messages'],
  ['a patient', true, 'can’t be opened', '/app/pages/dashboard'],
  ['a guest', false, 'opens', '/app/pages/messages'],
])('lets %s go (signed in: %s) where a link leads, if its page %s', async (_, isPatient, outcome, url) => {
  logOut.mockClear();
  const router = TestBed.inject(Router);
  const code = new Subject<[]>();
  // The new route must come before the catch-all, as the router takes the first match. Its code
  // stays pending until the subject emits, which holds the navigation open.
  router.resetConfig([{ path: 'app/pages/messages', loadChildren: () => code }, ...router.config]);
  await router.navigateByUrl('/app/telehealth');
  // The failed load rejects this navigation; without the catch, Promise.all below would reject as
  // well.
  const opening = router.navigateByUrl('/app/pages/messages').catch(() => false);
  const leaving = service.navigateAwayTelehealthInAppAndResetState(isPatient);
  await new Promise((later) => setTimeout(later, 50)); // by now home would have taken the link's place
  if (outcome === 'opens') code.next([]);
  else code.error(new Error('offline'));
  code.complete();
  await Promise.all([opening, leaving]);
  expect([router.url, logOut.mock.calls.length]).toEqual([url, 0]);
});

it('leads home when the connection that the code of that page needs is back', async () => {
  await TestBed.inject(Router).navigateByUrl('/app/telehealth');
  const isOnline = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  // Only the first call fails; the second reaches the stub and really navigates.
  const navigateRoot = vi.spyOn(TestBed.inject(NavController), 'navigateRoot').mockRejectedValueOnce(new Error('lost'));
  const leaving = service.navigateAwayTelehealthInAppAndResetState(true);
  // The event is sent again on each attempt, as the service may not be listening yet when the
  // first one is fired.
  await vi.waitFor(() => {
    window.dispatchEvent(new Event('online'));
    expect(navigateRoot).toHaveBeenCalledTimes(2);
  });
  await leaving;
  expect(TestBed.inject(Router).url).toBe('/app/pages/dashboard');
  // The navigator outlives the test module, so the browser would seem offline to later tests.
  isOnline.mockRestore();
});

// Fills the store, the session info and the last meeting event first, so that finding them empty
// at the end proves that signing out cleared them.
it('forgets everything about the visits of a patient who signs out', () => {
  const tokens = TestBed.inject(SessionTokens);
  const store = TestBed.inject(TelehealthStore);
  store.dispatch(TelehealthActions.PREPARE_MEETING({ sessionId: 's1', providerName: 'Dr. Lee' }));
  service.getSessionInfo('s1').subscribe();
  server.expectOne(`${sessions}/s1`).flush({ id: 's1' });
  meetingEventSubject.next({ eventName: 'resumeSession' });
  // Only a change to signed out may clear the visit: a repeated true must leave a running one
  // alone.
  tokens.loggedInStatus$.next(true); // as when the token is renewed
  expect(service.sessionInfo$.value).not.toBeNull();
  tokens.forget();
  tokens.loggedInStatus$.next(false);
  expect([service.room$.value, service.sessionInfo$.value, meetingEventSubject.value]).toEqual([null, null, null]);
  expect(store.selectSignal(TelehealthSelectors.state)()).toEqual(initialTelehealthState);
});
