import type { Page } from '@playwright/test';
import { findChromium } from '../tools/setup.mjs';
import { expect, goTo, remembered, signIn, test } from './walk.ts';

const executablePath = findChromium(); // the quick headless shell keeps no pages
test.use({
  channel: 'chromium',
  launchOptions: {
    ...(executablePath && { executablePath }),
    ignoreDefaultArgs: ['--disable-back-forward-cache'], // Playwright switches off what everybody's browser does
  },
});
test.slow();

/** While a session ends, the page is inert and can't be seen: "Back" may open a second sign-in page then. */
const seen = (page: Page, heading: string) =>
  expect(page.locator('body:not([inert])').getByRole('heading', { name: heading })).toBeVisible();

/** Opens another site in the same tab. For the app, some minutes have passed when it is shown again. */
async function openOtherSite(page: Page, minutes: number): Promise<void> {
  await page.evaluate((absence) => {
    const returned = new AbortController();
    const setClock = () => {
      if (document.hidden) return;
      returned.abort();
      const { now } = Date;
      Date.now = () => now() + absence;
    };
    document.addEventListener('visibilitychange', setClock, { capture: true, signal: returned.signal });
  }, minutes * 60_000);
  await page.route('https://mail.test/', (route) =>
    route.fulfill({ contentType: 'text/html', body: '<h1>Inbox</h1>' }),
  );
  await page.goto('https://mail.test/');
}

/**
 * Presses the browser's own button, and waits until the browser has gone there: before that, another "Back" would skip
 * the page that it has kept, and load an older one.
 */
const press = (page: Page, button: 'Back' | 'Forward') => page[`go${button}`]({ waitUntil: 'commit' });

for (const [times, pauseMs] of [
  [1, 0],
  [3, 100],
  [3, 1000],
] as const)
  test(`${String(times)} times “Back”, ${String(pauseMs)} ms apart, lead to the sign-in, though the connection is dead`, async ({
    page,
    address,
  }) => {
    await signIn(page, 'maya');
    await seen(page, 'Welcome, Maya');
    for (const place of ['billing', 'resources']) {
      await goTo(page, `/app/pages/${place}`);
      await expect(page.locator(`kpt-${place}`)).toBeVisible();
    }
    await openOtherSite(page, 2);
    await page.route(`${address}/**`, () => undefined);
    for (let time = 1; time <= times; time++) {
      await press(page, 'Back');
      await page.waitForTimeout(pauseMs);
    }
    await seen(page, 'Sign in');
    await expect(page.locator('body')).toHaveCSS('opacity', '1');
  });

test('a message is still saved, and the sign-in comes, when “Back” and “Forward” are pressed meanwhile', async ({
  page,
  practice,
}) => {
  await signIn(page, 'maya');
  await seen(page, 'Welcome, Maya');
  await goTo(page, '/app/pages/messages');
  await page.getByRole('button', { name: 'Write a message' }).click();
  await page.getByRole('button', { name: 'Close', exact: true }).click();
  await page.getByRole('textbox', { name: 'Message' }).fill('Only for my doctor');
  await openOtherSite(page, 2);
  await press(page, 'Back');
  await expect(page.locator('body')).toHaveCSS('opacity', '0');
  await press(page, 'Forward');
  await seen(page, 'Inbox');
  await press(page, 'Back');
  await page.waitForTimeout(200);
  await press(page, 'Back');
  await seen(page, 'Sign in');
  await expect(page.locator('body')).toHaveCSS('opacity', '1');
  expect(JSON.stringify(practice.mailboxes['patient-1001'])).toContain('Only for my doctor');
});

test('a page that the browser has kept forgets a patient whose session has ended on another page of the tab', async ({
  page,
}) => {
  const letter = 'Your question about sleep';
  await signIn(page, 'maya');
  await seen(page, 'Welcome, Maya');
  await goTo(page, '/app/pages/messages');
  await expect(page.getByRole('button', { name: letter })).toBeVisible();
  expect(await remembered(page, [letter])).toEqual([letter]);
  await page.evaluate(() => {
    document.body.dataset['kept'] = 'yes';
  });
  await page.goto('/settings'); // the app starts anew there, and ends the session
  await expect(page.getByRole('button', { name: 'Done' })).toBeVisible();
  await press(page, 'Back');
  await seen(page, 'Sign in');
  await expect(page.locator('body')).toHaveAttribute('data-kept');
  await expect.poll(() => remembered(page, [letter]), { timeout: 60_000 }).toEqual([]);
});

for (const minutes of [2, 6])
  test(`somebody who reads a mailed code in the same tab for ${String(minutes)} minutes ${minutes < 5 ? 'can type it in' : 'signs in again'}`, async ({
    page,
    practice,
  }) => {
    await signIn(page, 'eva');
    await page.getByRole('button', { name: 'Verify my email' }).click();
    const firstDigit = page.getByLabel('Digit 1 of 6');
    await expect(firstDigit).toBeFocused();
    await openOtherSite(page, minutes);
    await press(page, 'Back');
    if (minutes > 5) {
      await seen(page, 'Sign in');
      await expect(firstDigit).toHaveCount(0);
      return;
    }
    await seen(page, 'Enter your code');
    await firstDigit.focus();
    await page.keyboard.type(practice.mails[0]?.text ?? '');
    await page.keyboard.press('Enter');
    await seen(page, 'Welcome, Eva');
  });
