/*
 * Walks through the app in a 1280 by 800 window, as a mouse and a keyboard use it. Each test signs
 * in as Maya, goes on through the menu beside the page and often waits until the new page's title
 * has the focus, since later steps start from there. Where no role or text can tell the result,
 * tests measure boxes or read the colors out of a screenshot.
 */
import type { Locator, Page } from '@playwright/test';
import { startVisit } from '../sandbox/telehealth/visits.ts';
import { button, expect, look, signIn, test } from './walk.ts';

const size = { width: 1280, height: 800 };
// The size alone would leave touch and phone behavior on wherever the configuration emulates a
// phone.
test.use({ viewport: size, isMobile: false, hasTouch: false });

const menu = (page: Page) => page.getByRole('navigation', { name: 'Menu' });
/**
 * Names match by part unless `exact` is set, and a page may have a button of the same name, so the
 * search stays inside the menu.
 */
const entry = (page: Page, name: string) => menu(page).getByRole('button', { name, exact: true });
const title = (page: Page, name: string) => page.getByRole('heading', { name, level: 1, exact: true });

/**
 * Playwright gives null for a part that isn't visible. An empty box at the corner stands in for
 * it, so callers can calculate without a check.
 */
const boxOf = async (part: Locator) => (await part.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };

/** The colors in the middle of a row's four edges. */
async function colorsAtEdges(page: Page, row: Locator): Promise<string[]> {
  // As text the picture can be handed to the page, where the browser itself decodes the PNG.
  const picture = (await page.screenshot({ clip: await boxOf(row) })).toString('base64');
  return page.evaluate(async (picture) => {
    const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${picture}`)).blob());
    const { width, height } = image;
    const context = new OffscreenCanvas(width, height).getContext('2d');
    context?.drawImage(image, 0, 0);
    // Top, right, bottom and left, each one pixel inside the picture. At 200 by 48 these are (100,
    // 1), (198, 24), (100, 46) and (1, 24).
    const edges = [
      [width / 2, 1],
      [width - 2, height / 2],
      [width / 2, height - 2],
      [1, height / 2],
    ] as const;
    // A pixel turns into its red, green, blue and alpha joined by commas, such as "29,95,166,255".
    return edges.map(([x, y]) => String(context?.getImageData(x, y, 1, 1).data));
  }, picture);
}

test('the menu stands beside the page, and marks where the patient is', async ({ page }) => {
  await signIn(page, 'maya');
  await expect(button(page, 'Menu')).toHaveCount(0);
  await entry(page, 'Messages').click();
  await expect(title(page, 'Messages')).toBeFocused();
  await expect(entry(page, 'Messages')).toHaveAttribute('aria-current', 'page');
  await expect(page.getByRole('main')).toHaveCount(1);
  // The pointer rests on the menu, yet the wheel has to scroll the page beside it.
  await entry(page, 'Billing').hover();
  await page.mouse.wheel(0, 300);
  await expect(title(page, 'Messages')).not.toBeInViewport();
  // Scrolling leaves the focus on the title, so one step back reaches the button just before it.
  await page.keyboard.press('Shift+Tab');
  await expect(button(page, 'Log out')).toBeFocused();
  await look(page, 'desk-menu');

  await entry(page, 'Billing').click();
  await button(page, 'Make a payment').click();
  await expect(title(page, 'Make a payment')).toBeFocused();
  // A page below Billing still counts as Billing in the menu.
  await expect(entry(page, 'Billing')).toHaveAttribute('aria-current', 'page');
  await expect(entry(page, 'Messages')).not.toHaveAttribute('aria-current');
});

test('the menu asks before it leads away from something typed', async ({ page }) => {
  await signIn(page, 'maya');
  await entry(page, 'My account').click();
  await button(page, 'Personal details').click();
  await page.getByLabel('Preferred name').fill('May');
  await entry(page, 'Billing').click();
  await button(page, 'Keep editing').click();
  await expect(page.getByLabel('Preferred name')).toHaveValue('May');
  await expect(entry(page, 'My account')).toHaveAttribute('aria-current', 'page');
  // The same way out again: this time the answer has to lead on to the page that was asked for.
  await entry(page, 'Billing').click();
  await button(page, 'Discard my changes').click();
  await expect(title(page, 'Billing')).toBeFocused();
});

test('in a window that becomes narrower the menu opens over the page, and leaves it when there is room again', async ({
  page,
}) => {
  await signIn(page, 'maya');
  await entry(page, 'Billing').click();
  await page.setViewportSize({ ...size, width: 1000 });
  await expect(menu(page)).toBeHidden();
  await button(page, 'Menu').click();
  await expect(menu(page)).toBeVisible();
  // The menu is still open over the page here. Were anything of it left lying there, the click on
  // "Make a payment" would wait in vain.
  await page.setViewportSize(size);
  await expect(menu(page)).toBeVisible();
  await button(page, 'Make a payment').click();
  await expect(title(page, 'Make a payment')).toBeFocused();
});

test('the buttons follow a short page, stay in view on a long one, and wait under a slow press', async ({ page }) => {
  await signIn(page, 'maya');
  await entry(page, 'Billing').click();
  const pay = button(page, 'Make a payment');
  // Shows that this page is longer than the window. Otherwise the next line would prove nothing.
  await expect(page.getByText('September statement')).not.toBeInViewport();
  await expect(pay).toBeInViewport({ ratio: 1 });
  await pay.click();
  const lastLine = await boxOf(page.getByText('Billing address:'));
  const { y } = await boxOf(button(page, 'Pay $145.00'));
  // The gap between the last line and the button: a line at 400 that is 20 high and a button at
  // 450 give 30.
  expect(y - lastLine.y - lastLine.height).toBeLessThan(60);
  await look(page, 'desk-short-page');

  await entry(page, 'My account').click();
  await button(page, 'Account settings').click();
  await button(page, 'Change password').click();
  await page.getByLabel('New password').fill('Passw0rd');
  await page.getByLabel('Password again').pressSequentially('P');
  const cancel = await boxOf(button(page, 'Cancel'));
  // Just 3 pixels below the upper edge, so that even a small move of the button downwards would
  // make the release miss it.
  await page.mouse.move(cancel.x + cancel.width / 2, cancel.y + 3);
  await page.mouse.down();
  // A click needs press and release on the same button. The pause gives the page time to react to
  // the press before the release.
  await page.waitForTimeout(300);
  await page.mouse.up();
  await expect(button(page, 'Stay and finish')).toBeVisible();
});

test('by keyboard a row’s ring is seen on all sides', async ({ page }) => {
  await signIn(page, 'maya');
  await entry(page, 'Messages').click();
  await expect(title(page, 'Messages')).toBeFocused();
  // Five steps back from the title. They are made with keys because browsers may draw a focus ring
  // only for keyboard use.
  for (const key of ['Shift+Tab', 'Shift+Tab', 'Shift+Tab', 'Shift+Tab', 'Shift+Tab']) await page.keyboard.press(key);
  await expect(entry(page, 'Messages')).toBeFocused();
  const blue = '29,95,166,255';
  // Takes a new screenshot at each try, so a ring that fades in has time to reach its full color.
  await expect.poll(() => colorsAtEdges(page, entry(page, 'Messages'))).toEqual([blue, blue, blue, blue]);
});

test('while a visit runs the way home stays beside “Join now”', async ({ page }) => {
  await signIn(page, 'maya');
  await entry(page, 'Billing').click();
  await expect(title(page, 'Billing')).toBeFocused();
  // Changes the sandbox from the test's own process. The open page has to learn of it without a
  // reload.
  startVisit('patient-1001');
  const news = page.getByRole('alertdialog');
  await expect(news).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(news).toBeHidden();
  await expect(button(page, 'Join now')).toBeInViewport({ ratio: 1 });
  await look(page, 'desk-join-now');
  await button(page, 'Harbor Lane, Home').click();
  await expect(title(page, 'Welcome, Maya')).toBeFocused();
});
