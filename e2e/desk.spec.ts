import type { Page } from '@playwright/test';
import { button, expect, look, signIn, test } from './walk.ts';

const size = { width: 1280, height: 800 };
test.use({ viewport: size, isMobile: false, hasTouch: false });

const menu = (page: Page) => page.getByRole('navigation', { name: 'Menu' });
const entry = (page: Page, name: string) => menu(page).getByRole('button', { name, exact: true });
const title = (page: Page, name: string) => page.getByRole('heading', { name, level: 1, exact: true });

test('the menu stands beside the page, and marks where the patient is', async ({ page }) => {
  await signIn(page, 'maya');
  await expect(button(page, 'Menu')).toHaveCount(0);
  await entry(page, 'Messages').click();
  await expect(title(page, 'Messages')).toBeFocused();
  await expect(entry(page, 'Messages')).toHaveAttribute('aria-current', 'page');
  await expect(page.getByRole('main')).toHaveCount(1);
  await entry(page, 'Billing').hover();
  await page.mouse.wheel(0, 300);
  await expect(title(page, 'Messages')).not.toBeInViewport();
  await page.keyboard.press('Shift+Tab');
  await expect(button(page, 'Log out')).toBeFocused();
  await look(page, 'desk-menu');

  await entry(page, 'Billing').click();
  await button(page, 'Make a payment').click();
  await expect(title(page, 'Make a payment')).toBeFocused();
  await expect(entry(page, 'Billing')).toHaveAttribute('aria-current', 'page');
  await expect(entry(page, 'Messages')).not.toHaveAttribute('aria-current');
});

test('the menu asks before it leads away from something typed', async ({ page }) => {
  await signIn(page, 'maya');
  await entry(page, 'My account').click();
  await button(page, 'Personal details').click();
  await page.getByLabel('Preferred name').fill('May');
  await entry(page, 'Billing').click();
  await button(page, 'Keep editing').click();
  await expect(page.getByLabel('Preferred name')).toHaveValue('May');
  await expect(entry(page, 'My account')).toHaveAttribute('aria-current', 'page');
  await entry(page, 'Billing').click();
  await button(page, 'Discard my changes').click();
  await expect(title(page, 'Billing')).toBeFocused();
});

test('in a window that becomes narrower the menu opens over the page, and leaves it when there is room again', async ({
  page,
}) => {
  await signIn(page, 'maya');
  await entry(page, 'Billing').click();
  await page.setViewportSize({ ...size, width: 1000 });
  await expect(menu(page)).toBeHidden();
  await button(page, 'Menu').click();
  await expect(menu(page)).toBeVisible();
  await page.setViewportSize(size);
  await expect(menu(page)).toBeVisible();
  await button(page, 'Make a payment').click();
  await expect(title(page, 'Make a payment')).toBeFocused();
});
