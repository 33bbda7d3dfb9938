import { alwaysTranslate, type Translator } from './translated-page.ts';
import { expect, goTo, look, signIn, test } from './walk.ts';

for (const browser of ['Chrome', 'Safari'] satisfies Translator[]) {
  test(`in a page that ${browser} translates, buttons, rows and calendars say what is true now`, async ({ page }) => {
    await alwaysTranslate(page, browser);
    await signIn(page, 'maya'); // presses "Sign in", which was "Email me a link" before
    await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
    await expect(page.locator('html')).toHaveAttribute('data-translated-by', browser);

    await goTo(page, '/app/pages/billing');
    const cards = page.locator('kpt-credit-card-item');
    await expect(cards.locator('h3')).toHaveText(['My everyday card', 'Blue card', 'Savings account card']);
    await page.getByRole('button', { name: 'Delete My everyday card' }).click();
    await page.getByRole('button', { name: 'Yes' }).click();
    await expect(cards.locator('h3')).toHaveText(['Blue card', 'Savings account card', 'Mom’s card']);

    await page.getByRole('button', { name: 'Make a payment' }).click();
    await page.getByLabel('How much would you like to pay?').fill('45.5');
    await expect(page.getByRole('button', { name: 'Pay $45.50' })).toBeVisible();
    await look(page, `translated-by-${browser}`);

    await goTo(page, '/app/pages/appointments/request-appointment');
    await page.getByRole('button', { name: 'Start date' }).click();
    const month = page.getByRole('button', { name: 'Show year picker' });
    const firstMonth = await month.innerText();
    await page.getByRole('button', { name: 'Next month' }).click();
    await expect(month).not.toHaveText(firstMonth);
  });
}
