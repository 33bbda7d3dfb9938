import type { Page } from '@playwright/test';
import { test as onPhone } from './phone.ts';
import { expect, expectSameRefusal, goTo, look, test } from './walk.ts';

async function chooseBirthDate(page: Page): Promise<void> {
  const field = page.getByRole('button', { name: 'When were you born?' });
  await field.click();
  for (const part of ['1990', 'April', '12']) {
    await page.locator('ion-picker-column-option').getByText(part, { exact: true }).click();
  }
  await page.getByRole('button', { name: 'Done' }).click();
  await expect(field).toContainText('04/12/1990');
}

const next = (page: Page) => page.getByRole('button', { name: 'Next', exact: true });

async function setUpAccount(page: Page, getCode: () => string | undefined): Promise<void> {
  await expect(page.getByRole('heading', { name: 'Set up your account' })).toBeVisible();
  await page.getByRole('button', { name: 'Verify my email' }).click();
  await expect(page.getByLabel('Digit 1 of 6')).toBeFocused();
  await page.keyboard.type(getCode() ?? '');
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expect(page.getByText('Email verified')).toBeVisible();
  await page.getByLabel('Password *', { exact: true }).fill('Passw0rd');
  await page.getByLabel('Password again').fill('Passw0r');
  await page.getByLabel('Password again').blur();
  await expect(page.getByText('Password does not match')).toBeVisible();
  await page.getByLabel('Password again').fill('Passw0rd');
}

for (const timezoneId of ['America/Los_Angeles', 'Asia/Tokyo']) {
  test.describe(timezoneId, () => {
    test.use({ timezoneId });

    test('a new patient gets an account', async ({ page, practice }) => {
      test.slow();
      await page.goto('/');
      await page.getByRole('button', { name: 'Activate account' }).click();
      await page.getByRole('button', { name: 'Enter my code' }).click();
      await page.getByLabel('Access code').fill('12345');
      await expect(next(page)).toBeDisabled();
      await page.getByLabel('Access code').fill('123456');
      await next(page).click();
      await chooseBirthDate(page);
      const dobCheck = page.waitForRequest('**/dob');
      await next(page).click();
      expect((await dobCheck).postDataJSON()).toMatchObject({ birthDate: '1990-04-12' });

      await setUpAccount(page, () => practice.mails.at(-1)?.text);
      await look(page, 'account-setup');
      await goTo(page, '/app/pages/appointments'); // as by a link in another mail
      await expect(page).toHaveURL('/account-setup');
      await next(page).click();
      await expect(page.getByText('Just a moment')).toBeVisible();
      await page.getByRole('button', { name: 'Don’t allow' }).click({ timeout: 10_000 });
      await expect(page).toHaveURL(/onboarding/);
      expect(practice.users.find(({ email }) => email === 'ida@example.com')).toMatchObject({ password: 'Passw0rd' });

      await page.goto('/account-setup/activate-account?code=123456'); // to many the invitation is the way in
      await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
      await page.goto('/account-setup/activate-account?code=654321'); // another child's
      await expect(page.getByLabel('Access code')).toHaveValue('654321');
    });
  });
}

onPhone('a new patient sees “Confirm” above the keyboard, and goes back for the code', async ({ page, phone }) => {
  await page.setViewportSize({ width: 360, height: 640 });
  await page.goto('/account-setup/activate-account?code=123456');
  await next(page).click();
  await chooseBirthDate(page);
  await next(page).click();
  await page.getByRole('button', { name: 'Verify my email' }).click();
  const digit = page.getByLabel('Digit 1 of 6');
  await expect(digit).toBeFocused();
  await phone.openKeyboard();
  await page.keyboard.type('123456');
  await expect(page.getByRole('button', { name: 'Confirm' })).toBeInViewport({ ratio: 1 });
  await phone.closeKeyboard();
  await phone.pressBack();
  await expect(digit).toHaveCount(0);
  await phone.pressBack();
  await expect.poll(() => phone.count('App.minimizeApp')).toBe(1);
  expect(phone.count('App.exitApp')).toBe(0);
});

test('a guardian comes by the mailed link, and the patient’s name is never markup', async ({ page, practice }) => {
  const [patient] = practice.users.find(({ accessCode }) => accessCode === '654321')?.accounts ?? [];
  Object.assign(patient ?? {}, { preferredName: '<i>Adam</i> Jr.' });
  await page.goto('/account-setup/activate-account?code=654321');
  await next(page).click();
  await expect(page.getByText('for <i>Adam</i> Jr.', { exact: true })).toBeVisible();
  await expect(page.getByText('date of birth of <i>Adam</i> Jr.')).toBeVisible();
  await look(page, 'activation-guardian');
});

test('a date of birth that didn’t fit isn’t held against the code, and a patient without a preferred name is named', async ({
  page,
  practice,
}) => {
  const [patient] = practice.users.find(({ accessCode }) => accessCode === '654321')?.accounts ?? [];
  Object.assign(patient ?? {}, { preferredName: '' });
  await page.goto('/account-setup/activate-account?code=654321');
  await next(page).click();
  await expect(page.getByText(`date of birth of ${patient?.firstName ?? '?'}.`)).toBeVisible();
  await page.getByRole('button', { name: 'Patient’s date of birth' }).click();
  await page.getByRole('button', { name: 'Done' }).click();
  await next(page).click();
  await expect(page.getByRole('alert')).toContainText('different date of birth');
  await goTo(page, '/account-setup/activate-account');
  await expect(page.getByLabel('Access code')).toBeVisible();
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('somebody who turns back half-way can sign in', async ({ page }) => {
  await page.goto('/account-setup/instructions');
  await page.getByRole('button', { name: 'Enter my code' }).click();
  await page.getByLabel('Access code').fill('123456');
  await next(page).click();
  await expect(page.getByRole('heading', { name: 'Confirm who you are' })).toBeVisible();
  await chooseBirthDate(page);
  await page.getByRole('button', { name: 'Back' }).click();
  await page.getByLabel('Access code').fill('654321');
  await next(page).click();
  await expect(page.getByRole('button', { name: 'Patient’s date of birth' })).toContainText('mm/dd/yyyy');
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Guardian account' })).toHaveCount(0);
  await look(page, 'activation-instructions');
  await page.getByRole('button', { name: 'Sign in' }).click();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
});

test('too many wrong dates lock the account, and nothing of the session stays', async ({ page }) => {
  await page.goto('/account-setup/access-code');
  await page.getByLabel('Access code').fill('999999');
  await next(page).click();
  const problem = page.getByRole('alert');
  await expect(problem).toContainText('Please check your access code');
  await expect(page.getByLabel('Access code')).toBeFocused();
  await look(page, 'wrong-access-code');
  await page.keyboard.type('123456'); // replaces the refused one
  await expect(problem).toHaveCount(0);
  await next(page).click();
  await page.getByRole('button', { name: 'When were you born?' }).click();
  await page.getByRole('button', { name: 'Done' }).click(); // takes January 1, 2000, where the picker begins
  await next(page).click();
  await expect(problem).toContainText('different date of birth');
  for (let tries = 2; tries < 5; tries++) await expectSameRefusal(page, () => next(page).click());
  await next(page).click();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  await expect(problem).toContainText('we’ve locked this account');
  await expect(page.locator('ion-toast')).toHaveCount(0); // it would go after a while
  await look(page, 'locked-activation');
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  await expect(problem).toHaveCount(0); // told once
});

test('an address that somebody else has taken meanwhile can be changed', async ({ page, practice }) => {
  test.slow();
  await page.goto('/account-setup/activate-account?code=123456');
  await next(page).click();
  await chooseBirthDate(page);
  await next(page).click();
  await setUpAccount(page, () => practice.mails.at(-1)?.text);
  Object.assign(practice.users[0] ?? {}, { email: 'ida@example.com' });
  await next(page).click();
  await expect(page.getByText('It may belong to another account')).toBeVisible({ timeout: 10_000 });
  await page.getByLabel('Email you sign in with').fill('ida.moreau@example.com');
  await expect(next(page)).toBeDisabled();
  await expect(page.getByRole('button', { name: 'Verify my email' })).toBeEnabled();
});

test('an account that was made is not reported as failed', async ({ page, practice }) => {
  test.slow();
  await page.goto('/account-setup/activate-account?code=123456');
  await next(page).click();
  await chooseBirthDate(page);
  await next(page).click();
  await setUpAccount(page, () => practice.mails.at(-1)?.text);
  await page.route('**/terms-of-uses', (route) => route.fulfill({ status: 500 }));
  await next(page).click();
  await expect(page.getByText('Your account is ready.')).toBeVisible({ timeout: 10_000 });
  await look(page, 'account-ready');
  await page.getByRole('button', { name: 'Sign in' }).click();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
});

onPhone(
  'somebody who taps the mailed link once more after the phone has closed the app begins again with its code',
  async ({ page, phone, address }) => {
    const link = `${address}/zuna/juniper/account-setup/activate-account?code=123456`;
    await phone.start(link);
    await next(page).click();
    await chooseBirthDate(page);
    await next(page).click();
    await expect(page.getByRole('heading', { name: 'Set up your account' })).toBeVisible();
    await phone.start(link);
    await expect(page.getByLabel('Access code')).toHaveValue('123456');
  },
);

onPhone(
  'the mailed link of an account that is there ends nothing, tapped or named again',
  async ({ page, phone, practice, address }) => {
    test.slow();
    const invitation = (code: string) => `${address}/zuna/juniper/account-setup/activate-account?code=${code}`;
    await phone.start(invitation('123456'));
    await next(page).click();
    await chooseBirthDate(page);
    await next(page).click();
    await setUpAccount(page, () => practice.mails.at(-1)?.text);
    await next(page).click();
    await page.getByRole('button', { name: 'Don’t allow' }).click({ timeout: 10_000 });
    const start = page.getByRole('heading', { name: 'Welcome' });
    await expect(start).toBeVisible();
    await phone.report('App.appUrlOpen', { url: invitation('123456') });
    await page.waitForTimeout(1000); // the link would have ended the session by now
    await expect(start).toBeVisible();

    await phone.startAgain();
    await expect(page.getByRole('button', { name: 'Activate account' })).toBeVisible();
    await phone.report('App.appUrlOpen', { url: invitation('654321') }); // another child's
    await expect(page.getByLabel('Access code')).toHaveValue('654321');
  },
);
