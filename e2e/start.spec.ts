import type { Route } from '@playwright/test';
import { codeOf, expect, fillIn, look, loseCode, signIn, test } from './walk.ts';

test('a device that has kept nonsense starts all the same', async ({ page }) => {
  await page.goto('/');
  await page.evaluate(() => {
    const keep = (store: Storage, name: string, value: string) => {
      store.setItem(`tarnel/tarnel_db/${name}`, value);
    };
    keep(sessionStorage, 'current-user_token', '"garbage"');
    keep(sessionStorage, 'current-user_telehealth-session', '"no.token');
    keep(localStorage, 'device_app-settings', '"no.token');
    keep(localStorage, 'device_language', '"xx"');
  });
  await page.goto('/');
  await expect(page.getByRole('button', { name: 'Sign in' })).toBeVisible();
  await look(page, 'landing');
});

test('a browser forgets where earlier versions kept a session for all tabs', async ({ page }) => {
  await page.route('/old', (route) => route.fulfill({ contentType: 'text/html', body: 'Earlier' }));
  await page.goto('/old');
  const databases = () => page.evaluate(async () => (await indexedDB.databases()).map(({ name }) => name));
  await page.evaluate(async () => {
    const request = indexedDB.open('tarnel');
    await new Promise((done) => (request.onsuccess = done));
  });
  expect(await databases()).toEqual(['tarnel']);
  await page.goto('/');
  await expect.poll(databases).toEqual([]);
});

test('a phone whose WebView is too old reads what to update', async ({ page }) => {
  await page.goto('/update-webview.html');
  await expect(page.getByText('Please update Android System WebView in the Play Store.')).toBeVisible();
  await look(page, 'update-webview');
});

test('without the practice’s service the sign-in page says so, and stays usable', async ({ page }) => {
  await page.route(/\/portal\//, (route) => route.abort());
  await page.goto('/login/login');
  await page.getByRole('button', { name: 'Use my password' }).click();
  await fillIn(page, 'maya');
  await expect(page.locator('ion-toast')).toBeVisible();
  await look(page, 'no-service');
  await page.unroute(/\/portal\//);
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  await expect(page.getByRole('button', { name: 'Don’t allow' })).toBeVisible();
});

test('the first screen shows only when its words are there', async ({ page }) => {
  const requests: Route[] = [];
  await page.route(/i18n/, (route) => void requests.push(route));
  await page.goto('/');
  await expect(page.locator('kpt-login-landing')).toBeAttached();
  const app = page.locator('ion-app');
  await expect(app).toHaveCSS('opacity', '0');
  const logo = page.locator('.kpt-root-logo');
  await expect(logo).toBeVisible();
  await page.locator('kpt-login-landing ion-button.button-solid').click({ force: true });
  await expect.poll(() => requests.length).toBe(1);
  await requests[0]?.abort();
  await expect.poll(() => requests.length).toBe(2); // the dictionary is requested again
  await expect(page).toHaveURL('/login'); // the tap did nothing, since the button was invisible
  await expect(app).toHaveCSS('opacity', '0');
  await requests[1]?.continue();
  await expect(app).toHaveCSS('opacity', '1');
  await expect(page.getByRole('button', { name: 'Sign in' })).toBeVisible();
  await expect(logo).toBeHidden(); // it would shine through the pages that slide
});

test('somebody who opens a link whose page can’t be loaded is only offered to start again, and gets there', async ({
  page,
}) => {
  const bringBack = await loseCode(page, 'AccountSetupModule');
  await page.goto('/account-setup/activate-account?code=123456');
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText('This part couldn’t be loaded');
  await expect(question.getByRole('button')).toHaveCount(1);
  await expect(page.locator('.kpt-root-logo')).toBeVisible(); // there is no page yet
  await bringBack();
  await question.getByRole('button', { name: 'Start again' }).click();
  await expect(page.getByLabel('Access code')).toHaveValue('123456');
});

test('after a new release an old page offers to start again', async ({ page }) => {
  let isReleased = false;
  await page.route(/chunk-.*\.js/, (route) => (isReleased ? route.fulfill({ status: 404 }) : route.continue()));
  await page.goto('/');
  isReleased = true; // now, since the next page's code loads right after the first page
  const signIn = page.getByRole('button', { name: 'Sign in' });
  await expect(signIn).toBeVisible();
  const asked = page.waitForEvent('dialog');
  const tap = signIn.click(); // ends when the dialog is answered
  const question = await asked;
  expect(question.message()).toContain('This part couldn’t be loaded');
  isReleased = false;
  const started = page.waitForEvent('load');
  await question.accept();
  await tap;
  await started;
  // On the first page, or already on the next one.
  await expect(signIn.or(page.getByRole('button', { name: 'Use my password' })).first()).toBeVisible();
});

for (const [name, lost] of [
  ['maya', 'EmailHeadsUpService'],
  ['tom', 'PersonalDetailsRoutingModule'],
] as const) {
  test(`after a new release ${name} is offered to start again, not just signed out, and gets in`, async ({ page }) => {
    const bringBack = await loseCode(page, lost);
    await page.clock.install();
    await signIn(page, name);
    const question = page.getByRole('alertdialog', { name: 'This part couldn’t be loaded' });
    await expect(async () => {
      await page.clock.runFor(5000); // the app tries again for up to a minute
      await expect(question).toBeVisible({ timeout: 100 });
    }).toPass();
    const token = () => page.evaluate(() => sessionStorage.getItem('tarnel/tarnel_db/current-user_token'));
    await expect.poll(token).toBeNull(); // signed out meanwhile
    await expect(page).toHaveTitle('Sign in');
    await page.keyboard.press('Tab');
    await expect(question.getByRole('button', { name: 'Not now' })).toBeFocused(); // not the page below
    await bringBack();
    const started = page.waitForEvent('load');
    await question.getByRole('button', { name: 'Start again' }).click();
    await started;
    await page.getByRole('button', { name: 'Use my password' }).click();
    await fillIn(page, name);
    await expect(page.getByRole('heading', { name: 'Welcome' })).toBeVisible();
  });
}

test('the first screen only asks to wait while the sign-in page loads, until somebody goes back to it', async ({
  page,
}) => {
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome' })).toBeVisible();
  const isAsked = Promise.withResolvers<null>();
  const isBack = Promise.withResolvers<null>();
  await page.route(codeOf('kpt-login-separator'), async (route) => {
    isAsked.resolve(null);
    await isBack.promise;
    await route.continue();
  });
  await page.reload();
  await isAsked.promise;
  await expect(page.locator('kpt-login-landing')).toHaveClass(/\blate\b/); // else it would flash at each start
  await expect(page.getByRole('img', { name: 'Please wait' })).toBeVisible();
  await page.evaluate(() => {
    history.back();
  });
  const signInButton = page.getByRole('button', { name: 'Sign in' });
  await expect(signInButton).toBeVisible();
  await signInButton.click();
  await expect(page.getByRole('img', { name: 'Please wait' })).toBeVisible();
  isBack.resolve(null);
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
});
