import type { Page } from '@playwright/test';
import { answerRequest } from '../sandbox/telehealth/provider.ts';
import { endVisit } from '../sandbox/telehealth/visits.ts';
import { askToJoin } from './in-visit.ts';
import { expect, fillIn, goTo, signIn, test } from './walk.ts';

const dashboard = /\/app\/pages\/dashboard$/;
const tokenService = '**/portal/v1/oauth';

async function signInAndAllowFace(page: Page): Promise<void> {
  await page.goto('/login/login');
  await page.getByRole('button', { name: 'Use my password' }).click();
  await fillIn(page, 'maya');
  await page.getByRole('button', { name: 'Allow', exact: true }).click();
  await expect(page).toHaveURL(dashboard);
}

/** What the device keeps, by name. */
const kept = (page: Page) =>
  page.evaluate(() => {
    const values = [sessionStorage, localStorage].flatMap((store) => Object.entries<string>(store));
    const ours = values.filter(([name]) => name.startsWith('tarnel/tarnel_db/'));
    return Object.fromEntries(ours.map(([name, value]) => [name.split('/').at(-1), value])) as Record<string, string>;
  });

test('the token service is down while a patient types: nothing is lost, and the next tap works', async ({
  page,
  practice,
}) => {
  test.slow();
  await signInAndAllowFace(page);
  await goTo(page, '/app/pages/my-account/change-password');
  await page.getByLabel('New password').fill('Passw0rd');
  await page.getByLabel('Password again').fill('Passw0rd');
  practice.tokensValidFrom = Date.now();
  await page.route(tokenService, (route) => route.fulfill({ status: 500 }));
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.locator('ion-toast')).toContainText('Something went wrong on our side.');
  await expect(page.getByLabel('New password')).toHaveValue('Passw0rd');
  await page.unroute(tokenService);
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Your password is changed.')).toBeVisible();

  await page.goto('/login/login'); // signs in by face without a tap
  await expect(page).toHaveURL(dashboard);
});

/** Waits five minutes without a touch; the app asks before. */
async function expectToBeSignedOut(page: Page): Promise<void> {
  await page.clock.fastForward(285_000);
  await expect(page.getByRole('button', { name: 'Stay signed in' })).toBeVisible();
  await page.clock.fastForward(15_000);
  await expect(page.getByRole('heading', { name: 'Sign in' })).toHaveCount(1); // a new page may take the place of the last
  await expect(page.locator('ion-modal, ion-alert, ion-loading')).toHaveCount(0);
  expect(Object.keys(await kept(page))).not.toContain('current-user_token');
}

for (const [name, step] of [
  ['maya', 'question about face and finger'],
  ['maya', 'new terms of use'],
  ['sam', 'choice of an account'],
  ['eva', 'question about the e-mail address'],
] as const) {
  test(`nobody who leaves the phone at the ${step} stays signed in`, async ({ page, practice }) => {
    if (step === 'new terms of use') practice.termsUid = 'terms-2';
    await page.clock.install();
    await page.goto('/login/login');
    await page.getByRole('button', { name: 'Use my password' }).click();
    await fillIn(page, name);
    const refuse = page.getByRole('button', { name: 'Don’t allow' });
    if (step.includes('face')) await expect(refuse).toBeVisible();
    else {
      await refuse.click();
      await expect(page.locator('kpt-accept-terms-use, kpt-select-account, kpt-email-heads-up')).toBeVisible();
    }
    await expectToBeSignedOut(page);
  });
}

test('nobody who puts the phone down when the provider has ended the visit stays signed in', async ({ page }) => {
  await page.clock.install();
  endVisit(await askToJoin(page));
  await expect(page.getByRole('heading', { name: 'Your visit has ended' })).toBeVisible();
  await expectToBeSignedOut(page);
});

test('nobody whose visit ends while the phone is put away stays signed in', async ({ page }) => {
  await page.clock.install();
  const visit = await askToJoin(page);
  await page.evaluate(() => {
    window.requestAnimationFrame = () => 0; // no browser draws a page that nobody sees
  });
  answerRequest(visit, visit.patients[0], false);
  await expect(page).toHaveURL(dashboard);
  await page.clock.fastForward('00:06:00');
  await expect(page).toHaveURL(/login/);
});

test('an ordinary sign-out is no error', async ({ page }) => {
  const errors: string[] = [];
  page.on('console', (message) => {
    if (message.type() === 'error') errors.push(message.text());
  });
  await signIn(page, 'maya');
  await expect(page.locator('kpt-dashboard')).toContainText('$145.00');
  await page.waitForLoadState('networkidle');
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: 'Log out' }).click();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  await page.waitForTimeout(500); // open requests have ended by then
  expect(errors).toEqual([]);
});

test('a patient who signs out while tokens are renewed signs in by face again', async ({ page, practice }) => {
  test.slow();
  await signInAndAllowFace(page);
  practice.tokensValidFrom = Date.now();
  await page.route(tokenService, async (route) => {
    await page.waitForTimeout(1000);
    await route.continue();
  });
  const renewal = page.waitForRequest(tokenService);
  await page.getByRole('button', { name: 'Appointments', exact: true }).click();
  await renewal;
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: 'Log out' }).click();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  await page.reload();
  await expect(page).toHaveURL(dashboard);
});

test('a refused session leaves nothing of the patient on the phone for the next one', async ({ page, practice }) => {
  test.slow();
  await signInAndAllowFace(page);
  practice.tokensValidFrom = Date.now();
  practice.refreshTokens.clear();
  await goTo(page, '/app/pages/appointments'); // home's requests may have ended the session already
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  const left = await kept(page);
  expect(Object.keys(left).filter((name) => !name.startsWith('device_'))).toEqual(['user_1001_patient-count']);
  expect(JSON.stringify(left)).not.toContain('Tran');

  await signIn(page, 'tom');
  await expect(page).toHaveURL(/onboarding/);
  expect(JSON.stringify(await kept(page))).not.toContain('Tran');
});
