/*
 * Checks what AppointmentDetailPage shows and does on entry, after a check-in and after a payment.
 * `open` builds the page around a stubbed AppointmentSteps, enters it by hand and returns that
 * stub, so a test can set its signals or emit on its subjects and then look at `follow`,
 * `openCheckIn` or the footer text. The mocks at the top are shared by the tests, which is why a
 * test that needs another answer sets it with a `Once` variant.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap, type Navigation, provideRouter, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { NEVER, of, Subject, throwError } from 'rxjs';
import type { AppointmentDto } from '../../api/portal/appointment';
import { LeaveRef } from '../../base/helpers/leave-ref';
import { PracticeConfigService } from '../../core/session/practice-config-service';
import { AppointmentDetailPage } from './appointment-detail-page';
import { type AppointmentStep, AppointmentSteps } from './appointment-steps';
import type { JoinAvailability } from './join-availability-service';
import { AppointmentService } from './list/appointment-service';
import { JoinTimingService } from './list/join-timing-service';
import { AppointmentItemComponent } from './parts/appointment-item-component';

const startUtc = '2026-03-10T10:00:00Z';
const shown = { rid: 5, appointmentCustomId: 'id', countdown: 0, startUtc } as AppointmentDto;
const navigateBack = vi.fn();
const makePaymentSucceededSubject = new Subject<number>();
/**
 * What the page finds when it reads again. The entry with `rid` 5 has moved a week on, while the
 * one with `rid` 6 still has the start time of `shown`. Both carry a new `appointmentCustomId`, so
 * neither can be found by the address any more.
 */
const getAppointments = vi.fn(() =>
  of([
    { ...shown, appointmentCustomId: 'new-5', startUtc: '2026-03-17T10:00:00Z' },
    { ...shown, appointmentCustomId: 'new-6', rid: 6 },
  ]),
);
const joinTiming = {
  preSessionWaitingRoomDuration: 5,
  endsAndNewDay: () => NEVER,
  isAppointmentAbleToJoin: vi.fn(() => false),
};

/**
 * `listed` is what the list holds, found only if its `appointmentCustomId` is "id", the one in the
 * address. `tapped` comes along with the navigation, as the fallback when the list has no match.
 */
function open(listed: AppointmentDto | undefined, tapped?: AppointmentDto) {
  const steps = {
    step: signal<AppointmentStep | null>(null),
    paymentReason: () => 'checkin.MAKE_A_PAYMENT_BEFORE_CHECK_IN',
    checkInAvailability: signal(null),
    joinButtonAvailability: signal<Partial<JoinAvailability> | null>(null),
    hasFailed: signal(false),
    isDisabled: signal(false),
    isBusy: signal(false),
    checkedIn$: new Subject<number | undefined>(),
    follow: vi.fn(),
    setPatientResponsibility: () => undefined,
    openCheckIn: vi.fn(() => Promise.resolve()),
  };
  const appointments = {
    makePaymentSucceededSubject,
    getAppointmentDetail: (id: string) => (id === listed?.appointmentCustomId ? listed : undefined),
    getAppointments,
    getCheckInAvailability: () => of({ visible: true, allowCheckIn: true }),
  };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: { snapshot: { paramMap: convertToParamMap({ id: 'id' }) } } },
      { provide: AppointmentService, useValue: appointments },
      { provide: PracticeConfigService, useValue: { config$: of(null) } },
      { provide: NavController, useValue: { navigateBack } },
      { provide: JoinTimingService, useValue: joinTiming },
    ],
  });
  const providers = [LeaveRef, { provide: AppointmentSteps, useValue: steps }];
  // Replaces the page's own providers. AppointmentSteps is provided by the component, so a stub in
  // the testing module alone would be shadowed by the real one.
  TestBed.overrideComponent(AppointmentDetailPage, { set: { providers } });
  TestBed.overrideComponent(AppointmentItemComponent, { set: { template: '', providers } });
  const navigation = { extras: { info: tapped } } as Navigation;
  // Must be in place before the component is created, because the page reads the current
  // navigation while its fields are initialized.
  vi.spyOn(TestBed.inject(Router), 'currentNavigation').mockReturnValue(navigation);
  const fixture = TestBed.createComponent(AppointmentDetailPage);
  fixture.componentInstance.ionViewWillEnter();
  // Renders first, so that signals set after `open` count. Undefined means that the footer has no
  // paragraph at all.
  const hint = () => {
    fixture.detectChanges();
    return (fixture.nativeElement as HTMLElement).querySelector('ion-footer p')?.textContent;
  };
  return { steps, hint };
}

it('shows what was tapped although the list was read again meanwhile', () => {
  const { steps } = open({ ...shown, appointmentCustomId: 'newer' }, shown);
  expect(steps.follow).toHaveBeenCalledExactlyOnceWith(shown);
});

it('leads back when the list no longer has the appointment', () => {
  open({ ...shown, appointmentCustomId: 'newer' });
  expect(navigateBack).toHaveBeenCalledWith('/app/pages/appointments', { replaceUrl: true });
});

// Columns: the expected key without its prefix, or undefined for no text; the step; the join
// availability; changes to the appointment. Without a dictionary the translate pipe returns the
// key itself, so keys are compared. The fourth and fifth rows differ only in
// `hasPatientCheckedIn`, which decides between thanking and "later".
it.each<[string | undefined, AppointmentStep | null, Partial<JoinAvailability> | null, Partial<AppointmentDto>?]>([
  ['MAKE_A_PAYMENT_BEFORE_CHECK_IN', 'MAKE_A_PAYMENT', { checkedIn: false }],
  ['CHECK_IN_NOW', 'CHECK_IN', { checkedIn: false }],
  ['YOU_CAN_JOIN_NOW', 'JOIN', { visible: true, telehealthSession: {} as never }],
  ['THANK_YOU_FOR_CHECK_IN', 'JOIN', { visible: true, disabled: true, checkedIn: true }, { hasPatientCheckedIn: true }],
  ['JOIN_LATER', 'JOIN', { visible: true, disabled: true, checkedIn: true }], // the practice has no check-in
  [undefined, 'JOIN', { visible: true, disabled: false, checkedIn: true }],
  [undefined, 'CHECK_IN', null],
  [undefined, null, { checkedIn: false, isPassedEndTime: true }],
])('says %s for %s', (text, step, join, appointment) => {
  const { steps, hint } = open({ ...shown, ...appointment });
  steps.step.set(step);
  steps.joinButtonAvailability.set(join);
  expect(hint()).toBe(text && `checkin.${text}`);
});

it('promises no visit for a time that has come already', () => {
  // Answers once, so later tests get false again. The answer isn't used up inside `open`, because
  // the page's message stops early while the join availability is null.
  joinTiming.isAppointmentAbleToJoin.mockReturnValueOnce(true);
  const { steps, hint } = open(shown);
  steps.step.set('CHECK_IN');
  steps.joinButtonAvailability.set({ checkedIn: false });
  expect(hint()).toBe('checkin.CHECK_IN_TO_JOIN');
});

// After the check-in the appointment is found again as `rid` 6, but it is followed with its old
// `appointmentCustomId` "id" rather than "new-6".
it('keeps its address when the appointment gets another number', () => {
  const { steps } = open(shown);
  steps.checkedIn$.next(6);
  expect(steps.follow).toHaveBeenLastCalledWith({ ...shown, rid: 6 });
});

it('goes on with the check-in after the payment', async () => {
  const { steps } = open(shown);
  makePaymentSucceededSubject.next(5);
  // The page awaits the check-in availability before it opens the check-in, so the call comes
  // after `next` has returned.
  await vi.waitFor(() => {
    expect(steps.openCheckIn).toHaveBeenCalledOnce();
  });
});

it.each(['check-in', 'payment'])('shows what a %s has changed though the connection drops right after it', (what) => {
  vi.useFakeTimers();
  const { steps } = open(shown);
  // The page watches its appointment through `toObservable`, which emits from an effect. Before
  // effects have run, nothing would listen for the second attempt.
  TestBed.tick(); // starts the page's effects
  // Fails the first read only; the next one gets the usual list with `rid` 6.
  getAppointments.mockReturnValueOnce(throwError(() => new Error('No connection')));
  if (what === 'payment') makePaymentSucceededSubject.next(6);
  else steps.checkedIn$.next(6);
  // Far less than the page's 30-second retry, so the second read must come from the change noted
  // after the failure.
  vi.advanceTimersByTime(2000);
  expect(steps.follow).toHaveBeenLastCalledWith({ ...shown, rid: 6 });
  vi.useRealTimers();
});
