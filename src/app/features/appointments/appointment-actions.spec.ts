/*
 * Checks how a patient gets into a visit and its check-in, with the real router and mocks for
 * overlays, device, permissions and sessions. Outcomes are read from two places: `navigateRoot`
 * shows whether the visit was entered, `openModal` whether something was opened over the page.
 * Several tests hold a step open with a Subject or a pending promise, change the situation
 * meanwhile, and then let the step go on.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { EMPTY, firstValueFrom, of, Subject } from 'rxjs';
import type { AppointmentDto } from '../../api/portal/appointment';
import { Overlays } from '../../base/feedback/overlays';
import { CompatibilityChecker } from '../../core/device/compatibility-checker';
import { InactivityWatch } from '../../core/session/inactivity-watch';
import { DevicePermissionService } from '../telehealth/devices/device-permission-service';
import { PatientTelehealthSessionService } from '../telehealth/visits/patient-telehealth-session-service';
import './check-in/check-in-component'; // loaded ahead, so that the first test doesn't wait for it
import { AppointmentActions } from './appointment-actions';

/**
 * Only the fields that these tests need. Without `isTelehealthService` a check-in opens without
 * asking for permissions first.
 */
const appointment = { rid: 5, startUtc: '2026-03-10T10:00:00Z' } as AppointmentDto;

describe('the way into a visit', () => {
  const navigateRoot = vi.fn();
  const openModal = vi.fn();
  const createTelehealthSession = vi.fn(() => of({ id: 'visit' }));
  const validateTelehealthSession = vi.fn();
  const leaveAll = vi.fn(() => Promise.resolve(true));
  let isDeviceSupported: boolean;

  beforeEach(() => {
    vi.clearAllMocks();
    isDeviceSupported = true;
    // Clearing the mocks forgets their calls but not their return values, so answers that a test
    // replaces for good are set again here.
    openModal.mockResolvedValue(undefined);
    validateTelehealthSession.mockReturnValue(of(true));
    // The catch-all route lets the router reach any address without a real page. `presentNotice`
    // shares the mock of `openModal`, so a notice counts as something opened, too.
    TestBed.configureTestingModule({
      providers: [
        provideRouter([{ path: '**', children: [] }]),
        { provide: NavController, useValue: { navigateRoot } },
        { provide: Overlays, useValue: { openModal, presentNotice: openModal, leaveAll } },
        { provide: CompatibilityChecker, useValue: { isDeviceSupported: () => Promise.resolve(isDeviceSupported) } },
        { provide: DevicePermissionService, useValue: { requestAllPermissions: () => Promise.resolve() } },
        { provide: InactivityWatch, useValue: { holdUntil: () => undefined } },
        {
          provide: PatientTelehealthSessionService,
          useValue: { createTelehealthSession, validateTelehealthSession },
        },
      ],
    });
  });

  it('remembers where the patient came from', async () => {
    // The address has to be set before the visit is created, because it is read on entering and
    // handed on as `returnUrl`.
    await TestBed.inject(Router).navigateByUrl('/app/pages/dashboard');
    await TestBed.inject(AppointmentActions).createVisit(appointment);
    const queryParams = { sessionId: 'visit', returnUrl: '/app/pages/dashboard' };
    expect(navigateRoot).toHaveBeenCalledWith('/app/telehealth', { queryParams });
  });

  // Only an answer of exactly `true` lets the patient in. An object is truthy but doesn't pass,
  // and an empty stream is turned into `false` before it is awaited; otherwise it would reject.
  it.each([
    ['who must check in first', of({ rid: 5 })],
    ['who has no video visits', EMPTY],
  ])('is closed to a patient %s', async (_, answer$) => {
    validateTelehealthSession.mockReturnValue(answer$);
    await TestBed.inject(AppointmentActions).openVisit(() => 'visit');
    expect(navigateRoot).not.toHaveBeenCalled();
  });

  it('leads into the visit that the provider has started again while the patient checked in', async () => {
    const [checkedIn, latestId] = [new Subject<boolean>(), vi.fn(() => 'visit')];
    validateTelehealthSession.mockReturnValueOnce(checkedIn);
    const entering = TestBed.inject(AppointmentActions).openVisit(latestId);
    // The phone is prepared asynchronously before the validation. A Subject keeps nothing for late
    // subscribers, so emitting earlier would be lost.
    await vi.waitFor(() => {
      expect(validateTelehealthSession).toHaveBeenCalledOnce();
    });
    // The id changes while "visit" is still being validated. After the answer the loop compares
    // the two ids, finds "new visit", and validates that one before it navigates.
    latestId.mockReturnValue('new visit');
    checkedIn.next(true);
    await entering;
    expect(validateTelehealthSession.mock.calls).toEqual([['visit'], ['new visit']]);
    expect(navigateRoot).toHaveBeenCalledExactlyOnceWith('/app/telehealth', {
      queryParams: expect.objectContaining({ sessionId: 'new visit' }) as object,
    });
  });

  it('waits for what was opened meanwhile, and isn’t taken by a patient who stays there', async () => {
    const chosen = new Subject<boolean>();
    // The first call of `leaveAll` stays pending until `chosen` emits, the second answers `false`
    // at once: the patient keeps an overlay open.
    leaveAll.mockReturnValueOnce(firstValueFrom(chosen)).mockResolvedValueOnce(false);
    const entering = TestBed.inject(AppointmentActions).openVisit(() => 'visit');
    await vi.waitFor(() => {
      expect(leaveAll).toHaveBeenCalledOnce();
    });
    expect(navigateRoot).not.toHaveBeenCalled();
    chosen.next(true);
    await entering;
    expect(navigateRoot).toHaveBeenCalledOnce();
    await TestBed.inject(AppointmentActions).openVisit(() => 'visit');
    // Still the one call from the first entry, as the second stopped at the `false`.
    expect(navigateRoot).toHaveBeenCalledOnce();
  });

  it('opens no visit that this phone can’t show', async () => {
    isDeviceSupported = false;
    await TestBed.inject(AppointmentActions).createVisit(appointment);
    // This one call is the notice about the device. The session must not be created, since
    // preparing the phone comes first.
    expect(openModal).toHaveBeenCalledOnce();
    expect(createTelehealthSession).not.toHaveBeenCalled();
  });

  it('has one check-in for an appointment at a time', async () => {
    const actions = TestBed.inject(AppointmentActions);
    // Only one opening gets this answer. A second modal would resolve with undefined, so equal
    // answers below prove that both callers share one promise.
    openModal.mockResolvedValueOnce({ checkedIn: true });
    // Another `rid` with the same start still has to count as the same appointment, as the `rid`
    // may change with a check-in.
    const paid = { ...appointment, rid: 6 };
    const answers = await Promise.all([actions.openCheckIn(appointment), actions.openCheckIn(paid)]);
    expect(answers).toEqual([{ checkedIn: true }, { checkedIn: true }]);
    expect(openModal).toHaveBeenCalledOnce();
    // The entry is removed once its check-in settles, so the same appointment can open a new one.
    await actions.openCheckIn(appointment);
    expect(openModal).toHaveBeenCalledTimes(2);
  });

  it('opens only the check-in that was tapped last, and none over another page', async () => {
    const actions = TestBed.inject(AppointmentActions);
    const later = { ...appointment, startUtc: '2026-03-10T15:00:00Z' };
    // Both calls enter their names before either gets past loading the component. The name added
    // last is `later`, so the first call gives up without opening anything.
    await Promise.all([actions.openCheckIn(appointment), actions.openCheckIn(later)]);
    const inputs = { appointmentItem: later, isModal: true };
    expect(openModal).toHaveBeenCalledExactlyOnceWith(expect.anything(), inputs, expect.anything());
    const checkIn = actions.openCheckIn(appointment);
    // The page was noted when the check-in was asked for. The address has changed by the time it
    // is compared, so the modal count stays at one.
    await TestBed.inject(Router).navigateByUrl('/app/pages/billing');
    await checkIn;
    expect(openModal).toHaveBeenCalledOnce();
  });

  it('closes a check-in that opens while the patient is on the way into the visit, but not for the payment', async () => {
    const router = TestBed.inject(Router);
    await router.navigateByUrl('/app/pages/dashboard');
    // A promise that never settles keeps the check-in open, and with it the subscription that
    // watches for the page being left. The call below therefore can't be awaited.
    openModal.mockReturnValue(new Promise(() => undefined));
    void TestBed.inject(AppointmentActions).openCheckIn(appointment);
    await vi.waitFor(() => {
      expect(openModal).toHaveBeenCalledOnce();
    });
    // The third argument holds the options, whose signal closes the modal when it aborts.
    const { signal } = openModal.mock.lastCall?.[2] as { signal: AbortSignal };
    await router.navigateByUrl('/app/pages/payment');
    // The payment page is exempt from what counts as leaving. Going on from there to the visit
    // does count, and aborts the signal.
    expect(signal.aborted).toBe(false);
    await router.navigateByUrl('/app/telehealth?sessionId=visit');
    expect(signal.aborted).toBe(true);
  });
});
