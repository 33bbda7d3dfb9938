import type { Page } from '@playwright/test';
import { writeToEverybody } from '../sandbox/messaging/mailboxes.ts';
import { button, expect, fillIn, goTo, look, signIn, test } from './walk.ts';

test.slow();

async function openMailbox(page: Page): Promise<void> {
  await signIn(page, 'maya');
  await expect(page).toHaveURL('/app/pages/dashboard');
  await goTo(page, '/app/pages/messages');
}

const row = (page: Page, subject: string) => page.getByRole('button', { name: subject });
const folder = (page: Page, name: string) => page.locator('ion-segment-button', { hasText: name });
const openThread = (page: Page) => page.locator('ion-modal');
const closeThread = (page: Page) => button(page, 'Messages').click();

test('reads a message, archives it and brings it back, marks one as unread, deletes another', async ({ page }) => {
  await signIn(page, 'maya');
  await expect(page).toHaveURL('/app/pages/dashboard');
  await button(page, 'Menu').click();
  await page.getByRole('navigation').getByRole('button', { name: 'Messages' }).click();
  await row(page, 'Unread Dr. Elena Ruiz').click();
  await expect(openThread(page).getByText('Thank you for writing.')).toBeVisible();
  await row(page, 'Folded').click();
  await expect(openThread(page).getByText('I still wake up around three.')).toBeVisible();
  await row(page, 'Breathing.pdf').click();
  await button(page, 'OK').click(); // documents open only on phones
  await look(page, 'messages-thread');
  await button(page, 'Archive').click();
  await expect(row(page, 'A form for your next visit')).toBeVisible();
  await expect(row(page, 'Your question about sleep')).toHaveCount(0);

  await folder(page, 'Archive').click();
  await row(page, 'Your question about sleep').click();
  await button(page, 'Back to inbox').click();
  await expect(row(page, 'Welcome to Harbor Lane')).toBeVisible();
  await expect(row(page, 'Your question about sleep')).toHaveCount(0);

  await folder(page, 'Inbox').click();
  await row(page, 'Your question about sleep').click();
  await button(page, 'More').click();
  await button(page, 'Mark as unread').click();
  await expect(row(page, 'Unread Dr. Elena Ruiz')).toBeVisible();

  await row(page, 'We received your payment').click();
  await expect(button(page, 'Locked')).toBeDisabled();
  await button(page, 'More').click();
  await button(page, 'Delete').click();
  await button(page, 'Yes').click();
  await expect(row(page, 'A form for your next visit')).toBeVisible();
  await expect(row(page, 'We received your payment')).toHaveCount(0);
  await look(page, 'messages-inbox');
});

test('a conversation is where the practice has it, even when the answer to a move gets lost', async ({
  page,
  practice,
}) => {
  await openMailbox(page);
  await row(page, 'Your question about sleep').click();
  await page.route(/\/move-folder\//, async (route) => {
    await route.fetch();
    await route.abort();
  });
  await button(page, 'Archive').click();
  await expect(page.locator('ion-toast')).toContainText('We can’t reach your practice');
  await expect(row(page, 'A form for your next visit')).toBeVisible();
  await expect(row(page, 'Your question about sleep')).toHaveCount(0);
  await folder(page, 'Archive').click();
  await expect(row(page, 'Your question about sleep')).toBeVisible();

  const mailbox = practice.mailboxes['patient-1001'];
  mailbox?.threads.splice(0, 1); // deleted on another device
  await row(page, 'Your question about sleep').click();
  await expect(page.getByText('This conversation isn’t there any more.')).toBeVisible();
  await expect(row(page, 'Your question about sleep')).toHaveCount(0);
  await expect(openThread(page)).toHaveCount(0);
});

test('a message that is marked as unread stays so, however late the practice hears that it was read', async ({
  page,
}) => {
  await openMailbox(page);
  const steps: string[] = [];
  page.on('response', (answer) => {
    if (answer.url().endsWith('/read')) steps.push('is read');
  });
  page.on('request', (request) => {
    if (request.url().endsWith('/unread')) steps.push('mark as unread');
  });
  const isWaiting = page.locator('ion-loading').waitFor();
  await page.route(/\/read$/, (route) => isWaiting.then(() => route.continue()));
  await row(page, 'Your question about sleep').click();
  await button(page, 'More').click();
  await button(page, 'Mark as unread').click();
  await expect.poll(() => steps).toHaveLength(2);
  expect(steps).toEqual(['is read', 'mark as unread']);
  await expect(row(page, 'Unread Dr. Elena Ruiz')).toBeVisible();
});

test('a mailbox or a message that doesn’t come says so, and comes with another try', async ({ page }) => {
  for (const request of [/\/folders\/Received\//, /\/threads\/[^/]+$/])
    await page.route(request, (route) => route.abort(), { times: 1 });
  await openMailbox(page);
  for (const failed of ['your messages', 'this conversation']) {
    if (failed === 'this conversation') await row(page, 'Your question about sleep').click();
    await expect(page.getByRole('alert')).toHaveText(new RegExp(`We couldn’t load ${failed}`));
    await button(page, 'Try again').click();
  }
  await expect(openThread(page).getByText('Thank you for writing.')).toBeVisible();
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('only "Sent" waits for the whole mailbox, and says so if that doesn’t come', async ({ page }) => {
  const connectionDrops = Promise.withResolvers<undefined>();
  await page.route(/\/threads$/, (route) => connectionDrops.promise.then(() => route.abort()));
  await openMailbox(page);
  await expect(row(page, 'Your question about sleep')).toBeVisible();
  writeToEverybody();
  await button(page, 'Menu').click();
  await page.getByRole('navigation').getByRole('button', { name: 'Messages' }).click();
  await expect(row(page, 'How are you?')).toBeVisible();
  await folder(page, 'Archive').click();
  await expect(row(page, 'Welcome to Harbor Lane')).toBeVisible();
  await button(page, 'Sent').click();
  await expect(page.locator('ion-skeleton-text:visible').first()).toBeVisible();
  connectionDrops.resolve(undefined);
  await expect(page.getByRole('alert')).toHaveText(/We couldn’t load your messages/);
  await folder(page, 'Inbox').click();
  await expect(row(page, 'How are you?')).toBeVisible();
  await expect(page.getByRole('alert')).toHaveCount(0);
  await page.unroute(/\/threads$/);
  await button(page, 'Sent').click();
  await expect(row(page, 'My sleep diary, week 24')).toBeVisible();
});

test('lists all that was sent, of which the next patient on this phone sees nothing, not even without a connection', async ({
  page,
}) => {
  await openMailbox(page);
  await button(page, 'Sent').click();
  await expect(row(page, 'My sleep diary, week 24')).toBeVisible(); // the inbox, which has ten rows, too, is gone
  const sent = page.locator('kpt-message-list:visible ion-item');
  await expect(sent).toHaveCount(10);
  await expect(async () => {
    await sent.last().scrollIntoViewIfNeeded();
    await expect(sent).toHaveCount(25, { timeout: 200 });
  }).toPass();
  await expect(sent.last()).toContainText('My sleep diary, week 1');
  await button(page, 'Menu').click();
  await button(page, 'Log out').click();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();

  await button(page, 'Use my password').click();
  await fillIn(page, 'sam');
  await button(page, 'Don’t allow').click();
  await page.getByRole('button', { name: /Harbor Lane/ }).click();
  await expect(page).toHaveURL('/app/pages/dashboard');
  await page.route(/\/messages\//, (route) => route.abort());
  await goTo(page, '/app/pages/messages');
  await expect(page.getByRole('alert')).toHaveText(/We couldn’t load your messages/);
  const isAskedAgain = page.waitForEvent('requestfailed', (request) => request.url().includes('/messages/'));
  await button(page, 'Sent').click();
  await isAskedAgain;
  await expect(page.getByRole('alert')).toHaveText(/We couldn’t load your messages/);
  await expect(page.getByText('My sleep diary')).toHaveCount(0);
  await page.unroute(/\/messages\//);
  await button(page, 'Try again').click();
  await expect(page.getByRole('heading', { name: 'You haven’t sent any messages yet' })).toBeVisible();
  await folder(page, 'Inbox').click();
  await expect(row(page, 'Unread Front desk')).toBeVisible();
});

test('a mailbox without any conversation is empty, and a patient without contacts begins none', async ({
  page,
  practice,
}) => {
  const mailbox = practice.mailboxes['patient-1001'];
  if (mailbox) practice.mailboxes['patient-1001'] = { ...mailbox, contacts: [], threads: [] };
  await openMailbox(page);
  await expect(page.getByRole('heading', { name: 'No messages here' })).toBeVisible();
  await button(page, 'Sent').click();
  await expect(page.getByRole('heading', { name: 'You haven’t sent any messages yet' })).toBeVisible();
  await button(page, 'Not available Write a message').click();
  await expect(page.getByRole('heading', { name: 'You can’t start a message here' })).toBeVisible();
});

test('a message from somebody who has left the practice can be read, but not answered', async ({ page, practice }) => {
  await openMailbox(page);
  await folder(page, 'Archive').click();
  await row(page, 'Our address has changed').click();
  await expect(openThread(page).locator('kpt-foreign-html')).toContainText('Good to know');
  await look(page, 'messages-no-sender');
  await button(page, 'Reply').click();
  await expect(page.locator('ion-toast')).toContainText('There’s nobody to reply to');
  const thread = practice.mailboxes['patient-1001']?.threads.find(
    ({ messages }) => messages[0]?.subject === 'Our address has changed',
  );
  expect(thread?.messages).toHaveLength(1);
});

test('a message with its own style sheet, links and forms changes nothing of the app', async ({ page }) => {
  await openMailbox(page);
  await row(page, 'Our groups this autumn').click();
  await expect(page.getByRole('heading', { name: 'This autumn', exact: true })).toBeVisible();
  await expect(page.locator('kpt-foreign-html form')).toHaveText(/Your password.*I’ll come.*A question\?/);
  await expect(page.locator('kpt-foreign-html').locator('input, textarea, select')).toHaveCount(0);
  await look(page, 'messages-foreign-html');
  for (const name of ['Sign in again', 'Our rooms', 'Our team']) await button(page, name).click();
  await page.locator('#choice').click();
  await expect(page.locator('audio')).toHaveJSProperty('autoplay', false);
  await page.evaluate(() => {
    window.open = (address) => {
      document.body.dataset['opened'] = String(address);
      return null;
    };
  });
  await page.getByRole('link', { name: 'example.com/groups' }).click();
  await expect(page.locator('body')).toHaveAttribute('data-opened', 'https://www.example.com/groups');
  await expect(page).toHaveURL('/app/pages/messages');
  await closeThread(page);
  await expect(button(page, 'Menu')).toBeVisible();
});
