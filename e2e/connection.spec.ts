import { expect, goTo, look, setOffline, signIn, test } from './walk.ts';

test('a lost connection covers the page, and gives it back as it was', async ({ page }) => {
  await page.goto('/login/login');
  await page.getByRole('button', { name: 'Use my password' }).click();
  await page.getByLabel('Email').fill('maya@example.com');
  await page.waitForTimeout(4500); // the code that watches the connection loads after the first screen

  const notices = page.locator('#no-network-modal');
  await setOffline(page, true);
  await expect(page.getByRole('heading', { name: 'You’re offline' })).toBeVisible();
  await look(page, 'no-connection');
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(notices).toHaveCount(2);

  await setOffline(page, false);
  await expect(notices).toHaveCount(0);
  await expect(page.getByLabel('Email')).toHaveValue('maya@example.com');

  // The connection comes back before the notice opens.
  for (let times = 0; times < 3; times += 1) {
    await setOffline(page, true);
    await setOffline(page, false);
  }
  await page.waitForTimeout(500);
  await expect(notices).toHaveCount(0);
  await page.getByLabel('Password', { exact: true }).fill('maya');
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  await expect(page.getByRole('button', { name: 'Don’t allow' })).toBeVisible();
});

test('on a slow connection fields stand where they stay, and can’t be used yet', async ({ page }) => {
  await signIn(page, 'maya');
  await expect(page).toHaveURL(/dashboard$/);
  const forms = [
    ['appointments/request-appointment', 'provider-facilities', 'Provider *', 'Dr. Elena Ruiz', 'End date *'],
    ['payment', 'payment-cards', 'How much would you like to pay?', 'This is your full balance.', 'Pay with'],
  ] as const;
  for (const [path, late, first, content, last] of forms) {
    const held = Promise.withResolvers<undefined>();
    await page.route(new RegExp(late), async (route) => {
      await held.promise;
      await route.continue();
    });
    await goTo(page, `/app/pages/${path}`);
    const [field, end] = [page.getByLabel(first), page.getByText(last, { exact: true })];
    await expect(end).toBeVisible();
    await look(page, `${late}-late`);
    await field.focus();
    await expect(field).not.toBeFocused();
    const place = await end.boundingBox();
    held.resolve(undefined);
    await expect(page.getByText(content)).toBeVisible();
    expect(await end.boundingBox()).toEqual(place);
    await field.focus();
    await expect(field).toBeFocused();
  }
});
