import type { Page } from '@playwright/test';
import { joinAsProvider, setReachable } from '../sandbox/meeting/meeting.ts';
import { allow, write } from '../sandbox/telehealth/provider.ts';
import { endVisit, nextVisitOf, openChat, patientsOf } from '../sandbox/telehealth/visits.ts';
import { emptyGuid } from '../src/app/base/helpers/guid.ts';
import { goIn, goInTogether, home, isCovered, message, moveChatBehindMore, openWaitingRoom, sam } from './in-visit.ts';
import { button, expect, look, remembered, signIn, test } from './walk.ts';

const messages = (page: Page) => page.getByRole('log').locator('kpt-single-chat-message');
const field = (page: Page) => page.getByRole('textbox', { name: 'Message' });

async function send(page: Page, text: string): Promise<void> {
  await field(page).fill(text);
  await button(page, 'Send').click();
}

async function writeTo(page: Page, name: string): Promise<void> {
  await page.locator('ion-select').click();
  await page.getByRole('radio', { name }).click();
}

test('two patients and the provider write to one another, to all and to one', async ({ page, browser, address }) => {
  const appointment = nextVisitOf(sam);
  if (!appointment) throw new Error('Sam has no video visit');
  const provider = 'Dr. <img src="" onerror="document.title = 1"> Pham';
  for (const patient of patientsOf(appointment)) patient.appointment.provider = provider;
  const { visit, phone } = await goInTogether(page, browser, address);

  write(visit, 'Shall we <b>begin</b>?');
  await button(page, 'Chat New messages').click();
  await expect(messages(page)).toHaveText(/pham to everyone\s*Shall we begin\?$/i);
  const typed = '<b>5 < 6</b> & "yes"\nI’m here';
  await send(page, typed);
  await button(phone, 'Chat New messages').click();
  for (const one of [page, phone]) await expect(messages(one).last().locator('.bubble')).toHaveText(typed);

  await writeTo(page, provider);
  await send(page, 'Only for the provider');
  await expect(messages(page).last()).toContainText('(privately)');
  const [, toMaya, toSam] = visit.participants;
  if (!toMaya || !toSam) throw new Error('Somebody is missing');
  write(visit, 'Only for Maya', toMaya);
  write(visit, 'For everybody');
  await expect(messages(page)).toHaveCount(5);
  await expect(messages(phone)).toHaveCount(3);
  await expect(phone.getByText('Only for')).toHaveCount(0);
  await look(page, 'visit-chat');
  expect(await page.title()).not.toBe('1');

  await button(page, 'Back to the visit').click();
  await expect(button(page, 'Chat')).toBeVisible(); // no longer "Chat New messages"
  await phone.context().close();
});

test('writes from the waiting room once the provider has opened the chat there', async ({ page, practice }) => {
  openWaitingRoom(practice);
  await signIn(page, 'maya');
  await page.getByRole('button', { name: 'Join video visit' }).click();
  await expect(message(page, 'Your provider will start the visit soon.')).toBeVisible();
  await expect(button(page, 'Chat')).toBeHidden();
  practice.visits.forEach(openChat);
  await expect(button(page, 'Chat')).toBeVisible();
  await look(page, 'visit-waiting-room-chat');
  await button(page, 'Chat').click();
  await send(page, 'I’m here');
  await expect(messages(page)).toContainText('to Dr. Elena Ruiz');
});

test('writes too much, while the connection is lost, when the chat is off, and until the visit ends', async ({
  page,
}) => {
  const visit = await goIn(page);
  await button(page, 'Chat').click();
  await send(page, 'ệ'.repeat(1024));
  await expect(page.getByText('too long, so nobody got it')).toBeVisible();
  await look(page, 'visit-chat-too-long');

  await field(page).fill('I’ll be right back');
  setReachable(false);
  await expect(button(page, 'Send')).toBeDisabled();
  setReachable(true);
  await expect(button(page, 'Send')).toBeEnabled();
  await button(page, 'Send').click();
  await expect(messages(page).last()).toContainText('I’ll be right back');

  allow(visit, { Chat: false });
  await expect(page.getByText('Your provider has turned the chat off')).toBeVisible();
  await expect(messages(page)).toHaveCount(0);
  await expect(field(page)).toBeDisabled();
  await look(page, 'visit-chat-off');
  allow(visit, { Chat: true });
  await expect(messages(page)).toHaveCount(2);

  await page.route('**/*.js', (route) => route.abort()); // after a release the old scripts are gone
  endVisit(visit);
  await expect(page.getByText('Your provider has left the visit.')).toBeVisible();
});

test('what was written in a visit doesn’t stay in the page’s memory after the sign-out', async ({ page }) => {
  const dream = 'marmalade clouds';
  const visit = await goIn(page);
  write(visit, `Did you dream of ${dream} again?`);
  await button(page, 'Chat New messages').click();
  await expect(messages(page)).toContainText(dream);
  expect(await remembered(page, [dream])).toEqual([dream]);
  endVisit(visit);
  await button(page, 'Close').click();
  await expect(home(page)).toBeVisible();
  await button(page, 'Menu').click();
  await button(page, 'Log out').click();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  await expect.poll(() => remembered(page, [dream]), { timeout: 60_000 }).toEqual([]);
});

test('a new message shows by itself where the chat is behind "More", and its link leads nobody out of the visit', async ({
  page,
  practice,
  address,
}) => {
  moveChatBehindMore(practice);
  const visit = await goIn(page);
  await expect(button(page, 'Chat')).toBeHidden();
  const news = page.getByRole('button', { name: 'Dr. Elena Ruiz:' });
  write(visit, 'Here is the <b>breathing exercise</b> we talked about');
  await expect(news).toContainText('Here is the breathing exercise we');
  await look(page, 'visit-new-message');
  // The first message may have gone by itself.
  write(visit, `<a href="${address}/runtime-config.js">Did you find it?</a>`);
  await news.getByText('Did you find it?').click();
  await expect(messages(page)).toHaveCount(2);
  const tab = page.waitForEvent('popup');
  await messages(page).getByRole('link').click();
  await expect(await tab).toHaveURL(/runtime-config/);
  await button(page, 'Back to the visit').click();
  await expect(news).toBeHidden();

  write(visit, 'Are you there?');
  await button(page, 'More options, New messages').click();
  await expect(page.locator('ion-item', { has: page.getByRole('img', { name: 'New messages' }) })).toHaveText('Chat');
  await look(page, 'visit-more-new-message');
  await page.getByRole('button', { name: 'Chat' }).click();
  await expect(messages(page)).toHaveCount(3);
});

test('a guest can neither write in the provider’s name nor cover the visit', async ({ page, practice }) => {
  moveChatBehindMore(practice);
  const visit = await goIn(page);
  const guest = joinAsProvider(visit.id, 'kim', 'Guest|7|Kim');
  const [{ attendeeId, name }] = visit.participants;
  const receiver = { attendeeId: emptyGuid, name: 'Everyone' };
  const news = page.getByRole('button', { name: 'Kim:' });
  const unclear = '<form><input name="nextSibling"></form>'; // Angular fails to clean such a form
  for (const content of [
    `${unclear}<h1>${'Look<br>'.repeat(99)}</h1>`,
    '<p class="cover">You have been signed out</p>',
  ]) {
    guest.say('chatDataTopic', { id: content, content, sender: { attendeeId, name }, receiver });
    await expect(news.locator('.cover, h1')).toHaveCount(1);
    expect(await isCovered(button(page, 'Leave'))).toBe(false);
    expect((await news.boundingBox())?.height).toBeLessThan(150);
  }
  await news.click();
  await expect(messages(page)).toHaveText([/kim to everyone/i, /kim to everyone/i]);
  await expect.poll(() => isCovered(messages(page).last().locator('.names'))).toBe(false);
});

test.describe('at a desk', () => {
  test.use({ viewport: { width: 1280, height: 800 }, isMobile: false, hasTouch: false });

  test('the chat stands beside the picture, and the visit can be used meanwhile', async ({ page }) => {
    const visit = await goIn(page);
    await button(page, 'Chat').click();
    await field(page).fill('I am');
    write(visit, 'How are you?');
    await expect(messages(page)).toHaveText(/How are you\?$/);
    await expect(button(page, 'Chat')).toBeVisible(); // not "Chat New messages"
    const edges = (part: string) =>
      page.locator(part).evaluate((element) => {
        const { left, right } = element.getBoundingClientRect();
        return [left, right];
      });
    await expect.poll(() => edges('kpt-chat')).toEqual([900, 1280]);
    expect(await edges('.ion-page.visit')).toEqual([0, 900]);
    const [left = 0, right = 0] = await edges('.passing'); // "To be heard and seen, tap Unmute and Camera."
    expect((left + right) / 2).toBe(450);
    // Ionic makes a landmark of each header and footer.
    const landmarks = ['landmark-no-duplicate-banner', 'landmark-no-duplicate-contentinfo', 'landmark-unique'];
    await look(page, 'visit-chat-desk', ...landmarks);

    const mute = button(page, 'Unmute');
    await mute.focus();
    await page.keyboard.press('Enter');
    await expect(button(page, 'Mute')).toBeFocused();
    const back = page.locator('kpt-chat').getByRole('button').first();
    await back.focus();
    await page.keyboard.press('Shift+Tab');
    await expect(back).not.toBeFocused();
    await page.keyboard.press('Tab');
    await expect(back).toBeFocused();
    await button(page, 'Leave').click();
    await button(page, 'No').click();
    await expect(field(page)).toHaveValue('I am');
    await button(page, 'Chat').click();
    await expect(field(page)).toHaveCount(0);
    await button(page, 'Chat').click();
    await expect(field(page)).toBeVisible();
    await button(page, 'Leave').focus();
    await page.keyboard.press('Escape');
    await expect(field(page)).toHaveCount(0);
    await expect.poll(() => edges('.ion-page.visit')).toEqual([0, 1280]);
  });
});
