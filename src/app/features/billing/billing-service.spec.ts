import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { firstValueFrom, type Observable } from 'rxjs';
import type { CardOnFile } from '../../api/portal/card';
import type { FeatureToggle } from '../../api/portal/feature-flags';
import { ToastService } from '../../base/feedback/toast-service';
import { fillStorage } from '../../core/storage/fill-storage.testing';
import { AutoCopayFeatureFlagService } from './auto-copay-feature-flag-service';
import { AutoCopayService } from './auto-copay-service';
import { BillingService } from './billing-service';

const success = vi.fn();

beforeEach(() => {
  success.mockClear();
  fillStorage({ sub: 'p', ptnrid: 1001, ClientCustomClaim: 7 });
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      provideTranslateService(),
      { provide: ToastService, useValue: { success } },
    ],
  });
  const text = (words: string) => `{{cardName}} {{last4}} ${words}`;
  TestBed.inject(TranslateService).setTranslation('en', {
    autoPayPostVisit: { ENROLLED_MESSAGE: text('pays'), UNENROLLED_MESSAGE: text('pays no more') },
  });
  TestBed.inject(TranslateService).use('en');
});

/** Answers request after request until the operation ends; `refuse` says which one the portal refuses. */
async function run(operation$: Observable<unknown>, refuse = '', body: object | null = {}) {
  const sent: string[] = [];
  const bodies: unknown[] = [];
  const end = firstValueFrom(operation$).catch((failure: unknown) => (failure as Error).message);
  const portal = TestBed.inject(HttpTestingController);
  for (let open = portal.match(() => true); open.length > 0; open = portal.match(() => true)) {
    for (const request of open) {
      const { method, urlWithParams } = request.request;
      const call = `${method} ${urlWithParams.replace(/.*\/v1\/(patients\/p\/)?/, '')}`;
      sent.push(call);
      bodies.push(request.request.body);
      if (call === refuse) request.flush(null, { status: 409, statusText: 'Conflict' });
      else request.flush(body);
    }
  }
  return { sent, bodies, end: await end, said: success.mock.calls.flat() };
}

const card = (selectedForAutoCopayPlan: boolean | null, label = 'Blue card'): CardOnFile => ({
  id: 'c1',
  label,
  token: 't',
  expirationDate: '0427',
  last4Digits: '0042',
  billingDetails: {},
  includeInPortal: false,
  selectedForAutoCopayPlan,
});

describe('changes of cards', () => {
  const add = (isAuto: boolean) => () => TestBed.inject(BillingService).addPaymentCard(card(isAuto));
  const edit = (isAuto: boolean, wasAuto: boolean | null) => () =>
    TestBed.inject(BillingService).editPaymentCard(card(isAuto, 'New name'), card(wasAuto));

  it.each([
    ['adds a card', add(false), ['POST payment-cards'], []],
    ['adds one that pays copays', add(true), ['POST auto-copay/card'], ['Blue card 0042 pays']],
    ['changes a card', edit(true, true), ['PUT payment-cards'], []],
    ['leaves the auto-pay of another card alone', edit(false, null), ['PUT payment-cards'], []],
    ['turns auto-pay on', edit(true, false), ['PUT payment-cards', 'POST auto-copay'], ['New name 0042 pays']],
    ['turns auto-pay off', edit(false, true), ['PUT payment-cards', 'PUT auto-copay'], ['New name 0042 pays no more']],
  ])('%s', async (_, change, sent, said) => {
    expect(await run(change())).toMatchObject({ sent, said, end: true });
  });

  it('count at once, though the portal still lists the cards as they were', async () => {
    const items = [card(false), { ...card(true), id: 'c2' }];
    const list = async () => (await run(TestBed.inject(BillingService).getPaymentCards(), '', { items })).end;
    expect(await list()).toEqual(items);
    await run(edit(true, false)());
    expect(await list()).toEqual([card(true, 'New name'), { ...card(false), id: 'c2' }]);
  });

  it('hide an old failure of auto-pay, but not when the practice refuses the new card', async () => {
    const hasFailed = () => run(TestBed.inject(AutoCopayService).getAutoCopayPlan(), '', { lastPaymentFailed: true });
    await run(edit(true, false)(), 'POST auto-copay');
    expect(await hasFailed()).toMatchObject({ end: { lastPaymentFailed: true } });
    await run(edit(true, false)());
    expect(await hasFailed()).toMatchObject({ end: { lastPaymentFailed: false } });
  });

  it.each([
    [false, ['GET payment-cards', 'PUT payment-cards']],
    [true, ['GET payment-cards', 'PUT payment-cards', 'POST auto-copay']],
  ])('adds no second card when the first came late; it gets what is typed now (auto-pay: %s)', async (isAuto, sent) => {
    vi.useFakeTimers();
    const lost = firstValueFrom(add(false)()).catch(() => 'lost');
    const portal = TestBed.inject(HttpTestingController);
    portal.expectOne(({ method }) => method === 'POST').error(new ProgressEvent('error'));
    for (const seconds of [1, 2, 3, 0]) {
      portal.expectOne(({ method }) => method === 'GET').flush({ items: [] });
      vi.advanceTimersByTime(seconds * 1000);
    }
    expect(await lost).toBe('lost');
    vi.useRealTimers();

    const { id: _, ...corrected } = card(isAuto, 'New name');
    const again = await run(TestBed.inject(BillingService).addPaymentCard(corrected), '', { items: [card(false)] });
    expect(again).toMatchObject({ sent, end: true });
    expect(again.bodies[1]).toEqual({ ...corrected, id: 'c1' });
  });

  it('gives a new card to the signed-in patient, whatever it says', async () => {
    const foreign = { ...card(false), patientRid: 5 };
    const { bodies } = await run(TestBed.inject(BillingService).addPaymentCard(foreign));
    const { bodies: automatic } = await run(TestBed.inject(AutoCopayService).addCardAndEnrollAutoCopay(foreign));
    expect(bodies).toEqual([{ ...foreign, patientRid: 1001 }]);
    expect(automatic).toEqual([{ paymentCard: { ...foreign, patientRid: 1001 } }]);
  });

  it.each([
    ['POST payment-cards', add(false), 'There was an error adding the card: '],
    ['POST auto-copay/card', add(true), 'There was an error adding the card: '],
    ['POST auto-copay', edit(true, false), 'There was an error updating the card: '],
    [
      'DELETE payment-cards?cardId=c1',
      () => TestBed.inject(BillingService).deletePaymentCard('c1'),
      'An error occurred while deleting the card: ',
    ],
  ])('says that %s has failed, and nothing else', async (refused, change, text) => {
    const { end, said } = await run(change(), refused);
    expect(end).toMatch(new RegExp(`^${text}.*409 Conflict$`));
    expect(said).toEqual([]);
  });
});

it('treats an auto-pay plan that can’t be had as none, but not its switch as off', async () => {
  const plan = await run(TestBed.inject(AutoCopayService).getAutoCopayPlan(), 'GET auto-copay');
  expect(plan.end).toBeNull();
  const flag = 'GET feature-flags/PRCopayFeatureFlag';
  const isEnabled$ = TestBed.inject(AutoCopayFeatureFlagService).isAutoCopayEnabled();
  expect((await run(isEnabled$, flag)).end).toContain('409');
});

it.each<[boolean, FeatureToggle | null | undefined]>([
  [true, { enableForEveryone: true, clientRids: [] }],
  [true, { enableForEveryone: false, clientRids: [7] }],
  [false, { enableForEveryone: false, clientRids: [8] }],
  [false, { enableForEveryone: false, clientRids: null }],
  [false, undefined],
  [false, null],
])('auto-pay is on: %s, by %o', async (isOn, autoCopay) => {
  const flags = autoCopay === null ? null : { autoCopay }; // a practice without any flags
  const { end } = await run(TestBed.inject(AutoCopayFeatureFlagService).isAutoCopayEnabled(), '', flags);
  expect(end).toBe(isOn);
});
