/*
 * Takes a patient through the check-in, both as a modal and as a page of its own. The helper
 * builds the view around a fake service whose list has new numbers and ids, so the tests also show
 * that the appointment is found again. They cover the time notice, the check-in without payment,
 * the way to the payment and back, and what happens when the view can't find its appointment. The
 * order of navigation and payment events matters, since a hidden modal waits for them.
 */
import { Location } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { type Navigation, provideRouter, Router } from '@angular/router';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { provideTranslateService } from '@ngx-translate/core';
import { of, Subject, throwError } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import type { PracticeConfigurationDto } from '../../../api/portal/practice-configuration';
import { BadRequestError } from '../../../base/errors/errors';
import { ToastService } from '../../../base/feedback/toast-service';
import { AppLogger } from '../../../core/logging/app-logger';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { AppointmentService } from '../list/appointment-service';
import { JoinTimingService } from '../list/join-timing-service';
import { CheckInComponent } from './check-in-component';

const dashboard = '/app/pages/dashboard';
const startUtc = '2026-03-02T10:00:00Z';
const today = { rid: 5, appointmentCustomId: 'id', startUtc } as AppointmentDto;

/**
 * Made anew before each test, so no subscription or changed answer reaches the next one.
 */
let appointments: ReturnType<typeof newAppointments>;

/** A fake service whose list was loaded again after the check-in opened. */
function newAppointments() {
  // The same start as the appointment that was opened, but another id, as after a new load.
  const listed = { ...today, appointmentCustomId: 'new-id' };
  return {
    makePaymentSucceededSubject: new Subject<number>(),
    checkInSucceededSubject: new Subject<string>(),
    // Finds nothing under any id, which leaves the page to what the navigation handed over.
    getAppointmentDetail: () => undefined as AppointmentDto | undefined,
    getParsedAppointment: () => listed,
    // Of these two, the one with rid 6 has the start of the opened appointment, which had rid 5.
    // The one with rid 4 is a week later and must not be taken.
    getAppointments: () =>
      of([
        { ...listed, rid: 4, startUtc: '2026-03-09T10:00:00Z' },
        { ...listed, rid: 6 },
      ]),
    getPatientResponsibility: vi.fn(() => of<object>({ patientResponsbility: 25 })),
    checkInAppointment: vi.fn(() => of({ key: 7 })),
  };
}

function open(practice: Partial<PracticeConfigurationDto> = {}, isModal = true, handedOver?: AppointmentDto) {
  // A real element, because the tests read its classes. Its dismiss is a spy, so closing is
  // recorded without an overlay.
  const modal = Object.assign(document.createElement('ion-modal'), { dismiss: vi.fn() });
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', children: [] }]),
      provideTranslateService(),
      { provide: AppointmentService, useValue: appointments },
      { provide: JoinTimingService, useValue: {} },
      { provide: PracticeConfigService, useValue: { practiceConfigCache$: () => of(practice) } },
      { provide: AppLogger, useValue: { error: vi.fn() } },
      { provide: ToastService, useValue: { success: vi.fn() } },
      ...(isModal ? [{ provide: IonModalToken, useValue: modal }] : []),
    ],
  });
  const navigation = handedOver && ({ extras: { info: handedOver } } as Navigation);
  // Has to be in place before the component is created, because outside a navigation the router
  // has no current one to read.
  if (navigation) vi.spyOn(TestBed.inject(Router), 'currentNavigation').mockReturnValue(navigation);
  const fixture = TestBed.createComponent(CheckInComponent);
  // A copy, so that nothing written to the item can change the constant shared by the tests.
  if (isModal) fixture.componentRef.setInput('appointmentItem', { ...today });
  fixture.componentRef.setInput('isModal', isModal);
  fixture.detectChanges();
  const page = fixture.nativeElement as HTMLElement;
  const checkIn = () => page.querySelector<HTMLElement>('ion-footer ion-button')?.click();
  return { modal, page, checkIn, router: TestBed.inject(Router) };
}

beforeEach(() => (appointments = newAppointments()));
afterEach(() => {
  vi.useRealTimers();
  // The body outlives a test, so a class left on it would carry over to the next.
  document.body.classList.remove('backdrop-no-scroll');
});

// The start is 10:00:00. The limits, 15 minutes before and after it, still count as on time, and
// one second beyond either brings the notice.
it.each([
  ['09:44:59', 'EARLY'],
  ['09:45:00', undefined],
  ['10:15:00', undefined],
  ['10:15:01', 'LATE'],
])('warns at %s: %s', (time, expected) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`2026-03-02T${time}Z`) });
  const { page } = open();
  // Without a notice both sides are undefined: the query finds no element, and expected stays as
  // it is.
  expect(page.querySelector('.notice b')?.textContent).toBe(expected && `checkin.CHECK_IN_STT_${expected}_MESSAGE`);
});

/**
 * With both settings and an amount of 25, the patient has to pay first. Each row below takes away
 * one of the three.
 */
const paidFirst = { requirePaymentForSelfCheckIn: true, hasAutoCC: true };

it.each([
  ['whose practice takes no payments by itself', { ...paidFirst, hasAutoCC: false }, 25],
  ['whose practice lets them in without', { ...paidFirst, requirePaymentForSelfCheckIn: false }, 25],
  ['who owes nothing', paidFirst, 0],
  ['whose amount is missing', paidFirst, undefined],
])('checks in a patient %s at once', (_, practice, patientResponsbility) => {
  // Replaces the amount of 25. A missing one counts like 0, so nobody is sent to pay an unknown
  // sum.
  appointments.getPatientResponsibility.mockReturnValue(of({ patientResponsbility }));
  const { modal, checkIn } = open(practice);
  checkIn();
  // The 7 is the key that the check-in returned, not the rid 5 with which the view was opened.
  expect(modal.dismiss).toHaveBeenCalledExactlyOnceWith({ checkedIn: true, appointmentRid: 7 });
});

describe('a patient who pays first', () => {
  async function goToPayment() {
    const view = open(paidFirst);
    // Gives the patient a page to come back to, since the view compares later addresses with where
    // it was opened.
    await view.router.navigateByUrl(dashboard);
    view.checkIn();
    // The modal is hidden rather than dismissed, and not until the navigation is under way, so
    // this has to wait.
    await vi.waitFor(() => {
      expect(view.modal.classList).toContain('overlay-hidden');
    });
    return view;
  }

  it('finds the view again on the way back, which goes on by itself once', async () => {
    const { modal, router } = await goToPayment();
    // The history state carries the amount and the id to the payment page, and the navigation's
    // info carries the appointment.
    expect(TestBed.inject(Location).getState()).toMatchObject({
      patientResponsibility: 25,
      appointmentAcceptPayment: true,
      appointmentCustomId: 'id',
      isPaywallProcess: true,
    });
    expect(router.lastSuccessfulNavigation()?.extras.info).toMatchObject({ appointmentCustomId: 'id' });
    expect(appointments.checkInAppointment).not.toHaveBeenCalled();

    // Coming back to the page under the modal shows it again.
    await router.navigateByUrl(dashboard);
    expect(modal.classList).not.toContain('overlay-hidden');
    const checkedIn: string[] = [];
    appointments.checkInSucceededSubject.subscribe((id) => checkedIn.push(id));
    // After the payment nothing is owed, otherwise the check-in would lead to the payment once
    // more.
    appointments.getPatientResponsibility.mockReturnValue(of({ patientResponsbility: 0 }));
    appointments.makePaymentSucceededSubject.next(6);
    // A second report of the same payment must not check the patient in twice.
    appointments.makePaymentSucceededSubject.next(6);
    expect(appointments.checkInAppointment).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ rid: 6 }));
    // Listeners get the id with which the view was opened, although the new list has 'new-id'.
    expect(checkedIn).toEqual(['id']);
  });

  it('can try again when the check-in fails after the payment', async () => {
    const { page, checkIn } = await goToPayment();
    // Fails the next reading of the amount alone, which comes after the payment and before the
    // check-in is sent.
    appointments.getPatientResponsibility.mockReturnValueOnce(
      throwError(() => new BadRequestError({ error: 'Please see the front desk.' })),
    );
    appointments.makePaymentSucceededSubject.next(6);
    await vi.waitFor(() => {
      expect(page.querySelector('[role=alert] b')?.textContent).toBe('checkin.NOT_CHECKED_IN_YET');
    });
    expect(page.querySelector('[role=alert] p')?.textContent).toBe('Please see the front desk.');
    // An answer without an amount lets the patient through, so the same button now completes the
    // check-in under the new rid.
    appointments.getPatientResponsibility.mockReturnValue(of({}));
    checkIn();
    expect(appointments.checkInAppointment).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ rid: 6 }));
  });

  it('sees no more of it elsewhere', async () => {
    const { modal, router } = await goToPayment();
    await router.navigateByUrl('/app/pages/billing');
    expect(modal.classList).toContain('overlay-hidden');
    // Going to another page than the one below gives up the check-in. The modal closes while still
    // hidden, so it doesn't appear over billing.
    expect(modal.dismiss).toHaveBeenCalledExactlyOnceWith({ checkedIn: false });
  });
});

it('stays although the list was read again on the way to its page', () => {
  // The service knows no appointment under the address, so the one handed over with the navigation
  // is all the page has.
  const { page } = open({}, false, today);
  expect(page.querySelector('h1')?.textContent).toBe('checkin.CHECK_IN_QUESTION');
});

it('leaves a page whose address is of an older list', async () => {
  // Nothing is handed over here and the lookup returns undefined, so the page goes to the list
  // instead of staying empty.
  const { router } = open({}, false);
  await vi.waitFor(() => {
    expect(router.url).toBe('/app/pages/appointments');
  });
});
