import type { Page } from '@playwright/test';
import { codeOf, expect, fillIn, goTo, look, signIn, test } from './walk.ts';

const wentWrong = 'Something went wrong on our side';

const failOnce = (page: Page, address: string, status = 500) =>
  page.route(address, (route) => route.fulfill({ status }), { times: 1 });

async function expectSignedOut(page: Page): Promise<void> {
  await goTo(page, '/app/pages/dashboard');
  await expect(page).toHaveURL(/\/login\?returnUrl/);
}

async function mailLink(page: Page, name = 'maya'): Promise<void> {
  await page.goto('/login/login');
  await page.getByLabel('Email address').fill(`${name}@example.com`);
  await page.getByRole('button', { name: 'Email me a link' }).click();
  await expect(page.getByRole('heading', { name: 'Check your email' })).toBeVisible();
}

test('a mailed link is only blamed when it is no good', async ({ page, practice }) => {
  await mailLink(page);
  const link = practice.mails[0]?.links?.browser ?? '';
  const redeemed = '**/get-token-from-password-key*';
  await page.route(redeemed, (route) => route.fulfill({ status: 401, json: { locked: true } }), { times: 1 });
  await page.goto(link);
  await expect(page.getByRole('alert')).toContainText('This account is locked for now.');
  await page.route(redeemed, (route) => route.abort(), { times: 1 });
  await failOnce(page, '**/portal-account');
  await page.goto(link);
  for (let tries = 1; tries <= 2; tries++) {
    await expect(page.getByText('We couldn’t sign you in yet')).toBeVisible();
    if (tries === 1) await look(page, 'link-unanswered');
    await page.getByRole('button', { name: 'Try again' }).click();
  }
  await page.getByRole('button', { name: 'Don’t allow' }).click();
  await expect(page).toHaveURL('/app/pages/dashboard');
});

for (const [name, lost, nextPage] of [
  ['maya', 'kpt-main-menu', 'kpt-main-menu'],
  ['maya', 'as EmailHeadsUpService', 'kpt-main-menu'],
  ['tom', 'kpt-onboarding', 'kpt-onboarding'],
  ['sam', 'kpt-select-account', 'kpt-select-account'],
] as const) {
  test(`a mailed link is still good when the code with “${lost}” gets lost`, async ({ page, practice }) => {
    await mailLink(page, name);
    const code = codeOf(lost);
    await page.route(code, (route) => route.abort());
    await page.goto(practice.mails[0]?.links?.browser ?? '');
    await page.getByRole('button', { name: 'Don’t allow' }).click();
    await expect(page.getByText('We couldn’t sign you in yet')).toBeVisible();
    await page.unroute(code);
    await page.getByRole('button', { name: 'Try again' }).click();
    await expect(page.locator(nextPage)).toBeVisible();
    await expect(page.locator('ion-alert')).toHaveCount(0); // no restart, which would use up the link
  });
}

test('a mailed link needs no restart when only a minor part gets lost', async ({ page, practice }) => {
  await mailLink(page);
  const question = page.getByRole('alertdialog', { name: 'This part couldn’t be loaded' });
  await page.route(codeOf('as startTapClick'), (route) => route.abort(), { times: 1 });
  await page.route(codeOf('kpt-login-authorize'), async (route) => {
    await question.waitFor();
    await route.continue();
  });
  await page.goto(practice.mails[0]?.links?.browser ?? '');
  await page.getByRole('button', { name: 'Don’t allow' }).click();
  await expect(page).toHaveURL('/app/pages/dashboard');
  await expect(question).toHaveCount(0);
});

test('a gap in the connection before the first question costs nobody the session', async ({ page, practice }) => {
  Object.assign(practice.practices[7] ?? {}, { skipPreviouslyCompletedFields: true });
  let tries = 0;
  await page.route('**/onboarding-questions/skipped', (route) => (++tries > 3 ? route.continue() : route.abort()));
  await page.route(codeOf('kpt-progress-steps'), (route) => route.abort(), { times: 1 });
  await page.clock.install();
  await signIn(page, 'tom');
  for (const failures of [1, 2, 3]) {
    await expect.poll(() => tries).toBe(failures);
    await page.clock.runFor(4000); // as long as the longest of these pauses
  }
  await expect(page.getByRole('button', { name: 'Start' })).toBeVisible();
});

test('somebody who turns back during a sign-in is not signed in, and nothing follows', async ({ page }) => {
  await page.goto('/');
  await page.getByRole('button', { name: 'Sign in' }).click();
  await page.getByRole('button', { name: 'Use my password' }).click();
  await fillIn(page, 'maya');
  const question = page.getByRole('button', { name: 'Don’t allow' });
  await expect(question).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toHaveCount(1); // the first page leads on to a new one
  await expect(question).toHaveCount(0);
  await expectSignedOut(page);
});

test('somebody who goes back from the choice of an account is not signed in', async ({ page }) => {
  await signIn(page, 'sam');
  await expect(page.getByRole('heading', { name: 'Choose an account' })).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  await expectSignedOut(page);
});

test('somebody who leaves the page of a mailed key to a new password is not signed in', async ({ page, practice }) => {
  await page.goto('/reset-password');
  await page.getByLabel('User name').fill('maya');
  await page.getByLabel('Email').fill('maya@example.com');
  await page.getByRole('button', { name: 'Email me a link' }).click();
  await expect(page.getByText('a link is on its way')).toBeVisible();
  await page.goto(practice.mails[0]?.links?.browser ?? '');
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await page.goBack();
  await expect(page).toHaveURL(/\/login/);
  await expectSignedOut(page);
});

test('somebody who waits for an answer is told of a failure', async ({ page }) => {
  await failOnce(page, '**/select-account', 404);
  await signIn(page, 'sam');
  await page.getByRole('button', { name: /Juniper Clinic/ }).click();
  await expect(page.getByText(wentWrong)).toBeVisible();
  await page.getByRole('button', { name: 'Back to sign-in' }).click();

  await page.goto('/login/expired-link');
  await page.getByLabel('Email').fill('maya@example.com');
  await failOnce(page, '**/send-email-login-token');
  await page.getByRole('button', { name: 'Email me a link' }).click();
  await expect(page.getByText(wentWrong)).toBeVisible();
  await expect(page.getByLabel('Email')).toHaveValue('maya@example.com');
  await failOnce(page, '**/send-email-login-token', 401);
  await page.getByRole('button', { name: 'Email me a link' }).click();
  await expect(page.getByText('We couldn’t send you a link')).toBeVisible();

  await page.goto('/login/login');
  await page.getByLabel('Email address').fill('maya@example.com');
  await failOnce(page, '**/send-email-login-token', 401);
  await page.getByRole('button', { name: 'Email me a link' }).click();
  await expect(page.getByText('We couldn’t send you a link')).toBeVisible();
  await page.getByRole('button', { name: 'Email me a link' }).click();
  await expect(page.getByRole('heading', { name: 'Check your email' })).toBeVisible();
});

test('somebody who verifies an email address is told of a failure, until the next try', async ({ page, practice }) => {
  const soon = { timeout: 5000 }; // these messages stay for ten seconds
  await signIn(page, 'eva');
  await failOnce(page, '**/portal-verifications-email', 404);
  await page.getByRole('button', { name: 'Verify my email' }).click();
  await expect(page.getByText(wentWrong)).toBeVisible();
  await page.getByRole('button', { name: 'Verify my email' }).click();
  await expect(page.getByLabel('Digit 1 of 6')).toBeFocused();
  await expect(page.getByText(wentWrong)).toHaveCount(0, soon);
  await page.keyboard.type(practice.mails[0]?.text ?? '');
  await failOnce(page, '**/email-verifications', 500);
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByText(wentWrong)).toBeVisible();
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByRole('heading', { name: 'Welcome, Eva' })).toBeVisible();
  await expect(page.getByText(wentWrong)).toHaveCount(0, soon);
});
