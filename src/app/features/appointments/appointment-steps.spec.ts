/*
 * Checks which step AppointmentSteps offers a patient and what taking it does. The service is
 * real, while its look-ups, its actions and the news about visits are stubbed. The local `follow`
 * prepares the three look-ups and starts the service; as the stubs answer synchronously, the step
 * is settled when it returns. Tests then swap an answer for NEVER or an error to see the states
 * between. Within a test each `follow` reaches the same instance, so a second call shows what is
 * kept.
 */
import { TestBed } from '@angular/core/testing';
import { defer, NEVER, type Observable, of, Subject, throwError } from 'rxjs';
import type { AppointmentDto } from '../../api/portal/appointment';
import { FailedAction } from '../../base/errors/errors';
import { AppLogger } from '../../core/logging/app-logger';
import { PatientTelehealthSessionService } from '../telehealth/visits/patient-telehealth-session-service';
import { AppointmentActions, type CheckInResult } from './appointment-actions';
import { AppointmentSteps } from './appointment-steps';
import { type JoinAvailability, JoinAvailabilityService } from './join-availability-service';
import { AppointmentService } from './list/appointment-service';
import type { CheckInAvailability } from './list/check-in-availability';

/**
 * A `countdown` of 0 or less is needed for any step. The service writes `patientResponsibility`
 * onto the object it follows, which can be this very one, so expectations about the amount should
 * spell it out.
 */
const today = { rid: 7, countdown: 0, startUtc: '2026-03-10T10:00:00Z' } as AppointmentDto;
/**
 * `isFreeAvailability` marks a canceled appointment: no new visit, though a running one can still
 * be joined.
 */
const canceled = { ...today, isFreeAvailability: true };
const checkIn = { visible: true, allowCheckIn: true };
const mustPay = { ...checkIn, requirePayment: true };
const none = { visible: false };
const open = { visible: true, disabled: false };
const running = { ...open, telehealthSession: { id: 'visit' } };

describe('what a patient can do about an appointment', () => {
  // Emits when a visit starts or ends, which makes a failed look-up try again at once.
  const visitsChange = new Subject<void>();
  const error = vi.fn();
  const actions = {
    openCheckIn: vi.fn((): Promise<CheckInResult | undefined> => Promise.resolve(undefined)),
    openVisit: vi.fn<AppointmentActions['openVisit']>(() => Promise.resolve()),
    createVisit: vi.fn(() => Promise.resolve()),
    openPayment: vi.fn(() => Promise.resolve(true)),
  };
  const getCheckInAvailability = vi.fn();
  const getJoinAvailability = vi.fn();
  const getPatientResponsibility = vi.fn();

  // `patientResponsbility` is spelled the way AppointmentSteps reads it; with another spelling the
  // amount would come out as 0. Null also counts as 0.
  function follow(
    appointment: AppointmentDto,
    checkInAvailability: Partial<CheckInAvailability>,
    join: object | null = null,
    patientResponsbility: number | null = 0,
  ) {
    // The answers must be set before `steps.follow`, which starts the look-ups immediately.
    getCheckInAvailability.mockReturnValue(of(checkInAvailability));
    getJoinAvailability.mockReturnValue(of(join as JoinAvailability | null));
    getPatientResponsibility.mockReturnValue(of({ patientResponsbility }));
    const steps = TestBed.inject(AppointmentSteps);
    steps.follow(appointment);
    return steps;
  }

  beforeEach(() => {
    // Forgets the recorded calls but keeps the default implementations given above.
    vi.clearAllMocks();
    TestBed.configureTestingModule({
      providers: [
        AppointmentSteps,
        { provide: AppointmentActions, useValue: actions },
        { provide: AppointmentService, useValue: { getCheckInAvailability, getPatientResponsibility } },
        { provide: JoinAvailabilityService, useValue: { getJoinAvailability } },
        { provide: PatientTelehealthSessionService, useValue: { sessionUpdated$: () => visitsChange } },
        { provide: AppLogger, useValue: { error } },
      ],
    });
  });

  afterEach(() => vi.useRealTimers());

  // Columns: title, appointment, check-in availability, join availability, amount due, step. With
  // `mustPay` and 40 due, payment is required and 40 > 0, so the step is MAKE_A_PAYMENT; with null
  // the amount becomes 0 and CHECK_IN follows. A visible check-in hides a visit, even a running
  // one. A `countdown` of 1 means that no appointment is kept, so the step is null whatever the
  // look-ups say.
  it.each([
    ['checks in before joining', today, checkIn, running, 0, 'CHECK_IN'],
    ['pays what is due first', today, mustPay, null, 40, 'MAKE_A_PAYMENT'],
    ['checks in when nothing is due', today, mustPay, null, null, 'CHECK_IN'],
    ['checks in though something is due, if the practice lets it wait', today, checkIn, null, 40, 'CHECK_IN'],
    ['can’t check in for somebody else', today, { ...checkIn, allowCheckIn: false }, open, 0, null],
    ['can pay for somebody else', today, { ...mustPay, allowCheckIn: false }, open, 40, 'MAKE_A_PAYMENT'],
    ['joins after the check-in', today, none, open, 0, 'JOIN'],
    ['joins no visit at the practice', today, none, null, 0, null],
    ['opens no visit of a canceled appointment', canceled, none, open, 0, null],
    ['joins the running visit of a canceled appointment', canceled, none, running, 0, 'JOIN'],
    ['has nothing to do before the day', { ...today, countdown: 1 }, checkIn, open, 0, null],
  ])('%s', (_, appointment, checkInAvailability, join, amount, step) => {
    expect(follow(appointment, checkInAvailability, join, amount).step()).toBe(step);
  });

  // Undefined means "not known yet", null "nothing to do". The join and amount look-ups never
  // answer here. A visible check-in then waits for the amount, and a telehealth appointment for
  // the join availability. The other two rows are null straight away, since neither answer could
  // be expected to bring a step.
  it.each([
    ['a check-in', today, checkIn, undefined],
    ['a visit', { ...today, isTelehealthService: true }, none, undefined],
    ['nothing at the practice', today, none, null],
    ['nothing for people who can’t check in for somebody else', today, { ...checkIn, allowCheckIn: false }, null],
  ])('expects %s before it is known', (_, appointment, checkInAvailability, step) => {
    getCheckInAvailability.mockReturnValue(of(checkInAvailability));
    getJoinAvailability.mockReturnValue(NEVER);
    getPatientResponsibility.mockReturnValue(NEVER);
    const steps = TestBed.inject(AppointmentSteps);
    steps.follow(appointment);
    expect(steps.step()).toBe(step);
  });

  // `taken` lists methods to call between the two look-ups. The first look-up makes the amount
  // known, so the step survives the second one. Going to pay makes it uncertain again, and the
  // step is undefined until the new answer.
  it.each([
    ['stays if nothing was due', 0, 'CHECK_IN', []],
    ['stays if something was due', 40, 'MAKE_A_PAYMENT', []],
    ['goes if the patient has gone to pay, and may have done so', 40, undefined, ['take']],
  ] as const)('while the app asks again what is due, the step %s', async (_, amount, step, taken) => {
    const steps = follow(today, mustPay, null, amount);
    for (const take of taken) await steps[take]();
    getPatientResponsibility.mockReturnValue(NEVER);
    // A copy still counts as the same appointment, so what is known isn't reset.
    steps.follow({ ...today });
    expect(steps.step()).toBe(step);
  });

  it('doesn’t know after a check-in who may join, until the app has asked again', async () => {
    const steps = follow({ ...today, isTelehealthService: true }, checkIn, { ...none, checkedIn: false });
    // The check-in look-up now says `checkedIn: true` while the join answer still says false. That
    // join answer must be older than the check-in, so the step is undefined rather than null.
    getCheckInAvailability.mockReturnValue(of({ ...none, checkedIn: true }));
    await steps.refreshCheckInAvailability();
    expect(steps.step()).toBeUndefined();
    getJoinAvailability.mockReturnValue(of({ ...none, checkedIn: true }));
    await steps.refreshJoinAvailability();
    expect(steps.step()).toBeNull();
  });

  it('joins the visit that is running, otherwise opens it', async () => {
    await follow(today, none, running).take();
    // `openVisit` gets a function that returns the session's id, so the recorded argument has to
    // be called.
    expect(actions.openVisit.mock.lastCall?.[0]()).toBe('visit');
    await follow(today, none, open).take();
    expect(actions.createVisit).toHaveBeenCalledWith(today);
  });

  // First 40 is known, but the fresh answer is 15, and that amount goes to the payment page. The
  // second answer is null, so 0 is due: no second payment opens, the count stays at 1 and the step
  // turns to CHECK_IN.
  it('asks once more what is due before somebody pays: it may be paid at the desk by now', async () => {
    const steps = follow(today, mustPay, null, 40);
    getPatientResponsibility.mockReturnValueOnce(of({ patientResponsbility: 15 }));
    await steps.take();
    expect(actions.openPayment).toHaveBeenCalledExactlyOnceWith({ ...today, patientResponsibility: 15 });
    getPatientResponsibility.mockReturnValueOnce(of({ patientResponsbility: null }));
    await steps.take();
    expect([steps.step(), actions.openPayment.mock.calls.length]).toEqual(['CHECK_IN', 1]);
  });

  it('takes one step at a time; a failure is told, and the step offered again', async () => {
    const tell = vi.fn();
    // A failed step ends up in the global `reportError`, wrapped in a FailedAction, while `take`
    // itself resolves. The stub has to be there before the step fails.
    vi.stubGlobal('reportError', tell);
    const steps = follow(today, none, open);
    actions.createVisit.mockRejectedValueOnce(new Error('no camera'));
    // The second call comes while the first is still running and is dropped, hence one
    // `createVisit` call.
    const [first] = [steps.take(), steps.take()];
    expect([actions.createVisit.mock.calls.length, steps.isDisabled()]).toEqual([1, true]);
    await first;
    vi.unstubAllGlobals();
    expect(tell).toHaveBeenCalledExactlyOnceWith(new FailedAction(new Error('no camera')));
    expect(steps.isDisabled()).toBe(false);
  });

  it('tells the number that the appointment has after the check-in', async () => {
    const steps = follow(today, checkIn);
    const rids: unknown[] = [];
    steps.checkedIn$.subscribe((rid) => rids.push(rid));
    // This check-in ends without a result, so nothing is emitted; the next one reports `rid` 8.
    await steps.take();
    actions.openCheckIn.mockResolvedValueOnce({ checkedIn: true, appointmentRid: 8 });
    await steps.take();
    expect(rids).toEqual([8]);
  });

  it('says that nobody can tell what there is to do, until somebody can', async () => {
    const steps = follow({ ...today, isTelehealthService: true }, none, open);
    getJoinAvailability.mockReturnValue(throwError(() => new Error('offline')));
    await steps.refresh();
    expect([steps.step(), steps.hasFailed()]).toEqual(['JOIN', false]); // a failed look-up leaves the known step
    // Another start time makes it another appointment, so the known step is dropped. With the
    // look-up still failing, the step is undefined, and only then does `hasFailed` become true.
    steps.follow({ ...today, startUtc: '2026-03-10T15:00:00Z', isTelehealthService: true });
    expect([steps.step(), steps.hasFailed()]).toEqual([undefined, true]);
    getJoinAvailability.mockReturnValue(of(open));
    await steps.refresh();
    expect([steps.step(), steps.hasFailed()]).toEqual(['JOIN', false]);
  });

  it('looks again after a failure: when a visit starts, otherwise after half a minute', async () => {
    vi.useFakeTimers();
    const steps = follow(today, none, open);
    // `defer` reads `answer` at each subscription, so a retry of the same observable can get a new
    // result.
    let answer: Observable<object> = throwError(() => new Error('offline'));
    getJoinAvailability.mockReturnValue(defer(() => answer));
    await steps.refresh(); // resolves though the look-up fails
    // Triggers the first retry, which fails as well: two logged errors, and the earlier answer
    // `open` is still kept.
    visitsChange.next();
    expect([steps.joinButtonAvailability(), error.mock.calls.length]).toEqual([open, 2]);
    answer = of(running);
    // The second failure has started a timer of its own; after its 30 seconds the look-up
    // succeeds.
    vi.advanceTimersByTime(30_000);
    expect(steps.joinButtonAvailability()).toEqual(running);
  });
});
