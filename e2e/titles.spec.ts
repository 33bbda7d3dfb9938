import { expect, signIn, test } from './walk.ts';

test.use({ viewport: { width: 390, height: 500 } });

test('each page begins with its title, and the way back leads to the same place in a list', async ({ page }) => {
  await signIn(page, 'maya');
  await expect(page).toHaveTitle('Welcome, Maya');
  await page.getByRole('button', { name: 'See all: Appointments' }).click();
  const title = page.getByRole('heading', { name: 'Appointments', exact: true });
  await expect(title).toBeFocused();
  await expect(page).toHaveTitle('Appointments');

  await page
    .getByRole('button', { name: /Elena Ruiz/ })
    .last()
    .click();
  await expect(page.getByRole('heading', { name: 'Your appointment' })).toBeFocused();
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(title).toBeFocused();
  await expect(title).not.toBeInViewport();
});
