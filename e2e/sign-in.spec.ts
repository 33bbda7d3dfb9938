import { invitations } from '../sandbox/telehealth/guest-links.ts';
import { expect, expectSameRefusal, fillIn, goTo, look, signIn, test } from './walk.ts';

const dashboard = /\/app\/pages\/dashboard$/;

test('by password, after a wrong one; five wrong ones lock the account', async ({ page }) => {
  await page.goto('/');
  await page.getByRole('button', { name: 'Sign in' }).click();
  const tapped = await page.locator('ion-button', { hasText: 'Use my password' }).elementHandle();
  await tapped.tap();
  await expect(page.getByText('I forgot my password')).toBeVisible();
  expect(await tapped.textContent()).toContain('Use my password'); // other words would flash, blue from the tap
  await fillIn(page, 'maya', 'wrong');
  await expect(page.getByRole('alert')).toContainText('This email address and password don’t match');
  await expect(page.getByLabel('Password', { exact: true })).toBeFocused();
  await look(page, 'wrong-password');
  const typePassword = async (password: string) => {
    await page.keyboard.type(password); // replaces the refused one
    await page.keyboard.press('Enter');
  };
  await expectSameRefusal(page, () => typePassword('mya'));
  await typePassword('maya');
  await page.getByRole('button', { name: 'Don’t allow' }).click();
  await expect(page).toHaveURL(dashboard);

  await page.goto('/login/login');
  await page.getByRole('button', { name: 'Use my password' }).click();
  for (let tries = 1; tries <= 5; tries++) {
    const answer = page.waitForResponse(/get-token/);
    await fillIn(page, 'frank', 'wrong');
    await answer;
  }
  const locked = page.getByRole('alert').filter({ hasText: 'This account is locked for now.' });
  await expect(locked).toBeVisible();
  await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toBeFocused(); // opens no keyboard
  await look(page, 'locked-account');
  const answer = page.waitForResponse(/get-token/);
  await fillIn(page, 'frank'); // the right password doesn't help any more
  await answer;
  await expect(locked).toBeVisible();
  await expect(page.locator('ion-toast')).toHaveCount(0); // it would go after a while
});

test('every way through the sign-in pages leads to the page that was asked for', async ({ page }) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  const expectHeading = (name: string) => expect(page.getByRole('heading', { name })).toBeVisible();
  await page.goto('/app/pages/messages');
  await press('Sign in');
  await expectHeading('Sign in');
  await page.getByLabel('Email').fill('maya@example.com');
  await press('Email me a link');
  await expectHeading('Check your email');
  await press('Back');
  await expect(page).toHaveURL(/\/login\?/);
  await press('Activate account');
  await page.getByRole('banner').getByRole('button', { name: 'Sign in' }).click();
  await press('Use my password');
  await press('I forgot my password');
  await expectHeading('Forgot your password?');
  await press('Use my password');
  await expectHeading('Sign in');
  await fillIn(page, 'maya');
  await press('Don’t allow');
  await expect(page).toHaveURL('/app/pages/messages');
});

test('somebody who is refused reads it on the first screen', async ({ page }) => {
  await page.goto('/login?error=3');
  await expect(page.getByRole('alert')).toContainText('Please contact your practice.');
  await expect(page.getByText('Forbidden')).toHaveCount(0);
  await look(page, 'refused');
});

test('a refused password says why, even where the keyboard leaves little room', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 500 });
  await page.goto('/login/login');
  await page.getByRole('button', { name: 'Use my password' }).click();
  await fillIn(page, 'maya', 'wrong');
  await expect(page.getByLabel('Password', { exact: true })).toBeFocused();
  await expect(page.getByRole('alert')).toBeInViewport({ ratio: 1 });
});

test('by a mailed link, which works once', async ({ page, practice }) => {
  await page.goto('/login/login');
  await page.getByLabel('Email address').fill('maya@example.com');
  await page.getByRole('button', { name: 'Email me a link' }).click();
  await expect(page.getByRole('heading', { name: 'Check your email' })).toBeVisible();
  await look(page, 'link-sent');
  await page.setViewportSize({ width: 360, height: 640 });
  await page.addStyleTag({ content: 'html { font-size: 138% !important }' });
  await expect(page.getByText('Open it on this device')).toBeInViewport({ ratio: 1 });
  const link = practice.mails[0]?.links?.browser ?? '';
  await page.goto(link);
  await page.getByRole('button', { name: 'Don’t allow' }).click();
  await expect(page).toHaveURL(dashboard);
  await page.goto(link);
  await expect(page.getByRole('heading', { name: 'This link no longer works' })).toBeVisible();
  await look(page, 'used-link');
});

test('by face, after a reload, even when the address was changed on another device', async ({ page, practice }) => {
  const signInByPassword = async (name: string) => {
    await page.getByRole('button', { name: 'Use my password' }).click();
    await fillIn(page, name);
    await page.getByRole('button', { name: 'Allow', exact: true }).click();
    await expect(page).toHaveURL(dashboard);
  };
  const signInByFace = async () => {
    await page.goto('/login/login');
    await expect(page).toHaveURL(dashboard);
  };
  await page.goto('/login/login');
  await signInByPassword('maya');
  await signInByFace();
  const user = practice.users.find(({ email }) => email === 'maya@example.com');
  if (user) Object.assign(user, { email: 'may@example.com', password: 'may' });
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: 'Log out' }).click();
  await signInByPassword('may');
  await signInByFace();
});

test('somebody with two practices turns back, then picks one', async ({ page, practice }) => {
  const [, juniper] = practice.users.find(({ email }) => email === 'sam@example.com')?.accounts ?? [];
  await signIn(page, 'sam');
  await expect(page.getByRole('heading', { name: 'Choose an account' })).toBeVisible();
  await look(page, 'choose-account');
  await page.getByRole('button', { name: 'Back to sign-in' }).click();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  await goTo(page, '/app/pages/dashboard');
  await expect(page).toHaveURL(/\/login\?returnUrl/);
  await page.getByRole('button', { name: 'Use my password' }).last().click(); // the page that slides out has one, too
  await fillIn(page, 'sam');
  const choice = page.getByRole('button', { name: /Juniper Clinic/ });
  await expect(choice).toBeVisible();
  await goTo(page, '/app/pages/billing'); // links open no account before one is chosen
  await expect(page).toHaveURL('/login/select-account');
  await choice.click();
  await expect(page).toHaveURL(dashboard);
  expect(juniper?.clientId).toBe(8);
});

test('new terms are declined, then accepted', async ({ page, practice }) => {
  practice.termsUid = 'terms-2';
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Our terms of use' })).toBeVisible();
  await look(page, 'terms');
  await page.getByRole('button', { name: 'Decline' }).click();
  await page.getByRole('button', { name: 'Use my password' }).last().click(); // the page that slides out has one, too
  await expect(page.locator('ion-toast')).toHaveCount(0); // declining is no error
  await fillIn(page, 'maya');
  await page.getByRole('button', { name: 'Accept' }).click();
  await expect(page).toHaveURL(dashboard);
});

for (const [what, proof] of [
  ['a sign-in', 'Don’t allow'],
  ['a new password', 'Save new password'],
  ['a guest’s visit', 'Join'],
] as const)
  test(`the link to ${what} gives its key to no foreign server before a tap, and works with the practice’s own`, async ({
    page,
    practice,
    address,
  }) => {
    const [maya] = practice.users;
    if (!maya) throw new Error('Nobody is known');
    practice.linkKeys.set('secret', maya);
    practice.resetKeys.set('secret', maya);
    const guest = invitations(address)[0]?.links?.browser ?? '';
    const link = {
      'a sign-in': '/login/authorize?key=secret',
      'a new password': '/reset-password/harbor-lane/secret',
      'a guest’s visit': guest,
    }[what];
    const key = link === guest ? (new URL(guest).searchParams.get('id') ?? '') : 'secret';
    const hosts: string[] = [];
    page.on('request', (request) => {
      const isSecret = `${request.url()} ${request.postData() ?? ''}`.includes(key);
      if (isSecret && !request.isNavigationRequest()) hosts.push(new URL(request.url()).hostname);
    });

    await page.goto('/settings');
    const portal = page.getByLabel('Patient/URL');
    await portal.fill((await portal.inputValue()).replace('localhost', '127.0.0.1'));
    await page.getByRole('button', { name: 'Done' }).click();
    await expect(page.getByRole('button', { name: 'Sign in' })).toBeVisible();
    await page.goto(link);
    const warning = page.getByRole('alert').filter({ hasText: 'doesn’t use your practice’s own server' });
    await expect(warning).toBeVisible();
    await look(page, `held-back-${new URL(page.url()).pathname.split('/')[1] ?? ''}`);
    expect(hosts).toEqual([]);
    await warning.getByRole('button', { name: 'Use my practice’s server' }).click();
    await expect(warning).toHaveCount(0);
    await expect.poll(() => hosts).toContain('localhost');
    await expect(page.getByText(proof).first()).toBeVisible();
    expect(hosts).not.toContain('127.0.0.1');
  });

test('an email address is verified with the code that was sent to it', async ({ page, practice }) => {
  await signIn(page, 'eva');
  await expect(page.getByRole('heading', { name: 'Verify your email' })).toBeVisible();
  await look(page, 'verify-email');
  await page.getByRole('button', { name: 'Verify my email' }).click();
  await expect.poll(() => practice.mails.length).toBe(1);
  await expect(page.getByLabel('Digit 1 of 6')).toBeFocused();
  await page.keyboard.type(practice.mails[0]?.text ?? '');
  await look(page, 'verification-code');
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page).toHaveURL(dashboard);
  expect(practice.users.find(({ email }) => email === 'eva@example.com')?.isEmailVerified).toBe(true);
});

test('a patient who leaves the phone alone is warned and signed out', async ({ page }) => {
  await page.clock.install();
  await signIn(page, 'maya');
  await expect(page).toHaveURL(dashboard);
  await page.clock.fastForward(285_000);
  await expect(page.getByRole('button', { name: 'Stay signed in' })).toBeVisible();
  await look(page, 'idle');
  await page.getByRole('button', { name: 'Stay signed in' }).click();
  await page.clock.fastForward(285_000);
  await page.clock.fastForward(15_000);
  await expect(page).toHaveURL(/\/login/);
});
