import type { Route } from '@playwright/test';
import { expect, goTo, look, signIn, test } from './walk.ts';

const inMaintenance = { message: 'We are putting in new servers.', windowStart: '10:00 PM', windowEnd: '11:00 PM' };

test('a break of the services covers what somebody types, and gives it back', async ({ page, practice }) => {
  const notice = page.getByRole('heading', { name: 'We’ll be right back' });
  const tryAgain = page.getByRole('button', { name: 'Try again' });
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
  await goTo(page, '/app/pages/my-account/change-password');
  await page.getByLabel('New password').fill('Passw0rd');
  await page.getByLabel('Password again').fill('Passw0rd');
  const goDown = (route: Route) => {
    practice.maintenance = inMaintenance;
    return route.fallback();
  };
  await page.route('**/password', goDown, { times: 1 });
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(notice).toBeVisible();
  await expect(page.getByText('10:00 PM – 11:00 PM')).toBeVisible();
  await expect(page.locator('ion-toast')).toBeHidden();
  await look(page, 'maintenance');

  practice.maintenance = null;
  await tryAgain.click();
  await expect(notice).toBeHidden();
  await expect(page.locator('ion-toast')).toHaveCount(0);
  await expect(page.getByLabel('New password')).toHaveValue('Passw0rd');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Your password is changed.')).toBeVisible();

  practice.maintenance = inMaintenance;
  await goTo(page, '/app/pages/dashboard');
  await expect(notice).toBeVisible();
  const refusal = page.waitForResponse((response) => response.status() === 503);
  await tryAgain.click();
  await refusal;
  await expect(notice).toHaveCount(1);
  practice.maintenance = null;
  await tryAgain.click();
  await expect(notice).toBeHidden();
  await expect(page.locator('kpt-dashboard kpt-load-failed')).toHaveCount(0);
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
});
