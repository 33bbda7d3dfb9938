import { expect, signIn, test } from './walk.ts';

test.use({ viewport: { width: 390, height: 500 } });

test('screen readers begin each page with its title, and the way back leads to the same place in a list', async ({
  page,
}) => {
  await signIn(page, 'maya');
  await page.getByRole('button', { name: 'See all appointments' }).click();
  const title = page.getByRole('heading', { name: 'Appointments', exact: true });
  await expect(title).toBeFocused();

  await page
    .getByRole('button', { name: /Elena Ruiz/ })
    .last()
    .click();
  await expect(page.getByRole('heading', { name: 'Your appointment' })).toBeFocused();
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(title).toBeFocused();
  await expect(title).not.toBeInViewport();
});
