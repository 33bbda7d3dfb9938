/*
 * Presses the browser's Back and Forward while a message, form, check-in, payment or card is open,
 * and checks that only the top layer reacts. Most tests begin with `open`, which puts a page above
 * the dashboard in the history. Closing a layer must therefore leave the URL at that page, and
 * only a further Back may reach the dashboard. Tests that need other data change the `practice`
 * fixture before signing in, so that the app loads it that way.
 */
import type { Page } from '@playwright/test';
import { awake, button, expect, goTo, look, signIn, test } from './walk.ts';

const maya = 'patient-1001';
/**
 * Without `exact`, a role name matches as a substring and in either case.
 */
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });
const isAt = (page: Page, place: string) => expect(page).toHaveURL(`/app/pages/${place}`);

test.slow();
test.use({ timezoneId: awake('America/New_York', 'America/Los_Angeles') });

/**
 * Waiting for the welcome heading first makes sure the dashboard has loaded and lies directly
 * below `place` in the history, which the tests ending at 'dashboard' count on.
 */
async function open(page: Page, place: string): Promise<void> {
  await signIn(page, 'maya');
  await expect(heading(page, 'Welcome, Maya')).toBeVisible();
  await goTo(page, `/app/pages/${place}`);
  await isAt(page, place);
}

test('the browser’s Back asks before a message goes, and then leads back', async ({ page }) => {
  await open(page, 'messages');
  await button(page, 'Write a message').click();
  const recipients = page.locator('kpt-option-list');
  // Back must not come before the list is up, or it would leave the page instead of closing the
  // list.
  await expect(recipients).toBeVisible();
  await page.goBack();
  await expect(recipients).toHaveCount(0);
  const text = page.getByRole('textbox', { name: 'Message' });
  await text.fill('Hello');
  const question = page.getByRole('alertdialog');
  // The second round shows that Cancel put the history step back: if the first Back had used it
  // up, the next one would leave the page without asking.
  for (let times = 1; times <= 2; times++) {
    await page.goBack();
    await question.getByRole('button', { name: 'Cancel' }).click();
    await expect(question).toHaveCount(0);
    await isAt(page, 'messages');
    await expect(text).toHaveValue('Hello');
  }
  await page.goBack();
  await question.getByRole('button', { name: 'Delete' }).click();
  await expect(text).toHaveCount(0);
  await isAt(page, 'messages');
  await page.goBack();
  await isAt(page, 'dashboard');
  await page.goForward();
  await isAt(page, 'messages');
});

test('Back, pressed twice at once, and Forward leave the page below an open message alone', async ({ page }) => {
  await open(page, 'messages');
  // Going to billing and back leaves billing ahead in the history, where the later Forward must
  // not reach it while the message is open.
  await goTo(page, '/app/pages/billing');
  await expect(page.locator('kpt-billing')).toBeVisible();
  await page.goBack();
  await expect(page.locator('kpt-billing')).toHaveCount(0);
  await button(page, 'Write a message').click();
  await button(page, 'Close').click();
  const text = page.getByRole('textbox', { name: 'Message' });
  await text.fill('Hello');
  // `history.back()` only queues a step, so both are requested before the app can answer the
  // first. Two `page.goBack()` calls would wait in between.
  await page.evaluate(() => {
    history.back();
    history.back();
  });
  const question = page.getByRole('alertdialog');
  await question.getByRole('button', { name: 'Cancel' }).click();
  await expect(question).toHaveCount(0);
  await page.goForward();
  await isAt(page, 'messages');
  await expect(text).toHaveValue('Hello');
  await expect(page.locator('kpt-billing')).toHaveCount(0);
});

test('a form that is being signed stays until the patient has said so, and is signed once', async ({ page }) => {
  await open(page, 'clinical-forms');
  const forms = page.locator('kpt-clinical-forms');
  // Locators are looked up anew at each use, so this one can later prove that no form is left to
  // start once the button says 'View'.
  const start = forms.getByRole('button', { name: 'Start: Treatment plan for the winter' });
  await start.click();
  const form = page.frameLocator('kpt-embedded-page iframe');
  await form.getByRole('checkbox').check();
  await page.goBack();
  const question = page.getByRole('alertdialog', { name: 'Close this page?' });
  await expect(question).toBeVisible();
  await look(page, 'back-from-form');
  await question.getByRole('button', { name: 'Cancel' }).click();
  await expect(question).toHaveCount(0);
  await isAt(page, 'clinical-forms');
  // The tick lives in the frame's document, so it also shows that Cancel didn't load the form
  // again.
  await expect(form.getByRole('checkbox')).toBeChecked();
  await form.getByRole('button').click();
  await expect(page.locator('kpt-embedded-page')).toHaveCount(0);
  await expect(forms.getByRole('button', { name: 'View: Treatment plan for the winter' })).toBeVisible();
  await expect(start).toHaveCount(0);
  await page.goBack();
  await isAt(page, 'dashboard');
});

test('Back closes a check-in, and the appointment below it stays', async ({ page }) => {
  await signIn(page, 'maya');
  await page.getByRole('button', { name: 'Check in: ' }).click();
  const checkIn = page.locator('kpt-checkin');
  await expect(button(page, 'Yes, check me in')).toBeVisible();
  await page.goBack();
  await expect(checkIn).toHaveCount(0);
  await isAt(page, 'dashboard');
  // Checking in a second time proves that Back only closed the dialog and left the appointment
  // open for it.
  await page.getByRole('button', { name: 'Check in: ' }).click();
  await button(page, 'Yes, check me in').click();
  await expect(page.locator('kpt-dashboard')).toContainText('Checked in');
});

test('Back doesn’t return to pages that have nothing to show any more', async ({ page }) => {
  await open(page, 'billing');
  for (const [gone, next] of [
    ['pages/appointments/detail/1', 'pages/appointments'],
    ['pages/appointments/checkin/1', 'pages/appointments'],
    ['pages/appointments/available-appointment', 'pages/appointments/request-appointment'],
    ['insurance-photo', 'pages/dashboard'],
  ] as const) {
    await goTo(page, `/app/${gone}`);
    await expect(page).toHaveURL(`/app/${next}`);
    // One Back must reach billing: from 'insurance-photo', the app moves on to the dashboard, and
    // an entry left for the photo would only lead there again.
    await page.goBack();
    await isAt(page, 'billing');
  }
});

test('an appointment’s payment page that Forward brings back is for the balance alone', async ({ page, practice }) => {
  // Keeps the first appointment alone; the array matched at the end must then have exactly one
  // element.
  practice.appointments[maya]?.splice(1);
  Object.assign(practice.practices[7] ?? {}, { requirePaymentForSelfCheckIn: true, hasAutoCC: true });
  await signIn(page, 'maya');
  await page.locator('kpt-dashboard').getByRole('button', { name: 'Dr. Elena Ruiz' }).click();
  await expect(page.locator('kpt-dashboard')).toBeHidden();
  await button(page, 'Make a payment').click();
  await expect(button(page, 'Pay $25.00')).toBeVisible();
  await page.goBack();
  await expect(page.locator('kpt-payment')).toHaveCount(0);
  await page.goForward();
  // The first visit offered the copay of $25.00; after Forward the page offers $145.00, and the
  // copay is still 25 once that is paid.
  await button(page, 'Pay $145.00').click();
  await button(page, 'Yes, pay now').click();
  await button(page, 'All done').click();
  expect(practice.appointments[maya]).toMatchObject([{ copay: 25 }]);
});

test('Back asks before it closes a card that was changed', async ({ page }) => {
  await open(page, 'payment');
  await button(page, 'Edit card').click();
  const city = page.getByLabel('City');
  await city.fill('Reno');
  await page.goBack();
  const question = heading(page, 'Leave without saving?');
  await expect(question).toBeVisible();
  await look(page, 'back-from-card');
  await button(page, 'Keep editing').click();
  await expect(question).toHaveCount(0);
  await expect(city).toHaveValue('Reno');
  await page.goBack();
  await button(page, 'Discard my changes').click();
  await expect(city).toHaveCount(0);
  await isAt(page, 'payment');
});

test('Back leaves a card alone while its number is entered, and asks before that is lost', async ({ page }) => {
  await open(page, 'billing');
  await button(page, 'Add a card').click();
  await button(page, 'Enter card details').click();
  const processor = page.frameLocator('iframe');
  await processor.getByLabel('Card number').fill('4000000000001234');
  // This Back must do nothing: the frame's button still works afterwards, and the last digits of
  // the number typed, 1234, arrive in the form.
  await page.goBack();
  await processor.getByRole('button', { name: 'Use this card' }).click();
  await expect(page.getByLabel('Last 4 digits')).toHaveValue('1234');
  await page.goBack();
  await button(page, 'Keep editing').click();
  await expect(page.getByLabel('Last 4 digits')).toHaveValue('1234');
  await isAt(page, 'billing');
});
