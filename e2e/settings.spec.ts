import { chooseVietnamese, expect, fillIn, look, test } from './walk.ts';

test('five quick taps on the logo lead to the settings, which outlive a reload, in Vietnamese too', async ({
  page,
}) => {
  await page.goto('/');
  const logo = page.getByRole('img', { name: 'logo' });
  for (let taps = 0; taps < 5; taps++) await logo.tap();
  await page.getByRole('button', { name: 'Settings' }).tap();
  await page.getByLabel('Patient/URL').fill('http://localhost:4300/other');
  await chooseVietnamese(page);
  await expect(page.getByRole('button', { name: 'Đăng nhập' })).toBeVisible();
  await page.goto('/settings');
  await expect(page.getByLabel('Patient/URL')).toHaveValue('http://localhost:4300/other');
  await expect(page.getByRole('heading', { name: 'Cài đặt' })).toBeVisible();
  await look(page, 'settings-vi');
});

test('each signed-out page warns of a server that somebody has typed, and one tap brings the practice’s own back', async ({
  page,
}) => {
  await page.goto('/settings');
  const ownAddress = await page.getByLabel('Patient/URL').inputValue();
  const other = new URL(ownAddress);
  other.hostname = '127.0.0.1';
  await page.getByLabel('Patient/URL').fill(other.href);
  await chooseVietnamese(page);
  await expect(page.getByRole('button', { name: 'Đăng nhập' })).toBeVisible();
  for (const address of [
    '/reset-password',
    '/reset-password/harbor-lane/key',
    '/login/login',
    '/account-setup/access-code',
    '/',
  ]) {
    await page.goto(address);
    await expect(page.getByRole('alert')).toContainText(`mà dùng ${other.host}.`);
  }
  await look(page, 'foreign-server');
  await page.getByRole('button', { name: 'Dùng máy chủ của phòng khám' }).click();
  await expect(page.getByRole('alert')).toHaveCount(0);
  await page.goto('/settings');
  await expect(page.getByRole('heading', { name: 'Cài đặt' })).toBeVisible();
  await expect(page.getByLabel('Patient/URL')).toHaveValue(ownAddress);
});

for (const version of ['this', 'an earlier'])
  test(`somebody who has chosen Vietnamese in ${version} version still signs in when the practice’s portal has moved`, async ({
    page,
  }) => {
    await page.goto('/settings');
    await chooseVietnamese(page);
    await expect(page.getByRole('button', { name: 'Đăng nhập' })).toBeVisible();

    const { port } = new URL(page.url());
    const portal = (host: string) => `http://${host}:${String(Number(port) + 100)}/portal`;
    if (version === 'an earlier')
      await page.evaluate((address) => {
        const settings = { API_BASE_PATH: address, logging: { serverLoggingUrl: `${address}/v1/logs` } };
        localStorage.setItem('tarnel/tarnel_db/device_app-settings', JSON.stringify(settings));
      }, portal('localhost'));
    await page.route(`${portal('localhost')}/**`, (route) => route.abort());
    await page.route('**/runtime-config.js', (route) =>
      route.fulfill({
        contentType: 'text/javascript',
        body: `window.tarnelRuntimeConfig = { API_BASE_PATH: '${portal('127.0.0.1')}' };`,
      }),
    );
    await page.goto('/login/login');
    await page.getByRole('button', { name: 'Dùng mật khẩu của tôi' }).click();
    await page.getByLabel('Địa chỉ email').fill('maya@example.com');
    await page.getByLabel('Mật khẩu', { exact: true }).fill('maya');
    await expect(page.getByRole('alert')).toHaveCount(0); // the deployment's own server is no foreign one
    await page.getByRole('button', { name: 'Đăng nhập', exact: true }).click();
    await page.getByRole('button', { name: 'Không cho phép' }).click();
    await expect(page).toHaveURL(/dashboard$/);
  });

test('maintenance shows the window, and "try again" leaves it', async ({ page, practice }) => {
  await page.goto('/login/login');
  await page.getByRole('button', { name: 'Use my password' }).click();
  practice.maintenance = { message: 'New servers', windowStart: '10:00 PM', windowEnd: '11:00 PM' };
  await fillIn(page, 'maya');
  await expect(page.getByText('New servers')).toBeVisible();
  await expect(page.getByText('10:00 PM – 11:00 PM')).toBeVisible();
  await look(page, 'maintenance');
  practice.maintenance = null;
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
});
