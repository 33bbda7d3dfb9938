import type { Locator, Page, Route } from '@playwright/test';
import { expect, goTo, look, signIn, test } from './walk.ts';

const maya = 'patient-1001';
const billing = (page: Page) => page.locator('kpt-billing');
const cards = (page: Page) => billing(page).locator('kpt-credit-card-item:visible');
const history = (page: Page) => page.locator('kpt-payment-history-list');

/** Waits until all has loaded. */
async function isFilled(page: Locator): Promise<void> {
  await expect(page.locator('ion-content')).toHaveAttribute('aria-busy', 'false');
}

async function openBilling(page: Page): Promise<void> {
  await signIn(page, 'maya');
  await page.locator('kpt-dashboard').getByRole('button', { name: 'View details' }).click();
  await isFilled(billing(page));
}

test('from home to the balance, and a statement read', { tag: '@old-phone' }, async ({ page }) => {
  await openBilling(page);
  await expect(billing(page).locator('kpt-billing-history')).toHaveText(
    /Your balance\s*\$145.00.*0 to 30 days\s*Current charges\s*\$45.00.*31 to 60 days\s*Past-due charges\s*\$100.00/s,
  );
  await expect(billing(page)).toContainText('Last payment: $30.00');
  await look(page, 'billing');

  const statements = billing(page).locator('kpt-statement:visible');
  await expect(statements).toHaveCount(5);
  await billing(page).locator('kpt-statement-list').getByRole('button', { name: 'See more' }).click();
  await expect(statements).toHaveCount(8);
  await page.route(/statements/, (route) => route.abort(), { times: 1 });
  await statements.last().click();
  await expect(page.locator('ion-toast')).toContainText('We can’t reach your practice');
  await statements.last().click();
  await expect(page.getByText('Statement for Maya Tran')).toBeVisible();
  await look(page, 'billing-statement');

  await page.getByRole('button', { name: 'Back' }).last().click();
  await page.route(/worker-.*\.js/, (route) => route.fulfill({ status: 404 })); // gone with a new release
  await statements.last().click();
  await expect(page.getByText('This part couldn’t be loaded')).toBeVisible();
});

test('nobody has to wait for statements that the practice is slow to put together', async ({ page }) => {
  await page.clock.install();
  await openBilling(page);
  await page.route(/statement-bundles$/, () => undefined); // never answers
  const downloadAll = billing(page).getByRole('button', { name: 'Download all' });
  await downloadAll.click();
  await expect(page.getByText('Downloading...')).toBeVisible();
  await page.clock.fastForward(10_000);
  await expect(page.getByText('Your file is taking a while')).toBeVisible();
  await look(page, 'billing-slow-statements');
  await page.clock.fastForward(60_000); // many statements take that long
  await page.getByRole('button', { name: 'Don’t wait' }).click();
  await downloadAll.click({ trial: true });
});

test('all payments, to the first one that was ever made', async ({ page }) => {
  await openBilling(page);
  await billing(page).getByRole('button', { name: 'Payment history' }).dblclick();
  const payments = history(page).locator('kpt-payment-history');
  await expect(payments).toHaveCount(20);
  await expect(payments.nth(1)).toHaveText(/Pending\s*\$1,250.00/);
  await look(page, 'billing-history');
  await page.route(/payment-receipts\?PageNumber=2/, (route) => route.abort(), { times: 1 });
  await payments.last().scrollIntoViewIfNeeded();
  await history(page).getByRole('button', { name: 'Try again' }).click();
  await expect(payments.nth(39)).toBeAttached(); // the last five may be there already
  await payments.last().scrollIntoViewIfNeeded();
  await expect(payments).toHaveCount(45);
  await history(page).getByRole('button', { name: 'Back to billing' }).click();
  await expect(history(page)).toBeHidden();
});

test('a card is deleted, but only after a yes', async ({ page, practice }) => {
  await openBilling(page);
  const remove = (card: string) => billing(page).getByRole('button', { name: `Delete ${card}` });
  await expect(cards(page)).toHaveText([/^My everyday card.*4242, EXP.*Auto-pay/s, /^Blue card/, /^Savings account/]);
  const leftEdge = async () => (await cards(page).nth(1).getByRole('heading').boundingBox())?.x;
  const place = await leftEdge();
  await remove('Blue card').click();
  await page.getByRole('button', { name: 'No', exact: true }).click();
  await expect(remove('Blue card')).toBeFocused();
  expect(await leftEdge()).toBe(place);
  await page.route(/payment-cards\?cardId=/, (route) => route.abort(), { times: 1 });
  await remove('Blue card').click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(page.locator('ion-toast')).toContainText('while deleting the card: We can’t reach your practice');
  expect(practice.billing[maya]?.cards).toHaveLength(4);

  for (const card of ['Blue card', 'My everyday card']) {
    await remove(card).click();
    await page.getByRole('button', { name: 'Yes' }).click();
    await expect(remove(card)).toBeHidden();
  }
  await expect(cards(page)).toHaveText([/^Savings account/, /^Mom’s card/]);
  expect(practice.billing[maya]?.cards).toHaveLength(2);
});

test('a question about a card is about that card, whatever stands in its row by then', async ({ page, practice }) => {
  await openBilling(page);
  const { cards: onFile = [] } = practice.billing[maya] ?? {};
  const question = page.locator('ion-alert');
  /** Asks to delete a card while the cards load again, and changes them meanwhile. */
  const askWhile = async (name: string, change: () => void) => {
    const asked = Promise.withResolvers<null>();
    const remove = billing(page).getByRole('button', { name: `Delete ${name}` });
    await expect(remove).toBeVisible();
    await billing(page).getByRole('button', { name: 'Make a payment' }).click();
    await expect(page.getByText('Save changes to this card')).toBeVisible();
    await page.route(/payment-cards$/, (route) => asked.promise.then(() => route.continue()), { times: 1 });
    await page.locator('kpt-payment').getByRole('button', { name: 'Cancel' }).click();
    await remove.click();
    await expect(question).toContainText(name);
    change();
    asked.resolve(null);
  };
  await askWhile('Blue card', () => onFile.shift());
  await expect(cards(page)).toHaveText([/^Blue card/, /^Savings account/, /^Mom’s card/]);
  await look(page, 'billing-delete-card');
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(cards(page)).toHaveText([/^Savings account/, /^Mom’s card/]);

  await askWhile('Mom’s card', () => onFile.pop());
  await expect(question).toHaveCount(0);
  await expect(cards(page)).toHaveText([/^Savings account/]);

  const isAnswered = Promise.withResolvers<null>();
  await page.route(/payment-cards$/, (route) => isAnswered.promise.then(() => route.continue()));
  onFile.pop();
  await billing(page).getByRole('button', { name: 'Delete Savings' }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  isAnswered.resolve(null);
  await expect(billing(page)).toContainText('You have no card on file.');
  await expect(page.locator('ion-toast')).toHaveCount(0);
});

test('whatever doesn’t come is named in its place, and comes with another try', async ({ page }) => {
  test.slow();
  await signIn(page, 'maya');
  await expect(page).toHaveURL(/dashboard$/);
  const missing = {
    PRCopayFeatureFlag: 'your bills',
    'practice-configurations': 'your bills',
    balances: 'your balance',
    'payment-receipts': 'your last payment',
    'billing-summary': 'your statements',
    'payment-cards': 'your cards',
  };
  for (const [request, what] of Object.entries(missing))
    // Null stands for no bills and no cards, but not for a balance of 0.
    for (const status of request === 'balances' ? [0, 500, 200] : [0, 500]) {
      await isFilled(page.locator('kpt-dashboard'));
      const fail = (route: Route) => (status ? route.fulfill({ status, json: null }) : route.abort());
      await page.route(new RegExp(`/${request}`), fail, { times: 1 });
      await goTo(page, '/app/pages/billing');
      const notice = billing(page).getByRole('alert');
      await expect(notice).toContainText(`We couldn’t load ${what}`);
      if (status === 0) await look(page, `billing-without-${request}`);
      await notice.getByRole('button', { name: 'Try again' }).click();
      await expect(notice).toBeHidden();
      await expect(cards(page)).toHaveCount(3);
      await expect(billing(page).locator('ion-skeleton-text')).toHaveCount(0);
      await goTo(page, '/app/pages/dashboard');
      await expect(billing(page)).toBeHidden();
    }
});

test('a practice without balances, payments and auto-pay, then with the first two for somebody who has nothing yet', async ({
  page,
  practice,
}) => {
  practice.billing = {};
  practice.featureFlags['PRCopayFeatureFlag'] = { autoCopay: { enableForEveryone: false, clientRids: [] } };
  Object.assign(practice.practices[7] ?? {}, { showBalances: false, showOnlineBillPay: false });
  await signIn(page, 'maya');
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, '/app/pages/billing');
  await expect(billing(page)).toHaveText(
    /^Billing\s*Your balance, statements and cards.\s*Statements[^$]*show up here.$/,
  );
  await expect(billing(page).getByRole('button')).toHaveCount(1);
  await look(page, 'billing-only-statements');

  Object.assign(practice.practices[7] ?? {}, { showBalances: true, showOnlineBillPay: true });
  await page.route('**/portal-account', () => undefined); // the check of the email address gets no answer
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('navigation').getByRole('button', { name: 'Billing' }).click();
  await expect(billing(page)).toContainText('You have no card on file.');
  await expect(billing(page).locator('kpt-billing-history')).toContainText('$0.00');
  await expect(billing(page)).not.toContainText('Last payment');
  await look(page, 'billing-nothing-yet');
  await billing(page).getByRole('button', { name: 'Payment history' }).dblclick();
  await expect(history(page)).toContainText('Your payments will show up here.');
  await look(page, 'billing-history-empty');
});

test('somebody who only pays for a patient sees the bills, and is sent there from pages that are closed', async ({
  page,
}) => {
  await signIn(page, 'frank');
  await page.getByRole('button', { name: 'Open: Lena Weber' }).click();
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, '/app/pages/billing');
  await expect(billing(page)).toContainText(/Over 120 days\s*Past-due charges\s*\$80.00/);
  await goTo(page, '/app/pages/resources');
  await expect(page).toHaveURL(/billing$/);
});
