import type { Page } from '@playwright/test';
import type { state } from '../sandbox/state.ts';
import { startVisit } from '../sandbox/telehealth/visits.ts';
import { awake, expect, fillIn, goTo, look, loseCode, signIn, test } from './walk.ts';

const maya = 'patient-1001';
const payment = (page: Page) => page.locator('kpt-payment');
const amount = (page: Page) => payment(page).getByLabel('How much would you like to pay?');
const press = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).click();

async function openPayment(page: Page, who = 'maya'): Promise<void> {
  await signIn(page, who);
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, '/app/pages/billing');
  await press(page, 'Make a payment');
  await expect(amount(page)).toBeVisible();
}

/** Signs in Maya on a device that knows her, and opens the payment page. */
async function openPaymentAgain(page: Page): Promise<void> {
  await page.goto('/login/login');
  await press(page, 'Use my password');
  await fillIn(page, 'maya');
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, '/app/pages/billing');
  await press(page, 'Make a payment');
}

const comeBack = (page: Page) => page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));

/** Pays $44 of the balance, and opens the payment page again. */
async function payPart(page: Page): Promise<void> {
  await openPayment(page);
  await amount(page).fill('44');
  await press(page, 'Pay $44.00');
  await press(page, 'Yes, pay now');
  await press(page, 'All done');
  await press(page, 'Make a payment');
}

test('part of the balance, with a card on file; the same again is asked about', async ({ page, practice }) => {
  const { cards = [], receipts = [] } = practice.billing[maya] ?? {};
  Object.assign(cards[1]?.billingDetails ?? {}, { email: 'maya@example.com' });
  await openPayment(page);
  await expect(amount(page)).toHaveValue('$145.00');
  const isAll = page.getByText('This is your full balance.');
  await expect(isAll).toBeVisible();
  await page.getByText('Save changes to this card').click();
  await press(page, 'Use another card');
  await press(page, 'Blue card');
  await expect(payment(page).getByRole('checkbox')).not.toBeChecked();
  await expect(payment(page)).toContainText('**** **** **** 1881');
  await look(page, 'payment');

  await amount(page).click();
  await page.keyboard.type('45,50');
  // The decimal point can't be deleted.
  for (const key of ['ArrowLeft', 'ArrowLeft', 'Backspace']) await page.keyboard.press(key);
  await expect(amount(page)).toHaveValue('$45.50');
  await expect(isAll).toBeHidden();
  await press(page, 'Pay $45.50');
  await expect(page.getByText('pay $45.50 with the card ending in 1881')).toBeVisible();
  await look(page, 'payment-confirm');
  await press(page, 'Yes, pay now');
  const receipt = page.locator('kpt-payment-completion');
  await expect(receipt).toContainText(/Approval code\s*A10295.*Amount paid\s*\$45.50.*Card ending in 1881/s);
  await expect(page.locator('ion-toast')).toContainText('emailing you the receipt');
  await look(page, 'payment-receipt');
  await press(page, 'All done');

  const billing = page.locator('kpt-billing');
  await expect(billing.locator('kpt-billing-history')).toContainText('$99.50');
  await expect(billing).toContainText('Last payment: $45.50');
  expect(receipts[0]).toMatchObject({ amount: 45.5, autoPayLast4CCNumber: '1881' });

  await press(page, 'Make a payment');
  await amount(page).fill('45.5');
  await press(page, 'Pay $45.50');
  await expect(page.getByRole('heading', { name: 'Pay $45.50 again?' })).toBeVisible();
  await expect(page.getByText('Card ending in 4242')).toBeVisible();
  await look(page, 'payment-duplicate');
  await press(page, 'Back to billing');
  await expect(billing).toBeVisible();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  expect(receipts[1]).toMatchObject({ amount: 30 });
});

test('an expired card isn’t proposed while there is a good one', async ({ page, practice }) => {
  const [first, second] = practice.billing[maya]?.cards ?? [];
  Object.assign(first ?? {}, { expirationDate: '0120' });
  Object.assign(second ?? {}, { expirationDate: null });
  await openPayment(page);
  await expect(payment(page)).toContainText('**** **** **** 1881');
});

test('a card that the practice has written in its own way keeps nobody from paying', async ({ page, practice }) => {
  const [first, second] = practice.billing[maya]?.cards ?? [];
  Object.assign(first ?? {}, { expirationDate: '04/28' });
  Object.assign(second ?? {}, { last4Digits: '****1881' });
  await openPayment(page);
  await expect(payment(page)).toContainText('**** **** **** 4242');
  await look(page, 'payment-odd-card');
  await press(page, 'Cancel');
  const cards = page.locator('kpt-billing kpt-credit-card-item');
  await expect(cards.nth(0)).toContainText('****-4242');
  await expect(cards.nth(1)).toContainText(/Blue card\s*EXP/);
  await press(page, 'Make a payment');
  await press(page, 'Pay $145.00');
  await expect(page.getByText('pay $145.00 with the card ending in 4242')).toBeVisible();
});

test('with new cards: one is used once, one is kept, and then has another address', async ({ page, practice }) => {
  test.slow();
  practice.billing = {};
  practice.featureFlags['PatientPortalFeatureFlag'] = { useInAppReview: { enableForEveryone: true, clientRids: [] } };
  await openPayment(page);
  const modal = page.locator('kpt-edit-card');
  const pay = async (sum: string) => {
    await amount(page).fill(sum);
    await press(page, `Pay $${sum}.00`);
    await press(page, 'Yes, pay now');
    await press(page, 'All done');
    await press(page, 'Close'); // closes the question about how it went
  };
  const enterCard = async () => {
    await press(page, 'Add a card to pay with');
    await modal.getByRole('button', { name: 'Enter card details' }).click();
    await page.frameLocator('iframe').getByRole('button', { name: 'Use this card' }).click();
    await modal.getByRole('button', { name: 'Use this card' }).click();
    await expect(payment(page)).toContainText('**** **** **** 5678');
  };
  await expect(amount(page)).toHaveValue('');
  await expect(page.getByRole('button', { name: 'Use another card' })).toBeDisabled();
  await enterCard();
  await expect(page.getByRole('button', { name: 'Pay $0.00' })).toBeDisabled();
  await pay('20');
  expect(practice.billing[maya]?.cards).toEqual([]);

  await press(page, 'Make a payment');
  await enterCard();
  await page.getByText('Keep this card on file').click();
  await look(page, 'payment-new-card');
  await page.route(/payment-cards$/, async (route) => {
    if (route.request().method() === 'POST') await route.fetch();
    await route.abort(); // the card is kept, but the app gets no answer
  });
  await amount(page).fill('21');
  const failToPay = async () => {
    await press(page, 'Pay $21.00');
    await press(page, 'Yes, pay now');
    await expect(page.locator('ion-toast')).toHaveText(/Nothing was paid/);
  };
  await failToPay();
  await expect(page.getByText('We couldn’t load your cards')).toBeVisible();
  await page.unroute(/payment-cards$/);
  await press(page, 'Try again');
  practice.paymentTrouble = 'refused'; // the card is on file by now, and isn't added again
  await failToPay();
  practice.paymentTrouble = null;
  await pay('21');
  expect(practice.billing[maya]?.cards).toMatchObject([{ last4Digits: '5678', billingDetails: { city: 'San Jose' } }]);

  await press(page, 'Make a payment');
  await press(page, 'Edit card');
  await modal.getByLabel('City').fill('Santa Cruz');
  await press(page, 'Use this information');
  await expect(payment(page)).toContainText('Billing address: Santa Cruz, California');
  await page.getByText('Save changes to this card').click();
  await pay('22');
  expect(practice.billing[maya]?.cards).toMatchObject([{ billingDetails: { city: 'Santa Cruz' } }]);
  expect(practice.billing[maya]?.receipts.map((receipt) => receipt.amount)).toEqual([22, 21, 20]);
});

test('what goes wrong is told as it is, and nobody pays twice', { tag: '@old-phone' }, async ({ page, practice }) => {
  test.slow();
  const { cards = [], receipts = [] } = practice.billing[maya] ?? {};
  const before = receipts.length;
  await page.route(/payment-cards$/, (route) => route.abort(), { times: 1 });
  await signIn(page, 'maya');
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, '/app/pages/payment');
  await expect(page.getByRole('alert')).toContainText('We couldn’t load your cards');
  await expect(page.locator('kpt-dashboard')).toBeHidden();
  await look(page, 'payment-not-loaded');
  await press(page, 'Try again');

  await page.route(/payment-receipts/, (route) => route.abort(), { times: 1 });
  await press(page, 'Pay $145.00');
  await expect(page.locator('ion-toast')).toContainText('We can’t reach your practice');

  practice.paymentTrouble = 'refused';
  cards.shift(); // deleted on another device: the next try is with another card
  await press(page, 'Pay $145.00');
  await press(page, 'Yes, pay now');
  await expect(page.locator('ion-toast')).toHaveText(/Nothing was paid/);
  await expect(payment(page)).toContainText('**** **** **** 1881');
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await look(page, 'payment-refused');
  expect(receipts).toHaveLength(before);

  practice.paymentTrouble = 'no answer';
  await press(page, 'Pay $145.00');
  await press(page, 'Yes, pay now');
  await expect(page.getByRole('heading', { name: 'Your payment may have gone through' })).toBeVisible();
  await expect(page.locator('ion-toast')).toHaveCount(0);
  await look(page, 'payment-unanswered');
  await press(page, 'See payment history');
  await expect(page.locator('kpt-payment-history').first()).toContainText('$145.00');
  await page.locator('kpt-payment-history-list ion-footer').getByRole('button', { name: 'Close' }).click();
  await expect(page.getByRole('button', { name: 'Pay $0.00' })).toBeDisabled();

  practice.paymentTrouble = 'error 500';
  await amount(page).fill('10');
  await press(page, 'Pay $10.00');
  await press(page, 'Yes, pay now');
  await expect(page.getByText('no answer while you were paying $10.00')).toBeVisible();
  expect(receipts).toHaveLength(before + 2);
});

test('after a part of the balance the rest is proposed at once, and shown once the practice knows', async ({
  page,
  practice,
}) => {
  Object.assign(practice, { areCopiesLate: true, copyLagsMs: [10_000, 11_000] });
  await payPart(page);
  await expect(amount(page)).toHaveValue('$101.00');
  await expect(page.getByText('This is your full balance.')).toBeVisible();

  // The chosen card stays, though the next copies haven't heard of it yet.
  await press(page, 'Use another card');
  await press(page, 'Blue card');
  for (const { billing } of practice.oldCopies) billing[maya]?.cards.splice(1);
  await page.waitForResponse(/balances$/);
  await press(page, 'Pay $101.00');
  await expect(page.getByText('pay $101.00 with the card ending in 1881')).toBeVisible();
  await press(page, 'Go back and review');
  await press(page, 'Cancel');
  await expect(page.locator('kpt-billing-history')).toContainText('$101.00');
});

test('a patient who has just tapped the amount can replace it, though a new balance comes', async ({
  page,
  practice,
}) => {
  await payPart(page);
  await expect(amount(page)).toHaveValue('$101.00');
  await amount(page).click();
  Object.assign(practice.billing[maya]?.balances ?? {}, { patientBalance: 99 });
  await expect(page.getByText('This is your full balance.')).toBeHidden(); // the page has looked again
  await page.getByRole('heading', { name: 'Make a payment' }).click();
  await expect(amount(page)).toHaveValue('$99.00');
  await amount(page).click();
  await page.keyboard.type('5');
  // Looks at another app, and comes back: the field keeps the focus meanwhile.
  await amount(page).dispatchEvent('blur');
  await amount(page).dispatchEvent('focus');
  await page.waitForTimeout(100);
  await page.keyboard.type('0');
  await expect(amount(page)).toHaveValue('$50.00');
  // Decides on another amount, by a tap on the question, then without one, as screen readers do.
  await page.getByText('How much would you like to pay?').click();
  await page.waitForTimeout(100);
  await page.keyboard.type('72');
  await expect(amount(page)).toHaveValue('$72.00');
  await page.getByRole('heading', { name: 'Make a payment' }).click();
  await amount(page).focus();
  await page.waitForTimeout(100);
  await page.keyboard.type('75');
  await expect(amount(page)).toHaveValue('$75.00');
});

test('a half-typed amount outlasts the news of a visit and “Are you still there?”', async ({ page }) => {
  await page.clock.install();
  await openPayment(page);
  await expect(amount(page)).toHaveValue('$145.00');
  for (const [come, go] of [
    [() => startVisit(maya), () => page.keyboard.press('Escape')],
    [() => page.clock.fastForward(285_000), () => press(page, 'Stay signed in')],
  ] as const) {
    await page.getByRole('heading', { name: 'Make a payment' }).click();
    await amount(page).click(); // decides anew: the amount of the last time is replaced
    await page.keyboard.type('1');
    await come();
    await expect(amount(page)).not.toBeFocused();
    await go();
    await expect(amount(page)).toBeFocused();
    await page.waitForTimeout(100);
    await page.keyboard.type('20');
    await expect(amount(page)).toHaveValue('$120.00');
  }
  // Thinks better of the last question, on an iPhone: a tap on a button leaves the focus in the field.
  await page.getByRole('button', { name: 'Pay $120.00' }).evaluate((button: HTMLElement) => {
    button.click();
  });
  await press(page, 'Go back and review');
  await expect(amount(page)).toBeFocused();
  await page.waitForTimeout(100);
  await page.keyboard.type('75');
  await expect(amount(page)).toHaveValue('$75.00');
});

test('what was paid elsewhere isn’t proposed to a patient who comes back, and what they have typed stays', async ({
  page,
  practice,
}) => {
  await openPayment(page);
  await expect(amount(page)).toHaveValue('$145.00');
  await page.route(/balances$/, (route) => route.abort(), { times: 1 }); // the phone has just woken up
  Object.assign(practice.billing[maya]?.balances ?? {}, { patientBalance: 100 });
  await comeBack(page);
  await expect(amount(page)).toHaveValue('$100.00');
  await amount(page).fill('60');
  Object.assign(practice.billing[maya]?.balances ?? {}, { patientBalance: 80 });
  const answer = page.waitForResponse(/balances$/);
  await comeBack(page);
  await answer;
  await expect(amount(page)).toHaveValue('$60.00');
});

test('after a part of the balance and an unanswered payment of the rest, nothing more is proposed', async ({
  page,
  practice,
}) => {
  await payPart(page);
  practice.paymentTrouble = 'no answer';
  await press(page, 'Pay $101.00');
  await press(page, 'Yes, pay now');
  const balance = page.waitForResponse(/balances$/);
  await press(page, 'Close');
  await balance;
  await expect(payment(page).locator('ion-content')).toHaveAttribute('aria-busy', 'false');
  await expect(amount(page)).toHaveValue('');
});

for (const trouble of ['no answer', 'error 500'] as const)
  test(`a payment that got "${trouble}" is asked about before it is made again, though the history lacks it`, async ({
    page,
    practice,
  }) => {
    const { receipts = [] } = practice.billing[maya] ?? {};
    const before = receipts.length;
    Object.assign(practice, { areCopiesLate: true, copyLagsMs: [70_000], paymentTrouble: trouble });
    await openPayment(page);
    await press(page, 'Pay $145.00');
    await press(page, 'Yes, pay now');
    await press(page, 'Close');
    await press(page, 'Cancel');
    await press(page, 'Make a payment');
    await press(page, 'Pay $145.00');
    await expect(page.getByRole('heading', { name: 'Pay $145.00 again?' })).toBeVisible();
    await expect(page.getByText('You may have paid this amount already, even if')).toBeVisible();
    await look(page, 'payment-duplicate-unanswered');
    await press(page, 'Back to billing');
    expect(receipts).toHaveLength(before + 1);
  });

for (const place of ['the page, loaded again,', 'another tab'])
  test(`${place} asks before it takes money again that the practice has taken, though nobody heard of it`, async ({
    page,
    practice,
  }) => {
    test.slow();
    const { receipts = [] } = practice.billing[maya] ?? {};
    const before = receipts.length;
    Object.assign(practice, { areCopiesLate: true, copyLagsMs: [70_000] });
    await openPayment(page);
    const next = place === 'another tab' ? await page.context().newPage() : page;
    if (next !== page) await openPaymentAgain(next);
    await press(page, 'Pay $145.00');
    const isTaken = Promise.withResolvers<null>();
    await page.route(/payments$/, async (route) => {
      await route.fetch();
      isTaken.resolve(null);
      if (next !== page) await route.abort();
    });
    await press(page, 'Yes, pay now');
    await isTaken.promise;
    if (next === page) {
      await page.reload();
      await expect(page.getByText('Your payment may have gone through')).toBeVisible();
      await openPaymentAgain(page);
    }
    await press(next, 'Pay $145.00');
    await expect(next.getByRole('heading', { name: 'Pay $145.00 again?' })).toBeVisible();
    expect(receipts).toHaveLength(before + 1);
  });

test('of two tabs that both ask the last question, the second asks whether the first payment is enough', async ({
  page,
  practice,
}) => {
  const { receipts = [] } = practice.billing[maya] ?? {};
  const before = receipts.length;
  await openPayment(page);
  const other = await page.context().newPage();
  await openPaymentAgain(other);
  for (const tab of [page, other]) await press(tab, 'Pay $145.00');
  await expect(other.getByRole('button', { name: 'Yes, pay now' })).toBeVisible();
  await press(page, 'Yes, pay now');
  await press(page, 'All done');
  await press(other, 'Yes, pay now');
  await expect(other.getByRole('heading', { name: 'Pay $145.00 again?' })).toBeVisible();
  expect(receipts).toHaveLength(before + 1);
  await press(other, 'I understand, pay again');
  await press(other, 'Yes, pay now');
  await press(other, 'All done');
  await expect(other.locator('ion-modal')).toHaveCount(0);
  expect(receipts).toHaveLength(before + 2);
});

for (const [what, answer] of [
  ['is paid', 'receipt'],
  ['may be paid', 'none'],
  ['is being paid when the app closes', 'none yet'],
] as const)
  test(`after a sign-out and in another tab the rest is proposed of a balance of which a part ${what}`, async ({
    page,
    practice,
  }) => {
    Object.assign(practice, { areCopiesLate: true, copyLagsMs: [70_000] });
    await openPayment(page);
    await amount(page).fill('45');
    await press(page, 'Pay $45.00');
    if (answer === 'none') practice.paymentTrouble = 'no answer';
    const isTaken = page.waitForRequest(/payments$/);
    if (answer === 'none yet') await page.route(/payments$/, () => undefined); // never answers
    await press(page, 'Yes, pay now');
    await isTaken;
    if (answer !== 'none yet') await press(page, answer === 'none' ? 'Close' : 'All done');
    for (const tab of [page, await page.context().newPage()]) {
      await openPaymentAgain(tab);
      await expect(amount(tab)).toHaveValue('$100.00');
    }
  });

test('a part of the balance that got no answer in two minutes isn’t proposed again', async ({ page, practice }) => {
  Object.assign(practice, { areCopiesLate: true, copyLagsMs: [170_000] });
  await page.clock.install();
  await openPayment(page);
  await amount(page).fill('45');
  await press(page, 'Pay $45.00');
  const isTaken = Promise.withResolvers<null>();
  await page.route(/payments$/, async (route) => {
    await route.fetch();
    isTaken.resolve(null);
  });
  await press(page, 'Yes, pay now');
  await isTaken.promise;
  await page.clock.fastForward('02:01');
  await press(page, 'Close');
  await press(page, 'Cancel');
  await press(page, 'Make a payment');
  await expect(amount(page)).toHaveValue('$100.00');
});

test('a typed amount that got no answer stays, and is asked about before it is paid again', async ({
  page,
  practice,
}) => {
  Object.assign(practice, { areCopiesLate: true, copyLagsMs: [70_000], paymentTrouble: 'no answer' });
  await openPayment(page);
  await amount(page).fill('45');
  await press(page, 'Pay $45.00');
  await press(page, 'Yes, pay now');
  const balance = page.waitForResponse(/balances$/);
  await press(page, 'Close');
  await balance;
  await expect(payment(page).locator('ion-content')).toHaveAttribute('aria-busy', 'false');
  await press(page, 'Pay $45.00');
  await expect(page.getByRole('heading', { name: 'Pay $45.00 again?' })).toBeVisible();
});

test('a patient who taps both answers at once is back on the page, and nothing is paid', async ({ page, practice }) => {
  const { receipts = [] } = practice.billing[maya] ?? {};
  const before = receipts.length;
  await openPayment(page);
  await press(page, 'Pay $145.00');
  await expect(page.getByRole('button', { name: 'Yes, pay now' })).toBeVisible();
  await page.locator('kpt-payment-confirmation').evaluate((notice) => {
    for (const button of notice.querySelectorAll<HTMLElement>('ion-button')) button.click();
  });
  await expect(page.locator('ion-modal')).toHaveCount(0);
  expect(receipts).toHaveLength(before);
  await press(page, 'Pay $145.00');
  await press(page, 'Yes, pay now');
  await press(page, 'All done');
  expect(receipts).toHaveLength(before + 1);
});

/** Holds requests back until the returned function is called. */
async function hold(page: Page, request: RegExp): Promise<() => void> {
  const { promise, resolve } = Promise.withResolvers<null>();
  await page.route(request, (route) => promise.then(() => route.continue()));
  return () => {
    resolve(null);
  };
}

test('what is typed after an unanswered payment stays when the balance comes', async ({ page, practice }) => {
  practice.paymentTrouble = 'no answer';
  await openPayment(page);
  await press(page, 'Pay $145.00');
  const sendBalance = await hold(page, /balances$/);
  await press(page, 'Yes, pay now');
  await press(page, 'Close');
  await expect(amount(page)).toHaveValue('');
  await amount(page).fill('12');
  sendBalance();
  await expect(payment(page).locator('ion-content')).toHaveAttribute('aria-busy', 'false');
  await expect(page.getByRole('button', { name: 'Pay $12.00' })).toBeVisible();
});

for (const name of ['billing', 'dashboard'])
  test(`a payment that ends while the ${name} page is there leaves no old balance on it`, async ({ page }) => {
    await openPayment(page);
    await amount(page).fill('45');
    await press(page, 'Pay $45.00');
    const pay = await hold(page, /payments$/);
    await press(page, 'Yes, pay now');
    await expect(page.getByText('We’re processing your payment')).toBeVisible();
    await goTo(page, `/app/pages/${name}`);
    const below = page.locator(`kpt-${name}`);
    await expect(below).toContainText('$145.00');
    await expect(below.locator('ion-content')).toHaveAttribute('aria-busy', 'false');
    const sendBalance = await hold(page, /balances$/);
    pay();
    await press(page, 'All done');
    await expect(below.locator('ion-skeleton-text').first()).toBeVisible();
    await expect(below).not.toContainText('$145.00');
    sendBalance();
    await expect(below).toContainText('$100.00');
  });

for (const end of ['the phone sleeps', 'the practice ends the session'])
  test(`${end} during a payment: the sign-in page says where to look before paying again`, async ({
    page,
    practice,
  }) => {
    test.slow();
    await page.clock.install();
    await openPayment(page);
    await press(page, 'Pay $145.00');
    await hold(page, /payments$/);
    await press(page, 'Yes, pay now');
    await expect(page.getByText('We’re processing your payment')).toBeVisible();
    if (end.includes('phone')) await page.clock.fastForward(600_000);
    else {
      practice.tokensValidFrom = Date.now();
      practice.refreshTokens.clear();
      await goTo(page, '/app/pages/billing');
    }
    const notice = page.locator('kpt-login').getByRole('alert');
    await expect(notice).toContainText(/^\s*Your payment may have gone through[^$]*Billing, Payment history\.\s*$/);
    await expect(page.locator('ion-modal')).toHaveCount(0);
    await look(page, 'payment-signed-out');

    await page.getByRole('button', { name: 'Use my password' }).click();
    await fillIn(page, 'maya');
    if (!end.includes('phone')) await press(page, 'Don’t allow'); // asked again: a refused session forgets the answer
    await expect(page).toHaveURL(/dashboard$/);
    await page.getByRole('button', { name: 'Menu' }).click();
    await page.getByRole('button', { name: 'Log out' }).click();
    await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
    await expect(notice).toHaveCount(0);
  });

test('somebody who pays for a patient can do so where no balances are shown and the receipt is late', async ({
  page,
  practice,
}) => {
  practice.paymentTrouble = 'no receipt';
  Object.assign(practice.practices[7] ?? {}, { showBalances: false });
  await signIn(page, 'frank');
  await page.getByRole('button', { name: 'Open: Lena Weber' }).click();
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, '/app/pages/payment');
  await amount(page).click();
  await page.keyboard.insertText('$1,450.00');
  await expect(amount(page)).toHaveValue('$1450.00');
  await press(page, 'Pay $1,450.00');
  await press(page, 'Yes, pay now');
  await expect(page.locator('kpt-payment-completion')).toContainText(/Amount paid\s*\$1,450.00.*Card ending in 5556/s);
  await press(page, 'All done');
  await expect(page).toHaveURL(/billing$/);
  expect(practice.billing['patient-1005']?.receipts).toMatchObject([{ amount: 1450, autoPayLast4CCNumber: '5556' }]);
});

test.describe('before the check-in', () => {
  test.use({ timezoneId: awake('America/New_York', 'America/Los_Angeles') });
  const home = (page: Page) => page.locator('kpt-dashboard');
  const question = (page: Page) => page.getByRole('heading', { name: 'Ready to check in?' });
  /** Opens the page on which Maya pays what her only appointment asks for before the check-in. */
  const openCopay = async (page: Page, practice: typeof state) => {
    practice.appointments[maya]?.splice(1);
    Object.assign(practice.practices[7] ?? {}, { requirePaymentForSelfCheckIn: true, hasAutoCC: true });
    await signIn(page, 'maya');
    await page.getByRole('button', { name: 'Make a payment: ' }).click();
    await expect(page.getByRole('button', { name: 'Pay $25.00' })).toBeVisible();
  };
  const pay = async (page: Page) => {
    await press(page, 'Pay $25.00');
    await press(page, 'Yes, pay now');
    await press(page, 'All done');
  };

  for (const view of ['modal', 'page', 'modal over home'])
    test(`from the check-in as a ${view}: turned back at first, then paid and checked in`, async ({
      page,
      practice,
    }) => {
      practice.appointments[maya]?.splice(1);
      const { receipts = [] } = practice.billing[maya] ?? {};
      const before = receipts.length;
      // Paying for one of a series changes its rid.
      Object.assign(practice.appointments[maya]?.[0] ?? {}, { recurrencePattern: 'Weekly' });
      await signIn(page, 'maya');
      if (view !== 'modal over home') {
        await home(page).getByRole('button', { name: 'Dr. Elena Ruiz' }).click();
        await expect(home(page)).toBeHidden();
      }
      const checkIn = page.getByRole('button', { name: /^Check in/ }).filter({ visible: true });
      await expect(checkIn).toBeVisible();
      Object.assign(practice.practices[7] ?? {}, { requirePaymentForSelfCheckIn: true, hasAutoCC: true });
      if (view !== 'page') await checkIn.click();
      else await goTo(page, new URL(page.url()).pathname.replace('detail', 'checkin'));
      await press(page, 'Yes, check me in');
      const sum = payment(page).getByLabel('For your appointment');
      await expect(sum).toHaveValue('$25.00');
      await expect(sum).not.toBeEditable();
      await look(page, `payment-appointment-${view.replaceAll(' ', '-')}`);
      await press(page, 'Cancel');
      await expect(question(page)).toBeVisible();
      expect(receipts).toHaveLength(before);

      await press(page, 'Yes, check me in');
      await pay(page);
      await expect(page.getByText('You are checked in.')).toBeVisible();
      await expect(page.locator('ion-content[aria-busy=true]')).toHaveCount(0);
      await expect(question(page)).toHaveCount(0);
      expect(practice.appointments[maya]).toMatchObject([{ copay: 0, hasPatientCheckedIn: true }]);
      expect(receipts).toHaveLength(before + 1);
    });

  test('the check-in offers to start the app again if the payment page’s code is missing', async ({
    page,
    practice,
  }) => {
    await loseCode(page, 'PaymentPage');
    await signIn(page, 'maya');
    const checkIn = page.getByRole('button', { name: /^Check in/ });
    await expect(checkIn).toBeVisible();
    Object.assign(practice.practices[7] ?? {}, { requirePaymentForSelfCheckIn: true, hasAutoCC: true });
    await checkIn.click();
    await press(page, 'Yes, check me in');
    await expect(page.getByText('This part couldn’t be loaded')).toBeVisible();
  });

  test('an unanswered payment closes the page, and the one below asks what is due now', async ({ page, practice }) => {
    practice.paymentTrouble = 'no answer';
    await openCopay(page, practice);
    await press(page, 'Pay $25.00');
    await press(page, 'Yes, pay now');
    await press(page, 'Close');
    await expect(payment(page)).toHaveCount(0);
    await expect(home(page).getByRole('button', { name: 'Check in' })).toBeVisible();
  });

  test('a patient who has to sign in again while paying for an appointment is led home, not to the whole balance', async ({
    page,
    practice,
  }) => {
    await openCopay(page, practice);
    await page.reload(); // as phones do with a page that was away for long
    await press(page, 'Use my password');
    await fillIn(page, 'maya');
    await expect(home(page).getByRole('button', { name: 'Make a payment: ' })).toBeVisible();
  });

  for (const [what, change, words, below] of [
    ['paid at the desk', { copay: 0 }, 'You owe less', 'Check in'],
    ['for an appointment that is canceled', { availability: 'Free' }, 'canceled or moved', 'Canceled'],
  ] as const)
    test(`a copay that is ${what} while the page is open isn’t taken`, async ({ page, practice }) => {
      const { receipts = [] } = practice.billing[maya] ?? {};
      const before = receipts.length;
      await openCopay(page, practice);
      Object.assign(practice.appointments[maya]?.[0] ?? {}, change);
      await press(page, 'Pay $25.00');
      await expect(page.locator('ion-toast')).toContainText(words);
      await expect(home(page).getByText(below, { exact: true })).toBeVisible();
      expect(receipts).toHaveLength(before);
    });

  test('an impatient tap on “please wait” takes no answer away', async ({ page, practice }) => {
    await openCopay(page, practice);
    practice.appointments[maya] = [];
    const held = Promise.withResolvers<undefined>();
    await page.route('**/payment-receipts?*', (route) => held.promise.then(() => route.continue()));
    await press(page, 'Pay $25.00');
    const gone = page.getByText('This appointment was canceled or moved.');
    await expect(gone).toBeVisible();
    await page.locator('ion-loading').click();
    held.resolve(undefined);
    await expect(payment(page)).toHaveCount(0);
    await expect(gone).toBeVisible();
  });

  test('of two visits at the same time the one that was tapped is paid for, and only that one is checked in to', async ({
    page,
    practice,
  }) => {
    const [visit] = practice.appointments[maya] ?? [];
    if (!visit) throw new Error('Maya has no appointment');
    // Two weekly series at the same time.
    const series = [4000, 5000].map((rid) => ({ ...visit, rid, recurrencePattern: 'Weekly' }));
    practice.appointments[maya] = series;
    Object.assign(practice.practices[7] ?? {}, { requirePaymentForSelfCheckIn: true, hasAutoCC: true });
    await signIn(page, 'maya');
    await page.getByRole('button', { name: 'Appointments', exact: true }).click();
    const list = page.locator('kpt-appointments');
    const payments = list.getByRole('button', { name: 'Make a payment: ' });
    await expect(payments).toHaveCount(2);
    await payments.last().click();
    await pay(page);
    await press(page, 'Yes, check me in');
    await expect(list.getByText('Checked in', { exact: true })).toHaveCount(1);
    await expect(payments).toHaveCount(1);
    expect(series).toMatchObject([
      { copay: 25, hasPatientCheckedIn: false },
      { copay: 0, hasPatientCheckedIn: true },
    ]);
    await look(page, 'appointments-same-time');
  });

  for (const question of ['appointments', 'patient-responsibility'])
    test(`a copay can be paid while nothing answers whether it is still due: ${question}`, async ({
      page,
      practice,
    }) => {
      await openCopay(page, practice);
      await page.route(new RegExp(`/${question}\\?`), (route) => route.fulfill({ status: 500 }));
      await pay(page);
      expect(practice.appointments[maya]).toMatchObject([{ copay: 0 }]);
    });

  test('a visit that starts while the balance is being paid asks for its copay, and opens after it', async ({
    page,
    practice,
  }) => {
    practice.appointments[maya]?.splice(1);
    Object.assign(practice.practices[7] ?? {}, { requirePaymentForSelfCheckIn: true, hasAutoCC: true });
    await openPayment(page);
    startVisit(maya);
    await press(page, 'Join now');
    await press(page, 'Yes, check me in');
    await pay(page);
    await expect(page).toHaveURL(/\/app\/telehealth\?/);
    expect(practice.appointments[maya]).toMatchObject([{ copay: 0, hasPatientCheckedIn: true }]);
  });

  test('is asked for once, and shown as paid everywhere, though the practice’s copies lag behind', async ({
    page,
    practice,
  }) => {
    const { receipts = [] } = practice.billing[maya] ?? {};
    const before = receipts.length;
    practice.areCopiesLate = true;
    await openCopay(page, practice);
    await pay(page);
    await press(page, 'Yes, check me in');
    await expect(page.getByText('You are checked in.')).toBeVisible();
    await expect(home(page)).toContainText('$120.00');
    await home(page).getByRole('button', { name: 'View details' }).click();
    await expect(page.locator('kpt-billing')).toContainText(/\$120.00.*Last payment: \$25.00/s);
    expect(receipts).toHaveLength(before + 1);
    expect(practice.appointments[maya]).toMatchObject([{ copay: 0, hasPatientCheckedIn: true }]);
  });

  test('is asked about before it is paid again, if nobody knows whether it went through', async ({
    page,
    practice,
  }) => {
    const { receipts = [] } = practice.billing[maya] ?? {};
    const before = receipts.length;
    Object.assign(practice, { areCopiesLate: true, copyLagsMs: [70_000], paymentTrouble: 'no answer' });
    await openCopay(page, practice);
    await press(page, 'Pay $25.00');
    await press(page, 'Yes, pay now');
    await press(page, 'Close');
    await home(page).getByRole('button', { name: 'Make a payment: ' }).click();
    await press(page, 'Pay $25.00');
    await expect(page.getByRole('heading', { name: 'Pay $25.00 again?' })).toBeVisible();
    expect(receipts).toHaveLength(before + 1);
  });

  for (const place of ['the card at home', 'the page of one of a series'])
    test(`from ${place}, which goes on to the check-in`, async ({ page, practice }) => {
      practice.appointments[maya]?.splice(1);
      const isInSeries = place.includes('series');
      await page.route(/balances$/, () => undefined); // never answers
      if (isInSeries) Object.assign(practice.appointments[maya]?.[0] ?? {}, { recurrencePattern: 'Weekly' });
      Object.assign(practice.practices[7] ?? {}, { requirePaymentForSelfCheckIn: true, hasAutoCC: true });
      await signIn(page, 'maya');
      if (isInSeries) {
        await home(page).getByRole('button', { name: 'Dr. Elena Ruiz' }).click();
        await expect(home(page)).toBeHidden();
      }
      await page.getByRole('button', { name: 'Make a payment' }).filter({ visible: true }).click();
      await pay(page);
      await expect(question(page)).toBeVisible();
      await press(page, 'Yes, check me in');
      await expect(page.getByText('You are checked in.')).toBeVisible();
      expect(practice.appointments[maya]).toMatchObject([{ copay: 0, hasPatientCheckedIn: true }]);
    });
});
