import type { Page } from '@playwright/test';
import { test } from './phone.ts';
import { button, expect, goTo, signIn } from './walk.ts';

const body = (page: Page) => page.getByRole('textbox', { name: 'Message' });
const editor = (page: Page) => page.locator('kpt-message-editor');
const question = (page: Page) => page.locator('ion-alert');

/** Swipes the editor away, again if it was still moving. */
const swipe = (page: Page) =>
  expect(async () => {
    await page.mouse.move(195, 60);
    await page.mouse.down();
    await page.mouse.move(195, 800, { steps: 10 });
    await page.mouse.up();
    await expect(question(page).or(button(page, 'Drafts'))).toBeVisible({ timeout: 1000 });
  }).toPass();

type Way = readonly [name: string, leave: (page: Page) => Promise<unknown>];
const onPhone: readonly Way[] = [
  ['arrow', (page) => button(page, 'Back').click()],
  ['back key', (page) => page.evaluate(() => document.dispatchEvent(new Event('backbutton')))],
  ['swipe', swipe],
];
const onTablet: readonly Way[] = [
  ['Escape', (page) => page.keyboard.press('Escape')],
  ['tap beside it', (page) => page.mouse.click(5, 400)],
];

for (const [device, viewport, ways] of [
  ['phone', { width: 390, height: 844 }, onPhone],
  ['tablet', { width: 1024, height: 800 }, onTablet],
] as const) {
  test.describe(`on a ${device}`, () => {
    test.use({ viewport });

    test('no way out of a message loses what was typed, even when the practice can’t be reached', async ({
      page,
      practice,
    }) => {
      test.slow();
      const mailbox = practice.mailboxes['patient-1001'];
      const draft = mailbox?.threads.flatMap(({ messages }) => messages).find((message) => message.draft);
      draft?.to.push(mailbox?.contacts[0] ?? null); // a recipient, so that the editor asks for none
      await signIn(page, 'maya');
      await expect(page).toHaveURL('/app/pages/dashboard');
      await goTo(page, '/app/pages/messages');
      await button(page, 'Drafts').click();
      for (const [way, leave] of ways) {
        await test.step(way, async () => {
          const open = async () => {
            await page.getByRole('button', { name: 'My sleep diary' }).click();
            await expect(body(page)).toBeFocused();
          };
          await open();
          await leave(page);
          await expect(editor(page)).toHaveCount(0);

          await open();
          await body(page).fill('Something new');
          await leave(page);
          await question(page).getByRole('button', { name: 'Cancel' }).click();
          await expect(question(page)).toHaveCount(0);
          await expect(body(page)).toHaveValue('Something new');

          const drafts = /\/messages\/[^/]+$/;
          await page.route(drafts, (route) => route.abort());
          await leave(page);
          await question(page).getByRole('button', { name: 'Delete' }).click();
          await expect(editor(page)).toHaveCount(0);
          const toast = page.locator('ion-toast');
          await expect(toast).toContainText('Your draft is still there.');
          await toast.getByRole('button').click();
          await expect(toast).toHaveCount(0);
          await page.unroute(drafts);
        });
      }
    });
  });
}
