import type { Page } from '@playwright/test';
import { write } from '../sandbox/telehealth/provider.ts';
import { startVisit } from '../sandbox/telehealth/visits.ts';
import { goIn, isCovered, listen, maya, message, moveChatBehindMore, openWaitingRoom } from './in-visit.ts';
import { button, expect, look, signIn, test } from './walk.ts';

const tapPicture = (page: Page) => page.touchscreen.tap(195, 400);

test('a tap on the picture hides the controls from eyes and fingers, but not from screen readers and keys', async ({
  page,
}) => {
  await goIn(page);
  const leave = button(page, 'Leave');
  await button(page, 'Unmute').click(); // keeps the focus
  await tapPicture(page);
  await expect.poll(() => isCovered(leave)).toBe(true);
  await look(page, 'visit-without-controls');
  for (const name of ['Change the view', 'Leave', 'Mute', 'Start Camera', 'Chat', 'More options'])
    await expect(button(page, name)).toBeVisible();

  // Where "Leave" lies, a tap only brings the controls back.
  const { x = 0, y = 0, width = 0 } = (await leave.boundingBox()) ?? {};
  await page.touchscreen.tap(x + width / 2, y + 20);
  await expect.poll(() => isCovered(leave)).toBe(false);
  await expect(button(page, 'Yes')).toHaveCount(0);

  // By key, and as screen readers move the focus.
  for (const reach of [() => page.keyboard.press('Tab'), () => leave.focus()]) {
    await tapPicture(page);
    await expect.poll(() => isCovered(leave)).toBe(true);
    await reach();
    await expect(leave).toBeFocused();
    await expect.poll(() => isCovered(leave)).toBe(false);
  }
});

for (const isChatBehindMore of [false, true])
  test(`hears that the visit begins after the waiting room, and that somebody writes, ${isChatBehindMore ? 'with' : 'without'} the chat behind "More"`, async ({
    page,
    practice,
  }) => {
    if (isChatBehindMore) moveChatBehindMore(practice);
    const heard = await listen(page);
    openWaitingRoom(practice);
    await signIn(page, 'maya');
    await page.getByRole('button', { name: 'Join video visit' }).click();
    await expect(message(page, 'Your provider will start the visit soon.')).toBeVisible();
    const visit = startVisit(maya);
    await expect.poll(heard).toContain('To be heard and seen, tap Unmute and Camera');

    await expect(button(page, 'Unmute')).toBeEnabled();
    await message(page, 'tap Unmute and Camera').click();
    await expect(button(page, 'Unmute')).toBeVisible();
    await tapPicture(page);
    write(visit, 'Can you hear me?');
    await expect.poll(heard).toContain(isChatBehindMore ? 'Can you hear me?' : 'New messages');
  });
