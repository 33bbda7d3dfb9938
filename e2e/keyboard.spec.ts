import type { Page } from '@playwright/test';
import { expect, goTo, signIn, test } from './walk.ts';

/** Presses Tab until something of this name has the focus. At each stop the focus can be seen. */
async function tabTo(page: Page, name: string | RegExp): Promise<void> {
  const target = page.locator(':focus').and(page.getByRole('textbox', { name }).or(page.getByRole('button', { name })));
  for (let steps = 0; (await target.count()) === 0; steps++) {
    expect(steps, `no way to ${String(name)}`).toBeLessThan(30);
    await page.keyboard.press('Tab');
    await expect.poll(() => page.evaluate(describeHiddenFocus)).toBe('');
  }
}

/** The focused element's HTML if its focus can't be seen, otherwise an empty text. */
function describeHiddenFocus(): string {
  let element: Element | null | undefined = document.activeElement;
  while (element?.shadowRoot?.activeElement) element = element.shadowRoot.activeElement;
  if (element === document.body || element?.closest('ion-input.has-focus')) return '';
  const name = element?.outerHTML.slice(0, 200) ?? '';
  for (let depth = 0; element && depth < 4; depth++) {
    const { outlineStyle, outlineWidth } = getComputedStyle(element);
    if (outlineStyle !== 'none' && outlineWidth !== '0px') return '';
    element = element.parentElement ?? (element.getRootNode() as ShadowRoot).host;
  }
  return name;
}

test('by keyboard alone: sign in and check in', async ({ page }) => {
  await page.goto('/');
  await expect(async () => {
    await page.keyboard.press('Tab');
    await expect(page.locator('.ion-focused')).toHaveCount(1, { timeout: 300 });
  }).toPass(); // waits until Ionic can show the focus
  await tabTo(page, 'Sign in');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  await tabTo(page, 'Use my password');
  await page.keyboard.press('Enter');
  await tabTo(page, 'Email address');
  await page.keyboard.type('maya@example.com');
  await page.keyboard.press('Enter'); // moves on to the password
  await page.keyboard.type('maya');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('button', { name: 'Don’t allow' })).toBeVisible();
  await tabTo(page, 'Don’t allow');
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/dashboard$/);
  await expect(page.getByRole('button', { name: 'Check in' })).toBeVisible();
  await tabTo(page, /^Check in: /);
  await page.keyboard.press('Enter');
  await expect(page.getByRole('button', { name: 'Yes, check me in' })).toBeVisible();
  await tabTo(page, 'Yes, check me in');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Checked in').first()).toBeVisible();
});

test('Enter sends a form, though a busy phone hasn’t shown the last letter yet', async ({ page }) => {
  const typeAtOnce = async (name: string, text: string) => {
    await page.getByRole('textbox', { name }).focus();
    const busy = page.evaluate(() => {
      const end = performance.now() + 300;
      while (performance.now() < end);
    });
    await Promise.all([busy, page.keyboard.insertText(text), page.keyboard.press('Enter')]);
  };
  await page.goto('/account-setup/access-code');
  await typeAtOnce('Access code', '123456');
  await expect(page.getByRole('button', { name: 'When were you born?' })).toBeVisible();

  await page.goto('/login/login');
  await page.getByRole('button', { name: 'Use my password' }).click();
  await page.getByLabel('Email address').fill('maya@example.com');
  await typeAtOnce('Password', 'maya');
  await expect(page.getByRole('button', { name: 'Don’t allow' })).toBeVisible();
});

test('by keyboard alone: enter a card in the form that the processor opens over the page', async ({ page }) => {
  await signIn(page, 'maya');
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, '/app/pages/billing');
  await page.getByRole('button', { name: 'Add a card' }).press('Enter');
  const enter = page.getByRole('button', { name: 'Enter card details' });
  await enter.press('Enter');
  const form = page.frameLocator('iframe');
  await expect(form.getByLabel('Card number')).toBeVisible();
  await expect(page.locator('iframe')).toBeFocused();
  await page.keyboard.press('Tab');
  await page.keyboard.type('4000000000001881');
  await form.getByRole('button', { name: 'Use this card' }).press('Enter');
  await expect(enter).toBeFocused();
  await expect(page.getByLabel('Last 4 digits')).toHaveValue('1881');
});

test('one press answers the warning before the sign-out, and typing goes on where it was', async ({ page }) => {
  await page.clock.install();
  await signIn(page, 'maya');
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, '/app/pages/messages');
  await page.getByRole('button', { name: 'Your question about sleep' }).click();
  await page.getByRole('button', { name: 'Reply', exact: true }).click();
  const message = page.getByRole('textbox', { name: 'Message' });
  await message.fill('Thank');
  await page.clock.fastForward(285_000);
  await expect(page.getByRole('button', { name: 'Stay signed in' })).toBeFocused();
  await page.keyboard.press('Space');
  await expect(message).toBeFocused();
  await page.keyboard.type(' you');
  await expect(message).toHaveValue('Thank you');
});

test('a question that opens by itself has the focus, so that it is read out', async ({ page }) => {
  await signIn(page, 'eva');
  await expect(page.getByRole('dialog', { name: 'Verify your email' })).toBeFocused();
  await signIn(page, 'maya');
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, '/app/pages/my-account/change-password');
  await page.getByLabel('New password').fill('Passw0rd');
  await page.goBack();
  await expect(page.getByRole('dialog', { name: 'Leave without saving?' })).toBeFocused();
});

test.describe('on a page enlarged to 400 %', () => {
  test.use({ viewport: { width: 320, height: 256 } });

  test('a new message gets its recipient and is sent', async ({ page }) => {
    await signIn(page, 'maya');
    await expect(page).toHaveURL(/dashboard$/);
    await goTo(page, '/app/pages/messages');
    await page.getByRole('button', { name: 'Write a message' }).click();
    await page.getByRole('checkbox', { name: 'Front desk' }).click();
    await page.getByRole('button', { name: 'Done' }).click();
    await page.getByRole('textbox', { name: 'Subject' }).fill('My next visit');
    await page.getByRole('textbox', { name: 'Message' }).fill('Could I come an hour later?');
    await page.getByRole('button', { name: 'Send' }).click();
    await expect(page.getByText('Your message is sent.')).toBeVisible();
  });
});
