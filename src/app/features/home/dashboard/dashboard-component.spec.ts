import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { of, Subject, throwError } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { AppLogger } from '../../../core/logging/app-logger';
import { JwtHelper } from '../../../core/session/jwt-helper';
import { AccessLevel } from '../../../core/session/persona';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { BillingService } from '../../billing/billing-service';
import { AppointmentService } from '../appointments/appointment-service';
import { AppointmentSteps } from '../appointments/appointment-steps';
import { AutoCheckInService } from '../check-in/auto-check-in-service';
import { AppointmentItemComponent } from '../parts/appointment-item-component';
import { DashboardComponent } from './dashboard-component';

const makePaymentSucceededSubject = new Subject<number>();
const checkInSucceededSubject = new Subject<string>();
const getAppointments = vi.fn();
const getBalances = vi.fn();
const getFacility = vi.fn();
const getProvider = vi.fn();
const autoCheckInIfNeeded = vi.fn(() => Promise.resolve());

const offline = () => throwError(() => new Error('offline'));
const onDays = (...countdowns: number[]) =>
  of(countdowns.map((countdown) => ({ countdown, appointmentCustomId: String(countdown) }) as AppointmentDto));

interface Visitor {
  readonly level?: AccessLevel;
  readonly role?: string;
  readonly practice?: object;
}

function open({ level = AccessLevel.FullAccess, role = 'Billing', practice }: Visitor = {}) {
  const token = `.${btoa(JSON.stringify({ name: '', given_name: 'Maya', [JwtHelper.rolesKey]: role }))}.`;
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
      { provide: AutoCheckInService, useValue: { autoCheckInIfNeeded } },
      { provide: BillingService, useValue: { getBalances } },
      {
        provide: PracticeConfigService,
        useValue: { config$: of(null), practiceConfigCache$: () => of(practiceConfig) },
      },
      {
        provide: StorageHelper,
        useValue: { get: (key: unknown) => of(key === StorageHelper.tokenKey ? token : level) },
      },
      { provide: AppLogger, useValue: { error: vi.fn() } },
    ],
  });
  const providers = [
    { provide: AppointmentSteps, useValue: { follow: () => undefined, setPatientResponsibility: () => undefined } },
  ];
  TestBed.overrideComponent(AppointmentItemComponent, { set: { template: 'day {{ item().countdown }}', providers } });
  const fixture = TestBed.createComponent(DashboardComponent);
  fixture.componentInstance.ionViewWillEnter();
  vi.advanceTimersByTime(200);
  const page = fixture.nativeElement as HTMLElement;
  const read = () => {
    fixture.detectChanges();
    const texts = page.querySelectorAll('ion-card :is(h3, p, ion-button, .amount, .appointment), kpt-load-failed b');
    return [...texts].map(({ textContent }) => textContent.trim().replace('dashboard.', '')).join(' ');
  };
  return { fixture, page, read };
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
  vi.clearAllMocks();
  getAppointments.mockReturnValue(onDays());
  getBalances.mockReturnValue(of({ patientBalance: 0 }));
  getFacility.mockReturnValue(of({}));
  getProvider.mockReturnValue(of({}));
});
afterEach(() => {
  vi.useRealTimers();
});

const nothingPlanned = 'UPCOMMING_APPOINTMENTS NO_UPCOMING_APPOINTMENTS';
const request = 'BOOK_NEXT_SECTION';
const nothingDue = 'BALANCE_DUE NO_BALANCE_DUE';
const forms = 'CLINICAL_FORMS NO_CLINICAL_FORM';

it.each([
  ['the first day that isn’t past', onDays(-1, 0, 3), 'UPCOMMING_APPOINTMENTS day 0 VIEW_ALL'],
  ['no day that is past', onDays(-2, -1), `${nothingPlanned} ${request}`],
  ['that the appointments can’t be had', offline(), 'appointments.LOAD_FAILED'],
])('shows %s', (_, answer, card) => {
  getAppointments.mockReturnValue(answer);
  expect(open().read()).toBe(`${card} ${nothingDue} ${forms}`);
});

it.each([
  ['what is owed', of({ patientBalance: 25.5 }), 'BALANCE_PAST_DUE $25.50'],
  ['what was paid too much', of({ patientBalance: -10 }), 'NO_BALANCE_DUE -$10.00'],
  ['no amount without one', of({}), 'BALANCE_UNKNOWN'],
  ['that the balance can’t be had', offline(), 'BALANCE_UNKNOWN'],
])('shows %s', (_, answer, card) => {
  getBalances.mockReturnValue(answer);
  expect(open().read()).toContain(` BALANCE_DUE ${card} ${forms}`);
});

it.each<[string, Visitor, string[]]>([
  ['limited access', { level: AccessLevel.LimitedAccess }, [nothingPlanned, nothingDue]],
  ['no access', { level: AccessLevel.NA }, [nothingPlanned, nothingDue]],
  ['no right to see bills', { role: 'BillingReports' }, [nothingPlanned, request, forms]],
  ['a practice without balances', { practice: { showBalances: false } }, [nothingPlanned, request, forms]],
  ['a practice without requests', { practice: { hasRequestAppointments: false } }, [nothingPlanned, nothingDue, forms]],
])('shows and asks for what belongs to %s', (_, visitor, parts) => {
  expect(open(visitor).read()).toBe(parts.join(' '));
  expect(getBalances).toHaveBeenCalledTimes(parts.includes(nothingDue) ? 1 : 0);
  expect(getFacility).toHaveBeenCalledTimes(parts.includes(forms) ? 1 : 0);
});

it('says when it can’t load, and tries again', () => {
  getProvider.mockReturnValueOnce(offline());
  const { page, read } = open();
  expect(read()).toBe('LOAD_FAILED');
  page.querySelector<HTMLElement>('kpt-load-failed ion-button')?.click();
  expect(read()).toContain(nothingPlanned);
});

it('loads once for a payment and its check-in, and goes on with what was paid for once', () => {
  const { fixture } = open();
  makePaymentSucceededSubject.next(5);
  checkInSucceededSubject.next('id');
  vi.advanceTimersByTime(200);
  fixture.componentInstance.refreshData();
  expect(autoCheckInIfNeeded.mock.calls).toEqual([null, 5, null].map((rid) => [[], rid]));
});
