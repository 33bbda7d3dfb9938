/*
 * Renders the dashboard with stubbed services and reads its cards as a single line of text, to be
 * compared with the expected one. `open` prepares the visitor's token, storage and practice,
 * creates the page and returns `read`, which updates the page and collects the text. The stubs are
 * shared by all tests, and `beforeEach` sets the requests back to answers with nothing in them. A
 * test therefore changes just the answer it is about, and has to do so before it calls `open`.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { map, NEVER, of, Subject, throwError } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { AppLogger } from '../../../core/logging/app-logger';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { JwtHelper } from '../../../core/token/jwt-helper';
import { AccessLevel } from '../../../core/token/persona';
import { AppointmentSteps } from '../../appointments/appointment-steps';
import { AutoCheckInService } from '../../appointments/check-in/auto-check-in-service';
import { AppointmentService } from '../../appointments/list/appointment-service';
import { JoinTimingService } from '../../appointments/list/join-timing-service';
import { AppointmentItemComponent } from '../../appointments/parts/appointment-item-component';
import { AppointmentListComponent } from '../../appointments/parts/appointment-list-component';
import { BillingService } from '../../billing/billing-service';
import { ClinicalFormService } from '../../clinical-forms/clinical-form-service';
import { ClinicalFormListComponent } from '../../clinical-forms/parts/clinical-form-list-component';
import { DashboardComponent } from './dashboard-component';

/**
 * The tests send through these what the appointment service would announce: the `rid` that was
 * paid for, and the id that was checked in.
 */
const makePaymentSucceededSubject = new Subject<number>();
const checkInSucceededSubject = new Subject<string>();
const getAppointments = vi.fn();
const getBalances = vi.fn();
const getFacility = vi.fn();
const getProvider = vi.fn();
const getClinicalFormsNeedSignature = vi.fn();
const checkAndEmitFeedbackPrompt = vi.fn();
const autoCheckInIfNeeded = vi.fn(() => Promise.resolve());

/**
 * Fails as soon as it is subscribed to, so the failure needs no waiting.
 */
const offline = () => throwError(() => new Error('offline'));
/**
 * `onDays(-1, 0, 3)` answers with three appointments that have nothing but a countdown. Having no
 * end, they don't count as over for the stubbed `isAppointmentEnded`.
 */
const onDays = (...countdowns: number[]) => of(countdowns.map((countdown) => ({ countdown }) as AppointmentDto));
/**
 * A plain array and no stream, so that a test can put it in front of other appointments.
 */
const canceled = (...countdowns: number[]) =>
  countdowns.map((countdown) => ({ countdown, isFreeAvailability: true }) as AppointmentDto);
/** The first of these forms, as the only one on its page. */
const forms = (...titles: string[]) =>
  of({ items: titles.slice(0, 1).map((title) => ({ title })), totalPages: titles.length });
/**
 * The ends are words and not times: the stubbed `isAppointmentEnded` takes 'past' for over and
 * anything else for still to come.
 */
const today = (...ends: string[]) => of(ends.map((endUtc) => ({ countdown: 0, endUtc }) as AppointmentDto));

interface Visitor {
  readonly level?: AccessLevel;
  readonly role?: string;
  readonly practice?: object;
}

/**
 * Without arguments the visitor has full access and the billing role, at a practice that shows
 * balances and takes requests. A test names only what differs.
 */
function open({ level = AccessLevel.FullAccess, role = 'Billing', practice }: Visitor = {}) {
  const claims = { name: '', given_name: 'Maya', [JwtHelper.rolesKey]: role };
  fillStorage(claims, [StorageHelper.accessLevelKey, level]);
  // `practice` is spread last, so that it can switch off one of the defaults.
  const practiceConfig = { showBalances: true, hasRequestAppointments: true, ...practice };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      {
        provide: AppointmentService,
        useValue: {
          makePaymentSucceededSubject,
          checkInSucceededSubject,
          getAppointments,
          getFacility,
          getProvider,
        },
      },
      {
        provide: JoinTimingService,
        useValue: { isAppointmentEnded: (_: string, end: string) => end === 'past', endsAndNewDay: () => NEVER },
      },
      { provide: AutoCheckInService, useValue: { autoCheckInIfNeeded } },
      {
        provide: ClinicalFormService,
        useValue: { getClinicalFormsNeedSignature, checkAndEmitFeedbackPrompt },
      },
      { provide: BillingService, useValue: { getBalances, paymentEnded$: NEVER } },
      {
        provide: PracticeConfigService,
        useValue: { config$: of(practiceConfig), practiceConfigCache$: () => of(practiceConfig) },
      },
      { provide: AppLogger, useValue: { error: vi.fn() } },
    ],
  });
  const providers = [
    { provide: AppointmentSteps, useValue: { follow: () => undefined, setPatientResponsibility: () => undefined } },
  ];
  TestBed.overrideComponent(AppointmentListComponent, {}); // compiles the list again, with this spec's item component
  // The item shows only its day and its end, such as 'day 0 ahead'. This is how the expected text
  // tells which appointments were chosen, and in which order.
  TestBed.overrideComponent(AppointmentItemComponent, {
    set: { template: 'day {{ item().countdown }} {{ item().endUtc }}', providers },
  });
  TestBed.overrideComponent(ClinicalFormListComponent, {
    set: { template: '@for (form of data(); track form) { <p>{{ form.title }}</p> }' },
  });
  const fixture = TestBed.createComponent(DashboardComponent);
  // No Ionic outlet runs here to call this hook, so the test calls it before the first reading.
  fixture.componentInstance.ionViewWillEnter();
  const page = fixture.nativeElement as HTMLElement;
  // Collects the texts in the order they have on the page. No translations are loaded, so the keys
  // themselves appear. Only the 'dashboard.' prefix is cut off, and a key from elsewhere, such as
  // 'appointments.LOAD_FAILED', stays whole.
  const read = () => {
    fixture.detectChanges();
    const texts = page.querySelectorAll(
      'ion-card :is(h3, p, ion-button, .amount, kpt-appointment-item), kpt-load-failed b',
    );
    return [...texts].map(({ textContent }) => textContent.trim().replace('dashboard.', '')).join(' ');
  };
  return { fixture, page, read };
}

beforeEach(() => {
  // Forgets the recorded calls but keeps the implementations, so `autoCheckInIfNeeded` still
  // returns a promise. The answers that a test has changed are replaced by the lines below.
  vi.clearAllMocks();
  getAppointments.mockReturnValue(onDays());
  getBalances.mockReturnValue(of({ patientBalance: 0 }));
  getClinicalFormsNeedSignature.mockReturnValue(forms());
  getFacility.mockReturnValue(of({}));
  getProvider.mockReturnValue(of({}));
});

const nothingPlanned = 'UPCOMMING_APPOINTMENTS NO_UPCOMING_APPOINTMENTS';
/**
 * Kept apart from `nothingPlanned`, because some visitors see the empty card without this button.
 */
const request = 'BOOK_NEXT_SECTION';
const details = 'VIEW_DETAILS';
const nothingDue = `BALANCE_DUE NO_BALANCE_DUE ${details}`;
const formsCard = 'CLINICAL_FORMS NO_CLINICAL_FORM VIEW_ALL';

// Each row gives the answer for the appointments and the text of the first card. In the row with
// canceled ones the days are 0, 1, 3 and 4: day 0 comes first but was canceled, so day 3, the
// first that takes place, is shown as well.
it.each([
  ['the first day that isn’t past', onDays(-1, 0, 3), 'UPCOMMING_APPOINTMENTS day 0 VIEW_ALL'],
  ['the first of today that isn’t over', today('past', 'past', 'ahead'), 'UPCOMMING_APPOINTMENTS day 0 ahead VIEW_ALL'],
  ['the first of today when all are over', today('past'), 'UPCOMMING_APPOINTMENTS day 0 past VIEW_ALL'],
  [
    'one that was canceled and the next that takes place',
    onDays(3, 4).pipe(map((planned) => [...canceled(0, 1), ...planned])),
    'UPCOMMING_APPOINTMENTS day 0 day 3 VIEW_ALL',
  ],
  ['no day that is past', onDays(-2, -1), `${nothingPlanned} ${request}`],
  ['that the appointments can’t be had', offline(), 'appointments.LOAD_FAILED'],
])('shows %s', (_, answer, card) => {
  getAppointments.mockReturnValue(answer);
  // The whole text is compared, which also proves that the other two cards don't suffer when the
  // appointments fail.
  expect(open().read()).toBe(`${card} ${nothingDue} ${formsCard}`);
});

// A negative balance is a credit: -10 shows no debt, but keeps its amount. An answer without a
// balance reads the same as a failed request.
it.each([
  ['what is owed', of({ patientBalance: 25.5 }), 'BALANCE_PAST_DUE $25.50'],
  ['what was paid too much', of({ patientBalance: -10 }), 'NO_BALANCE_DUE -$10.00'],
  ['no amount without one', of({}), 'BALANCE_UNKNOWN'],
  ['that the balance can’t be had', offline(), 'BALANCE_UNKNOWN'],
])('shows %s', (_, answer, card) => {
  getBalances.mockReturnValue(answer);
  expect(open().read()).toContain(` BALANCE_DUE ${card} ${details} ${formsCard}`);
});

// 'BillingReports' contains the name of the billing role but is another one, so that visitor must
// see no balance.
it.each<[string, Visitor, string[]]>([
  ['limited access', { level: AccessLevel.LimitedAccess }, [nothingPlanned, nothingDue]],
  ['no access', { level: AccessLevel.NA }, [nothingPlanned, nothingDue]],
  ['no right to see bills', { role: 'BillingReports' }, [nothingPlanned, request, formsCard]],
  ['a practice without balances', { practice: { showBalances: false } }, [nothingPlanned, request, formsCard]],
  [
    'a practice without requests',
    { practice: { hasRequestAppointments: false } },
    [nothingPlanned, nothingDue, formsCard],
  ],
])('shows and asks for what belongs to %s', (_, visitor, parts) => {
  expect(open(visitor).read()).toBe(parts.join(' '));
  // The expected cards also tell which requests are expected. Limited access has the balance card
  // but no forms card, which makes one call for balances and none for the facility. In these rows
  // the forms card stands exactly where access is full.
  expect(getBalances).toHaveBeenCalledTimes(parts.includes(nothingDue) ? 1 : 0);
  expect(getFacility).toHaveBeenCalledTimes(parts.includes(formsCard) ? 1 : 0);
});

it.each([
  ['the form that waits', forms('Consent'), 'FILL_CLINICAL_FORM Consent'],
  ['that the forms can’t be had', offline(), 'FORMS_UNKNOWN'],
])('shows %s', (_, answer, card) => {
  getClinicalFormsNeedSignature.mockReturnValue(answer);
  expect(open().read()).toContain(` CLINICAL_FORMS ${card} VIEW_ALL`);
});

it('loads the appointments once more when they couldn’t be had', () => {
  // Only the first request fails; the second gets the empty list from `beforeEach`.
  getAppointments.mockReturnValueOnce(offline());
  const { page, read } = open();
  expect(read()).toContain('LOAD_FAILED');
  page.querySelector<HTMLElement>('kpt-load-failed ion-button')?.click();
  expect(read()).toBe(`${nothingPlanned} ${request} ${nothingDue} ${formsCard}`);
});

it('offers no request while nobody knows whom to ask, and can load the rest again meanwhile', () => {
  getProvider.mockReturnValue(offline());
  const { fixture, read } = open();
  expect(read()).toBe(`${nothingPlanned} ${nothingDue} ${formsCard}`);
  // A part that has failed must count as done, or the page would seem to load forever.
  expect(fixture.componentInstance.isLoading()).toBe(false);
});

it('loads once for a payment and its check-in, and goes on with what was paid for once', () => {
  const { fixture, read } = open();
  read();
  // Both events come before the next reading and must lead to one load together. The three loads
  // are the opening with null, this one with 5, and the later refresh with null again, because the
  // paid `rid` is used up after one load.
  makePaymentSucceededSubject.next(5);
  checkInSucceededSubject.next('id');
  read();
  fixture.componentInstance.refreshData();
  read();
  expect(autoCheckInIfNeeded.mock.calls).toEqual([null, 5, null].map((rid) => [[], rid]));
});
