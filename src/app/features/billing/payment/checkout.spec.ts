/*
 * Runs Checkout against a fake HTTP backend and checks which notice the patient sees last, how
 * often money is asked for and what findSame knows afterwards. The stubbed overlays record each
 * notice and confirm it at once, so a payment runs through without a user. The helper pay()
 * answers the requests as they appear and lets one of them fail. Tests then read `notices` and
 * `told`, which are shared and therefore emptied before each test.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { firstValueFrom, of } from 'rxjs';
import type { CardOnFile } from '../../../api/portal/card';
import { FailedAction, TitledError } from '../../../base/errors/errors';
import { Overlays } from '../../../base/feedback/overlays';
import { AppLogger } from '../../../core/logging/app-logger';
import { LeadInterceptor } from '../../../core/pipeline/lead-interceptor';
import { UnauthorizedInterceptor } from '../../../core/pipeline/unauthorized-interceptor';
import { withInterceptorClasses } from '../../../core/pipeline/with-interceptor-classes';
import { SessionLoader } from '../../../core/session/session-loader';
import { SessionTokens } from '../../../core/session/session-tokens';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { Checkout } from './checkout';
import { PaymentCompletionComponent } from './payment-completion-component';
import { PaymentConfirmationComponent } from './payment-confirmation-component';
import { PaymentUnansweredComponent } from './payment-unanswered-component';

/**
 * Has no billing details and so no email: Checkout would otherwise announce a mailed receipt
 * through a method that the stubbed overlays lack.
 */
const card: CardOnFile = {
  id: 'c1',
  label: 'Blue card',
  token: 't',
  expirationDate: '0427',
  last4Digits: '0042',
  includeInPortal: true,
  selectedForAutoCopayPlan: false,
};
const opened = '2026-03-02T10:00:00Z';
const receipt = { rid: 9, timeRecordAdded: opened, amount: 45.5, autoPayLast4CCNumber: '0042' };
/**
 * Keyed by the text that pay() builds from method and URL; a call not listed here is answered with
 * null. The approval code occurs only in the receipt's answer, so its absence in a notice shows
 * that the receipt couldn't be read.
 */
const answers: Readonly<Record<string, object>> = {
  'PUT payment-cards': {},
  'POST payments': { rid: 9, appointmentRid: null },
  'GET payment-receipts/9': { ...receipt, autoPayAuthorizationCode: 'A1' },
};

let notices: [Type<unknown>, Record<string, unknown>][];
/**
 * Takes the place of the global reportError, so that tests can look at the failure reported last.
 */
const told = vi.fn();

beforeEach(() => {
  fillStorage({ sub: 'p', ptnrid: 1001 });
  notices = [];
  told.mockClear();
  vi.stubGlobal('reportError', told);
  // Gives the same answer to every notice. It has no showHistory, so the notice about an
  // unanswered payment doesn't go on to the history. The option whenShown is ignored, which leaves
  // it to Checkout's finally to complete the previous notice's subject.
  const presentNotice = async (load: () => Promise<Type<unknown>>, inputs: Record<string, unknown>) => {
    notices.push([await load(), inputs]);
    return { confirmed: true };
  };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptorClasses(LeadInterceptor, UnauthorizedInterceptor)),
      provideHttpClientTesting(),
      provideTranslateService(),
      { provide: SessionLoader, useValue: { use: () => of(false) } }, // a refused session can't be renewed
      { provide: Overlays, useValue: { presentNotice, closeToasts: () => Promise.resolve() } },
      { provide: AppLogger, useValue: { error: vi.fn() } },
    ],
  });
});
// Runs after a failed test, too, so that a faked Date or the stubbed reportError can't reach the
// next one.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Pays while one request fails, and tells how often money was asked for. */
async function pay(failing: string, status: number): Promise<number> {
  const portal = TestBed.inject(HttpTestingController);
  const sent: string[] = [];
  let isOver = false;
  const order = { amount: 45.5, card, saveCard: true };
  // Not awaited, because it can't resolve before the loop below has answered its requests.
  void TestBed.inject(Checkout)
    .pay(order, vi.fn())
    .then(() => (isOver = true));
  // Repeats until the expectation at its end holds. match() also takes the requests it returns off
  // the backend's list, so each is answered once, and a request that follows from an answer is met
  // in a later round.
  await vi.waitFor(() => {
    for (const open of portal.match(() => true)) {
      const call = `${open.request.method} ${open.request.url.replace(/.*\/patients\/p\//, '')}`;
      sent.push(call);
      // An empty `failing` equals no call, so everything succeeds. Status 0 means a network error
      // without any response; other values are sent as an HTTP status with no body.
      if (call !== failing) open.flush(answers[call] ?? null);
      else if (status === 0) open.error(new ProgressEvent('error'));
      else open.flush(null, { status, statusText: 'Failed' });
    }
    expect(isOver).toBe(true);
  });
  // Counts attempts, not successes: a payment request sent again after a failure would give 2.
  return sent.filter((call) => call === 'POST payments').length;
}

/** The notice that opens last after each outcome. */
const lastNotice = {
  'nothing was paid': PaymentConfirmationComponent,
  'nobody knows': PaymentUnansweredComponent,
  paid: PaymentCompletionComponent,
};

// A failure before the payment request, or a 4xx answer to it, means that nothing was paid. A 500
// or no answer to it leaves the matter open. A receipt that can't be fetched comes after the money
// and still counts as paid.
it.each<[string, number, keyof typeof lastNotice, number]>([
  ['PUT payment-cards', 0, 'nothing was paid', 0],
  ['PUT payment-cards', 400, 'nothing was paid', 0],
  ['PUT payment-cards', 401, 'nothing was paid', 0],
  ['PUT payment-cards', 500, 'nothing was paid', 0],
  ['POST payments', 400, 'nothing was paid', 1],
  ['POST payments', 401, 'nothing was paid', 1],
  ['POST payments', 409, 'nothing was paid', 1],
  ['POST payments', 500, 'nobody knows', 1],
  ['POST payments', 0, 'nobody knows', 1],
  ['GET payment-receipts/9', 0, 'paid', 1],
  ['GET payment-receipts/9', 401, 'paid', 1],
  ['GET payment-receipts/9', 404, 'paid', 1],
  ['GET payment-receipts/9', 500, 'paid', 1],
])('after %s with status %s it says: %s', async (request, status, says, timesAsked) => {
  expect(await pay(request, status)).toBe(timesAsked);
  // After a refusal no further notice opens, as the failure is reported instead. The confirmation,
  // recorded first, is then still the last one.
  const [notice, inputs] = notices.at(-1) ?? [];
  const failure = (told.mock.lastCall?.[0] as FailedAction | undefined)?.failure;
  expect(failure instanceof TitledError).toBe(says === 'nothing was paid');
  expect(notice).toBe(lastNotice[says]);
  // These rows fail the receipt's request, so amount and digits must be known without its answer,
  // while the approval code can't be.
  if (says === 'paid') expect(inputs).toMatchObject({ amount: 45.5, last4Digits: '0042', approvalCode: undefined });
});

it.each([
  ['', 0, 'unlisted'],
  ['POST payments', 0, 'unlisted'],
  ['POST payments', 500, 'unlisted'],
  ['POST payments', 400, undefined],
])('after %s with status %s it knows for an hour of a payment that is %s', async (failing, status, outcome) => {
  // Asks about 45.5, which was paid, and 45, which wasn't, since payments are remembered by
  // amount. The practice's list is answered as empty, so only the remembered times can yield an
  // outcome. Both questions must be under way before match() looks for their requests.
  const look = async () => {
    const earlier = [45.5, 45].map((amount) => firstValueFrom(TestBed.inject(Checkout).findSame(amount, opened)));
    for (const list of TestBed.inject(HttpTestingController).match(() => true)) list.flush({ items: [] });
    return Promise.all(earlier);
  };
  await pay(failing, status);
  expect(await look()).toEqual([outcome, undefined]);
  // The remembered payment must outlast this event, so the same answers are expected again.
  TestBed.inject(SessionTokens).forgotten$.next();
  expect(await look()).toEqual([outcome, undefined]);
  // Only Date is faked; promises and timers run on. Moved by 3,600,000 ms, which is the full 60
  // minutes, the kept time is no longer later than the limit and drops out.
  vi.useFakeTimers({ now: Date.now() + 3_600_000, toFake: ['Date'] });
  expect(await look()).toEqual([undefined, undefined]);
});

it('still knows of a payment that may have gone through when another try is refused', async () => {
  await pay('POST payments', 0);
  // The refusal puts back the time that was kept before this try, which is that of the first one.
  // Deleting the entry instead would make the answer undefined.
  await pay('POST payments', 400);
  const answer = firstValueFrom(TestBed.inject(Checkout).findSame(45.5, opened));
  for (const list of TestBed.inject(HttpTestingController).match(() => true)) list.flush({ items: [] });
  expect(await answer).toBe('unlisted');
});

it.each([
  [[{ amount: 45.5, timeRecordAdded: '2026-03-01T11:00:00Z' }], 'listed'],
  [[{ amount: 45.5, timeRecordAdded: '2026-03-01T09:00:00Z' }], undefined],
  [[{ amount: 45, timeRecordAdded: '2026-03-02T09:30:00Z' }], undefined],
  [[], undefined],
])('finds in %j that 45.5 is %s', async (items, expected) => {
  // 86,400,000 ms are 24 hours, so the limit is 10:00 UTC on March 1. A payment at 11:00 that day
  // is listed, one at 09:00 is too old, and 45 on March 2 is recent but another amount.
  const since = new Date(Date.parse(opened) - 86_400_000);
  const answer = firstValueFrom(TestBed.inject(Checkout).findSame(45.5, since));
  TestBed.inject(HttpTestingController)
    .expectOne(({ url }) => url.endsWith('payment-receipts'))
    .flush({ items });
  expect(await answer).toBe(expected);
});
