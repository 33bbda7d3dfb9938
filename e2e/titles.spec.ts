import { beginQuestions, expect, signIn, test } from './walk.ts';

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

test('the next step of a page begins with its title, too', async ({ page }) => {
  await page.goto('/account-setup/activate-account?code=123456');
  await page.getByRole('button', { name: 'Next', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'Confirm who you are' })).toBeFocused();

  await beginQuestions(page);
  await page.getByRole('button', { name: 'Main insurance, front of card' }).click();
  await page.getByRole('button', { name: 'Take photo' }).click();
  await page.getByRole('button', { name: 'Take photo' }).click();
  await expect(page.getByRole('heading', { name: 'Use this photo?' })).toBeFocused();
});
