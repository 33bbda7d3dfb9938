import type { Page } from '@playwright/test';
import { expect, fillIn, goTo, look, test } from './walk.ts';

declare global {
  interface Window {
    nativeCalls: string[];
  }
}

const answers: Record<string, unknown> = {
  'App.getInfo': { version: '1.1.0' },
  'Device.getId': { identifier: 'phone' },
  'Device.getInfo': { operatingSystem: 'android', osVersion: '15', model: 'Pixel 7' },
  'NativeBiometric.isAvailable': { isAvailable: false },
  'Network.getStatus': { connected: true },
};

test.use({ userAgent: 'Mozilla/5.0 (Linux; Android 15; Pixel 7) Chrome/130.0.0.0 Mobile' });

const pressBack = (page: Page) => page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
const count = (page: Page, call: string) =>
  page.evaluate((call) => window.nativeCalls.filter((it) => it === call).length, call);

test.beforeEach(async ({ page }) => {
  await page.addInitScript((answers) => {
    window.nativeCalls = [];
    const methods = { find: () => ({ rtype: 'promise' }) }; // each plugin has whatever it is asked for
    const names = ['App', 'Device', 'Keyboard', 'NativeBiometric', 'Network', 'ScreenOrientation'];
    Object.assign(window, {
      androidBridge: {},
      Capacitor: {
        PluginHeaders: names.map((name) => ({ name, methods })),
        nativePromise: (plugin: string, method: string) => {
          window.nativeCalls.push(`${plugin}.${method}`);
          return Promise.resolve(answers[`${plugin}.${method}`]);
        },
      },
    });
  }, answers);
});

test('a phone stays upright, and its back key leads back, then out of the app', async ({ page, practice }) => {
  await page.goto('/');
  await page.getByRole('button', { name: 'Sign in' }).click();
  await expect(page.locator('body')).toHaveClass(/v-orientation-portrait/);
  const usePassword = page.getByRole('button', { name: 'Use my password' });
  await expect(usePassword).toBeVisible();
  await pressBack(page);
  await expect(usePassword).toBeHidden();
  expect(await count(page, 'App.exitApp')).toBe(0);
  await pressBack(page);
  expect(await count(page, 'App.exitApp')).toBe(1);

  practice.termsUid = 'terms-2';
  await page.getByRole('button', { name: 'Sign in' }).click();
  await usePassword.click();
  await fillIn(page, 'maya');
  const question = page.getByRole('heading', { name: 'Our terms of use have changed' });
  await expect(question).toBeVisible();
  await pressBack(page);
  await expect(question).toBeVisible();
  expect(await count(page, 'App.exitApp')).toBe(1);
});

test('the back key doesn’t end a visit', async ({ page }) => {
  await page.goto('/login/login');
  await page.getByRole('button', { name: 'Use my password' }).click();
  await fillIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
  await goTo(page, '/app/telehealth');
  await expect(page).toHaveURL(/telehealth$/);
  await expect(page.locator('kpt-main-menu')).toBeHidden();
  await pressBack(page);
  await expect.poll(() => count(page, 'App.minimizeApp')).toBe(1);
  expect(await count(page, 'App.exitApp')).toBe(0);
});

test('a new version is offered until the patient skips it', async ({ page, practice }) => {
  practice.versions.android = { latest: '1.2.0', minimumSupported: '1.0.0' };
  await page.goto('/login/login');
  await expect(page.getByText('Use my password')).toBeAttached();
  const notice = page.getByRole('heading', { name: 'Version 1.2.0 is here' });
  await expect(notice).toBeVisible();
  await look(page, 'new-version');
  await page.getByRole('button', { name: 'Skip this version' }).click();
  await expect(notice).toBeHidden();

  practice.versions.android = { latest: '1.2.0', minimumSupported: '1.2.0' };
  await page.reload();
  await expect(notice).toBeVisible();
  await expect(page.getByRole('button', { name: 'Skip this version' })).toBeHidden();
});
