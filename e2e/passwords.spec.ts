import { expect, expectSameRefusal, fillIn, goTo, look, signIn, test } from './walk.ts';

const newPassword = 'Passw0rd';

test('somebody who has forgotten the password signs in by a mailed link', async ({ page, practice }) => {
  await page.goto('/login/login');
  await page.getByRole('button', { name: 'Use my password' }).click();
  await page.getByRole('button', { name: 'I forgot my password' }).click();
  const forgotten = page.locator('kpt-forgot-password'); // the page before has the same fields
  await forgotten.getByLabel('Email').fill('maya@example.com');
  const send = () => forgotten.getByRole('button', { name: 'Email me a link' }).click();
  await page.route('**/send-email-login-token', (route) => route.fulfill({ status: 500 }), { times: 2 });
  await send();
  await expectSameRefusal(page, send);
  await send();
  await expect(page.getByRole('heading', { name: 'Check your email' })).toBeVisible();
  await page.goto(practice.mails[0]?.links?.browser ?? '');
  await page.getByRole('button', { name: 'Don’t allow' }).click();
  await expect(page).toHaveURL('/app/pages/dashboard');
});

test('somebody who remembers the password before the link is mailed stays on the sign-in page', async ({ page }) => {
  await page.route('**/send-email-login-token', () => undefined); // never answers
  await page.goto('/login/forgot-password');
  await page.getByLabel('Email').fill('maya@example.com');
  const sent = page.waitForRequest('**/send-email-login-token');
  await page.getByRole('button', { name: 'Email me a link' }).click();
  await sent;
  const dropped = page.waitForEvent('requestfailed', (request) => request.url().endsWith('/send-email-login-token'));
  await page.getByRole('button', { name: 'Use my password' }).click();
  await dropped;
});

test('a mailed key leads to a new password, once', async ({ page, practice }) => {
  test.slow();
  await page.goto('/reset-password');
  await page.getByLabel('User name').fill('maya');
  await page.getByLabel('Email').fill('maya@example.com');
  await page.route('**/password-reset', (route) => route.fulfill({ status: 500 }), { times: 2 });
  const send = () => page.getByRole('button', { name: 'Email me a link' }).click();
  await send();
  await expect(page.getByRole('alert')).toContainText('We couldn’t send your request');
  await expect(page.getByLabel('User name')).toHaveValue('maya');
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await look(page, 'reset-password-failed');
  await expectSameRefusal(page, send);
  await send();
  await expect(page.getByText('a link is on its way')).toBeVisible();

  const link = practice.mails[0]?.links?.browser ?? '';
  await page.goto(link);
  await expect(page.getByText('Harbor Lane')).toBeVisible();
  await page.getByLabel('New password *', { exact: true }).fill(newPassword);
  await page.getByLabel('New password again').fill('Passw0r');
  await page.getByLabel('New password again').blur();
  await expect(page.getByText('The two passwords aren’t the same.')).toBeVisible();
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await look(page, 'reset-password');
  await page.getByLabel('New password again').fill(newPassword);
  await page.getByRole('button', { name: 'Save new password' }).click();
  await expect(page.getByText('Your new password is saved.')).toBeVisible();

  await page.goto(link);
  await expect(page.getByText('This link no longer works.')).toBeVisible();
  await page.getByRole('button', { name: 'Sign in' }).click();
  await page.getByRole('button', { name: 'Use my password' }).click();
  await fillIn(page, 'maya', newPassword);
  await page.getByRole('button', { name: 'Don’t allow' }).click();
  await expect(page).toHaveURL('/app/pages/dashboard');
});

test('a link that no longer works leaves everybody signed in', async ({ page }) => {
  await signIn(page, 'maya');
  await expect(page).toHaveURL('/app/pages/dashboard');
  await goTo(page, '/reset-password/harbor-lane/old-key');
  await expect(page.getByText('This link no longer works.')).toBeVisible();
  await expect(page).toHaveURL('/app/pages/dashboard');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
});

test('a request for somebody unknown looks like any other', async ({ page, practice }) => {
  await page.goto('/reset-password');
  await page.getByLabel('User name').fill('nobody');
  await page.getByLabel('Email').fill('nobody@example.com');
  await page.getByRole('button', { name: 'Email me a link' }).click();
  await expect(page.getByText('a link is on its way')).toBeVisible();
  await expect(page).toHaveURL('/login');
  expect(practice.mails).toEqual([]);
});

test('a typed password is not lost by accident, and a saved one counts', async ({ page, practice }) => {
  await signIn(page, 'maya');
  await expect(page).toHaveURL('/app/pages/dashboard');
  await goTo(page, '/app/pages/my-account/change-password');
  await page.getByLabel('New password').fill(newPassword);
  await page.getByLabel('Password again').fill(newPassword);
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'Stay and finish' }).click();
  await expect(page.getByRole('button', { name: 'Stay and finish' })).toBeHidden();
  await look(page, 'change-password');
  await page.route('**/users/*/password', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await page.getByRole('button', { name: 'Save' }).click(); // saved, but the answer gets lost
  await expect(page.getByText('We don’t know whether your new password was saved.')).toBeVisible();
  const held = Promise.withResolvers<undefined>();
  await page.route('**/users/*/password', (route) => held.promise.then(() => route.continue()));
  await page.getByRole('button', { name: 'Save' }).click();
  const veil = page.getByRole('dialog', { name: 'Please wait' });
  await expect(veil).toBeFocused();
  await page.keyboard.press('Shift+Tab');
  await expect(veil).toBeFocused();
  await page.goBack();
  await expect(page).toHaveURL('/app/pages/my-account/change-password');
  await expect(page.getByRole('heading', { name: 'Leave without saving?' })).toHaveCount(0);
  held.resolve(undefined);
  await expect(page.getByText('Your password is changed.')).toBeVisible();
  await expect(page).toHaveURL('/app/pages/my-account');
  expect(practice.users[0]?.password).toBe(newPassword);
});
