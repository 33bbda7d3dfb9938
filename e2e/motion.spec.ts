import type { Page } from '@playwright/test';
import { swipeFromEdge } from './in-visit.ts';
import { button, expect, goTo, signIn, test } from './walk.ts';

const field = (page: Page, name: string) => page.getByRole('button', { name });

test.describe('with motion', () => {
  test.use({ contextOptions: { reducedMotion: 'no-preference' } });

  test('a page slides in and out as a whole, with its footer', async ({ page }) => {
    await signIn(page, 'maya');
    await button(page, 'Appointments').click();
    // In each picture of a slide: how far the page's title and its footer are from their places.
    await page.evaluate(() => {
      const places: number[][] = [];
      const left = (selector: string) =>
        document.querySelector(`kpt-request-appointment ${selector}`)?.getBoundingClientRect().left ?? 0;
      const watch = () => {
        places.push([Math.round(left('h1') - left('.button-outline')), Math.round(left('ion-footer'))]);
        requestAnimationFrame(watch);
      };
      watch();
      Object.assign(globalThis, { places });
    });
    const slides = () =>
      page.evaluate(() => {
        const { places } = globalThis as unknown as { places: number[][] };
        const moving = places.splice(0).filter(([, footer]) => footer);
        return { areSeen: moving.length > 0, gaps: [...new Set(moving.map(([gap]) => gap))] };
      });
    await button(page, 'Request an appointment').click();
    await expect(field(page, 'Type of appointment')).toBeEnabled();
    await expect.poll(slides).toEqual({ areSeen: true, gaps: [0] });
    await button(page, 'Cancel').click();
    await expect(page.locator('kpt-request-appointment')).toHaveCount(0);
    expect(await slides()).toEqual({ areSeen: true, gaps: [0] });
  });

  test('a swipe from the edge costs no typed password, and works again on the next page', async ({ page }) => {
    await signIn(page, 'maya');
    await expect(page).toHaveURL(/dashboard$/);
    await goTo(page, '/app/pages/my-account');
    await button(page, 'Account settings').click();
    await button(page, 'Change password').click();
    await page.getByLabel('New password').fill('Passw0rd');
    await expect(page.locator('kpt-my-account')).toBeHidden(); // the page has come to rest
    await swipeFromEdge(page);
    await button(page, 'Cancel').click();
    await button(page, 'Stay and finish').click();
    await expect(page.getByLabel('New password')).toHaveValue('Passw0rd');
    await button(page, 'Cancel').click();
    await button(page, 'Discard my changes').click();
    await expect(page).toHaveURL(/my-account$/);

    await goTo(page, '/app/pages/billing');
    await button(page, 'Make a payment').click();
    await expect(page.locator('kpt-billing')).toBeHidden();
    await swipeFromEdge(page);
    await expect(page).toHaveURL(/billing$/);
  });

  test('“please wait” keeps taps away at once, but is seen only after half a second, and then without a break', async ({
    page,
    practice,
  }) => {
    await signIn(page, 'maya');
    const start = button(page, 'Start: Consent to telehealth');
    await expect(start).toBeEnabled();
    practice.answersAfterMs = 700; // the form needs several answers, one after another
    // From the tap on: after how many milliseconds another number of covers is seen, and which.
    await page.evaluate(() => {
      const changes = [[0, 0]];
      const watch = (tappedAt: number) => {
        const covers = [...document.querySelectorAll('ion-loading')];
        const seen = covers.filter((cover) => cover.checkVisibility({ opacityProperty: true })).length;
        if (seen !== changes.at(-1)?.[1]) changes.push([performance.now() - tappedAt, seen]);
        requestAnimationFrame(() => {
          watch(tappedAt);
        });
      };
      const begin = ({ timeStamp }: Event) => {
        watch(timeStamp);
      };
      addEventListener('click', begin, { capture: true, once: true });
      Object.assign(globalThis, { changes });
    });
    await start.click();
    await expect(page.getByText('View details').click({ trial: true, timeout: 300 })).rejects.toThrow('ion-loading');
    await expect(page.frameLocator('iframe').getByRole('checkbox')).toBeVisible();
    await expect(page.locator('ion-loading')).toHaveCount(0);
    const changes = await page.evaluate(() => (globalThis as unknown as { changes: [number, number][] }).changes);
    expect(changes.map(([, seen]) => seen)).toEqual([0, 1, 0]);
    expect(changes[1]?.[0]).toBeGreaterThan(500);
  });
});

test('without motion, a swipe from the edge leaves a payment as it is', async ({ page }) => {
  await signIn(page, 'maya');
  await button(page, 'View details').click();
  await button(page, 'Make a payment').click();
  const pay = button(page, 'Pay $145.00');
  await expect(pay).toBeEnabled();
  await swipeFromEdge(page);
  await pay.click();
  await expect(button(page, 'Yes, pay now')).toBeVisible();
});

test('“please wait” covers the sign-in only if that takes a while, and at once', async ({ page, practice }) => {
  await page.goto('/login/login');
  await button(page, 'Use my password').click();
  await page.getByLabel('Email').fill('maya@example.com');
  await page.getByLabel('Password', { exact: true }).fill('maya');
  practice.answersAfterMs = 3000;
  await button(page, 'Sign in').click();
  const cover = page.locator('.cover');
  await expect(cover).toHaveCount(1);
  expect(await cover.isVisible()).toBe(false);
  await expect(cover).toBeVisible();
  await expect(cover).toHaveCSS('opacity', '1');
});

test.describe('at a desk', () => {
  test.use({ viewport: { width: 1280, height: 800 }, isMobile: false, hasTouch: false });

  test.describe('with motion', () => {
    test.use({ contextOptions: { reducedMotion: 'no-preference' } });

    test('a message stands beside the page, below its header, not below what is closing, and goes with the next page', async ({
      page,
    }) => {
      const toast = page.locator('ion-toast');
      const expectInPlace = async () => {
        const { top, left } = await toast.evaluate(async ({ shadowRoot }) => {
          const box = shadowRoot?.querySelector('.toast-wrapper');
          await Promise.all(box?.getAnimations().map(({ finished }) => finished) ?? []);
          return box?.getBoundingClientRect() ?? { top: NaN, left: NaN };
        });
        expect(top).toBeLessThan(100);
        expect(left).toBeGreaterThan(940); // where the page's column ends
      };
      await signIn(page, 'maya');
      await page.getByRole('button', { name: 'Check in' }).click();
      await button(page, 'Yes, check me in').click();
      await expect(toast).toContainText('You are checked in.');
      await expect(page.locator('ion-modal')).toHaveCount(0);
      await expectInPlace();
      await page.getByRole('button', { name: 'Dr. Elena Ruiz' }).click();
      await expect(toast).toHaveCount(0, { timeout: 2000 }); // by itself it stays for five seconds

      await goTo(page, '/app/pages/my-account/change-password');
      await page.getByLabel('New password').fill('Passw0rd');
      await page.getByLabel('Password again').fill('Passw0rd');
      await button(page, 'Save').click();
      await expect(toast).toContainText('Your password is changed.');
      await expectInPlace();
      await expect(page).toHaveURL('/app/pages/my-account');
    });
  });

  test('dialogs are as high as what they hold, and buttons under the mouse stay readable', async ({ page }) => {
    const height = () =>
      page.locator('ion-modal').evaluate((modal) => modal.shadowRoot?.querySelector('.modal-wrapper')?.clientHeight);
    await signIn(page, 'maya');
    await button(page, 'Appointments').click();
    await button(page, 'Request an appointment').click();
    await field(page, 'Type of appointment').click();
    await expect(page.locator('kpt-option-list ion-item')).toHaveCount(2);
    await expect.poll(height).toBeLessThan(300);
    await button(page, 'Close').click();

    await field(page, 'End date').click();
    const month = page.locator('.calendar-month-year-toggle');
    await expect(month).toBeVisible();
    await expect.poll(height).toBeLessThan(560);
    const before = await height();
    await month.click();
    await expect(page.locator('ion-picker').first()).toBeVisible();
    expect(await height()).toBe(before);
    await button(page, 'Close').click();

    await button(page, 'Cancel').hover();
    await expect(page.locator('ion-footer ion-button:hover')).toHaveCSS('opacity', '1');
  });
});
