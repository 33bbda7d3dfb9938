import { expect, goTo, look, signIn, test } from './walk.ts';

test('45 documents: to the end of the list, refreshed, and to the end again', async ({ page }) => {
  test.slow(); // a long way to scroll, twice
  await signIn(page, 'maya');
  await expect(page).toHaveURL('/app/pages/dashboard');
  const documents = page.locator('kpt-document-list ion-item');
  for (const round of ['opened', 'refreshed']) {
    await page.getByRole('button', { name: 'Menu' }).click();
    await page.getByRole('navigation').getByRole('button', { name: 'Resources' }).click();
    await expect(documents).toHaveCount(20);
    await expect(async () => {
      await documents.last().scrollIntoViewIfNeeded();
      await expect(documents).toHaveCount(45, { timeout: 200 });
    }).toPass();
    await expect(documents.last()).toHaveText('Sleep diary, week 40.pdf');
    await look(page, `resources-${round}`);
  }
});

test('a document that can’t be fetched says so', async ({ page }) => {
  await signIn(page, 'maya');
  await expect(page).toHaveURL('/app/pages/dashboard');
  await goTo(page, '/app/pages/resources');
  await page.getByRole('button', { name: 'Old scan.pdf' }).click();
  await expect(page.getByRole('button', { name: 'Old scan.pdf This didn’t open.' })).toBeVisible();
  await page.getByLabel('search text').fill('crisis');
  await expect(page.locator('kpt-document-list ion-item')).toHaveCount(1);
  await page.getByRole('button', { name: 'My crisis plan.docx' }).click();
  await expect(page.getByRole('heading', { name: 'Not Supported' })).toBeVisible(); // a browser has no viewer for it
});
