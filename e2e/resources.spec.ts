import { expect, goTo, look, signIn, test } from './walk.ts';

test('45 documents: to the end of the list, refreshed, and to the end again', async ({ page, practice }) => {
  test.slow();
  await signIn(page, 'maya');
  await expect(page).toHaveURL('/app/pages/dashboard');
  const documents = page.locator('kpt-document-list ion-item');
  for (const round of ['opened', 'refreshed']) {
    const last = `The last one, ${round}.pdf`;
    practice.documents.splice(-1, 1, { rid: 600, name: last });
    await page.getByRole('button', { name: 'Menu' }).click();
    await page.getByRole('navigation').getByRole('button', { name: 'Resources' }).click();
    await expect(async () => {
      await documents.last().scrollIntoViewIfNeeded();
      await expect(documents.last()).toHaveText(last, { timeout: 200 });
    }).toPass();
    await expect(documents).toHaveCount(45);
    await look(page, `resources-${round}`);
  }
});

test('a part of the list that doesn’t come can be asked for again, and the rest follows', async ({ page }) => {
  test.slow();
  await page.route(/documents\?PageNumber=2/, (route) => route.abort(), { times: 1 });
  await signIn(page, 'maya');
  await expect(page).toHaveURL('/app/pages/dashboard');
  await goTo(page, '/app/pages/resources');
  const documents = page.locator('kpt-document-list ion-item');
  await expect(documents).toHaveCount(20);
  await documents.last().scrollIntoViewIfNeeded();
  await expect(page.getByRole('alert')).toContainText('We couldn’t load more');
  await look(page, 'resources-more-failed');
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.poll(() => documents.count()).toBeGreaterThanOrEqual(40); // the last page may follow at once
  await documents.last().scrollIntoViewIfNeeded();
  await expect(documents).toHaveCount(45);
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
  await expect(page.getByRole('heading', { name: 'This opens in the app' })).toBeVisible();
});
