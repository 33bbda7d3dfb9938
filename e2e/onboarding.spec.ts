import type { Page, Route } from '@playwright/test';
import type { state } from '../sandbox/state.ts';
import { button, expect, fillIn, goTo, look, loseCode, signIn, test } from './walk.ts';

const ana = 'patient-1013';
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });
const isComplete = (practice: typeof state) =>
  practice.users.flatMap(({ accounts }) => accounts).find(({ patientUid }) => patientUid === ana)
    ?.isCompletedOnboarding;

test.slow();

/** Paul pays for Ana, whose insurance the practice knows: he is asked for a card only. */
test.beforeEach(({ practice }) => {
  Object.assign(practice.practices[7] ?? {}, { skipPreviouslyCompletedFields: true });
  Object.assign(practice.patients[ana] ?? {}, { insurances: [{}] });
});

async function begin(page: Page): Promise<void> {
  await signIn(page, 'paul');
  await page.getByText('Ana Silva').click();
}

test('somebody who only pays puts a card on file, once, and gets in although the end fails at first', async ({
  page,
  practice,
}) => {
  await begin(page);
  await expect(heading(page, 'Next: a card on file')).toBeVisible();
  await look(page, 'onboarding-next-up');
  await button(page, 'Continue').click();
  await expect(page.getByText('Question 1 of 1')).toBeVisible();
  await expect(button(page, 'Next')).toBeDisabled();
  await look(page, 'onboarding-card');
  await button(page, 'Enter card details').click();
  await page.frameLocator('iframe').getByRole('button', { name: 'Use this card' }).click();

  let tries = 0;
  await page.route('**/payment-cards', async (route) => {
    if (route.request().method() !== 'POST' || ++tries > 2) return route.fallback();
    if (tries === 2) await route.fetch(); // the practice keeps the card, and its answer gets lost
    return route.fulfill({ status: 500 });
  });
  await button(page, 'Next').click();
  await expect(page.getByText('There was an error adding the card')).toBeVisible();
  await page.route('**/onboarding-complete', (route) => route.fulfill({ status: 500 }), { times: 1 });
  await button(page, 'Next').dblclick();
  await expect(page.getByText('Something went wrong on our side').last()).toBeVisible();
  await expect(heading(page, 'Next: a card on file')).toBeVisible();
  await button(page, 'Continue').click();
  await expect(heading(page, 'Thank you')).toBeVisible();
  await expect(page.locator('ion-toast')).toHaveCount(0);
  await look(page, 'onboarding-thank-you');
  await expect(page).toHaveURL('/app/pages/dashboard');
  expect(practice.billing[ana]?.cards).toHaveLength(1);
  expect(isComplete(practice)).toBe(true);
});

test('a card is kept once, though the code of the next page doesn’t come at first', async ({ page, practice }) => {
  const bringBack = await loseCode(page, 'ThankYouModule');
  await begin(page);
  await button(page, 'Continue').click();
  await button(page, 'Enter card details').click();
  await page.frameLocator('iframe').getByRole('button', { name: 'Use this card' }).click();
  await button(page, 'Next').click();
  await button(page, 'Not now').click();
  await bringBack();
  await button(page, 'Continue').click();
  await expect(heading(page, 'Thank you')).toBeVisible();
  expect(practice.billing[ana]?.cards).toHaveLength(1);
});

test('every other address of the questions leads to the open one, and what was typed stays', async ({ page }) => {
  // Keeps the form from being filled in.
  await page.route('**/billing-info', (route) => route.fulfill({ status: 500 }));
  await begin(page);
  await expect(heading(page, 'Next: a card on file')).toBeVisible();
  await page.goBack();
  await button(page, 'Continue').click();
  const typed = {
    'First name *': 'Paul',
    'Last name *': 'Silva',
    'Street 1 *': '1 Pine Way',
    City: 'Oakland',
    'Zip *': '94601',
  };
  for (const [label, text] of Object.entries(typed)) await page.getByLabel(label).fill(text);
  await button(page, 'Enter card details').click();
  await page.frameLocator('iframe').getByRole('button', { name: 'Use this card' }).click();
  await button(page, 'Skip this step').click();
  await button(page, 'Keep editing').click();
  await page.goBack();
  await goTo(page, '/onboarding');
  await goTo(page, '/onboarding/thank-you/all-done');
  await expect(page).toHaveURL('/onboarding/credit-card-info/card-details');
  await expect(page.getByLabel('City')).toHaveValue('Oakland');
  await expect(page.getByText('Question 1 of 1')).toBeVisible();
  await button(page, 'Next').click();
  await expect(heading(page, 'Thank you')).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL('/app/pages/dashboard');
});

test('an end that fails where nothing was asked offers another try', async ({ page, practice }) => {
  Object.assign(practice.practices[7] ?? {}, { hasBilling: false });
  await page.route('**/onboarding-complete', (route) => route.fulfill({ status: 500 }), { times: 1 });
  await begin(page);
  await expect(page.getByText('We couldn’t finish')).toBeVisible();
  await look(page, 'onboarding-not-finished');
  await button(page, 'Try again').click();
  await expect(page).toHaveURL('/app/pages/dashboard');
});

test('a patient who is signed out because the questions can’t be had reads why', async ({ page }) => {
  await page.route('**/onboarding-questions/skipped', (route) => route.fulfill({ status: 500 }));
  await begin(page);
  await expect(heading(page, 'Sign in')).toBeVisible();
  await expect(page.locator('ion-toast')).toBeVisible();
  await look(page, 'onboarding-not-begun');
});

test('after a session that the practice has ended no open question is passed over', async ({ page, practice }) => {
  await begin(page);
  await button(page, 'Continue').click();
  await expect(page.getByLabel('City')).toHaveValue('San Jose'); // no request of the page is left to end the session
  practice.tokensValidFrom = Date.now();
  practice.refreshTokens.clear();
  await button(page, 'Skip this step').click();
  await expect(heading(page, 'Sign in')).toBeVisible();
  await begin(page);
  await expect(heading(page, 'Next: a card on file')).toBeVisible();
  expect(isComplete(practice)).toBe(false);

  practice.billing[ana]?.cards.push(...(practice.billing['patient-1001']?.cards ?? [])); // on another device
  await button(page, 'Continue').click();
  await expect(heading(page, 'Thank you')).toBeVisible();
});

test('a patient who was signed out at a question and comes back saves the new answer, and is asked the next one', async ({
  page,
  practice,
}) => {
  Object.assign(practice.patients[ana] ?? {}, { insurances: [] });
  await page.clock.install();
  await begin(page);
  await button(page, 'Continue').click();
  await expect(page.getByText('Question 1 of 1')).toBeVisible();
  for (const time of [285_000, 15_000]) await page.clock.fastForward(time);
  await button(page, 'Use my password').click();
  await fillIn(page, 'paul');
  await page.getByText('Ana Silva').click();
  await button(page, 'Continue').click();
  await page.getByRole('button', { name: 'Insurance company' }).click();
  await page.getByRole('searchbox').fill('Self pay');
  await page.keyboard.press('Enter');
  await button(page, 'Next').click();
  await expect(heading(page, 'Next: a card on file')).toBeVisible();
  expect(practice.patients[ana]?.insurances).toMatchObject([{ insuranceName: 'Self pay' }]);
});

for (const [what, request, isInsured, ...taps] of [
  ['the questions', 'GET **/onboarding-questions/skipped', true],
  ['the cards on file', 'GET **/payment-cards', true, 'Continue'],
  ['the cards on file, after the insurance', 'GET **/payment-cards', false, 'Continue', 'Skip this step'],
  ['a new card', 'POST **/payment-cards', true, 'Continue', 'Enter card details', 'Use this card', 'Next'],
] as const) {
  test(`a late answer about ${what} doesn’t lead on a patient who has left`, async ({ page, practice }) => {
    Object.assign(practice.patients[ana] ?? {}, { insurances: isInsured ? [{}] : [] });
    practice.billing[ana]?.cards.push(...(practice.billing['patient-1001']?.cards ?? []));
    const [method, address = ''] = request.split(' ');
    const held = new Promise<Route>((resolve) => {
      void page.route(address, async (route) => {
        if (route.request().method() === method) resolve(route);
        else await route.fallback();
      });
    });
    await begin(page);
    for (const name of taps) {
      const place = name === 'Use this card' ? page.frameLocator('iframe') : page;
      await place.getByRole('button', { name }).click();
    }
    const route = await held;
    await page.route(address, (later) => later.continue());
    const discard = button(page, 'Discard my changes');
    await page.addLocatorHandler(discard, () => discard.click());
    await goTo(page, '/settings');
    await expect(heading(page, 'Settings')).toBeVisible();
    await route.fulfill({ response: await route.fetch() });
    practice.billing[ana]?.cards.splice(0); // with a card on file, the next start would ask for none
    await button(page, 'Done').click();
    await expect(heading(page, isInsured ? 'Next: a card on file' : 'First: the patient’s insurance')).toBeVisible();
  });
}
