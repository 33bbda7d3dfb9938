import type { Page } from '@playwright/test';
import type { state } from '../sandbox/state.ts';
import { button, codeOf, expect, goTo, look, signIn, test } from './walk.ts';

const row = (page: Page, subject: string) => page.getByRole('button', { name: subject });
const body = (page: Page) => page.getByRole('textbox', { name: 'Message' });

async function openMailbox(page: Page): Promise<void> {
  await signIn(page, 'maya');
  await expect(page).toHaveURL('/app/pages/dashboard');
  await goTo(page, '/app/pages/messages');
}

async function beginReply(page: Page): Promise<void> {
  await openMailbox(page);
  await row(page, 'Your question about sleep').click();
  await button(page, 'Reply').click();
}

/** What the patient has written below the question about sleep. The practice answers there, too. */
const findReplies = ({ mailboxes }: typeof state) =>
  mailboxes['patient-1001']?.threads[0]?.messages
    .filter(({ from }) => from?.participantId === 'patient-1001')
    .slice(1) ?? [];

const findReply = (practice: typeof state) => findReplies(practice).find((message) => message.draft);

async function attach(page: Page, name: string, bytes = 3000): Promise<void> {
  const chooser = page.waitForEvent('filechooser');
  await page.getByText('Attach a file').click();
  await (await chooser).setFiles({ name, mimeType: 'application/pdf', buffer: Buffer.alloc(bytes, name) });
}

test('answers with a file, and reads what the practice has to say', async ({ page, practice }) => {
  test.slow();
  await openMailbox(page);
  const editor = page.locator('kpt-message-editor');
  await page.route(/\/threads\/[^/]+$/, (route) => editor.waitFor().then(() => route.continue()), { times: 1 });
  await row(page, 'Your question about sleep').click();
  await page.route(/\/contacts$/, (route) => route.abort()); // an answer needs no list of contacts
  await button(page, 'Reply').click(); // before the conversation has loaded
  await button(page, 'Back').click();
  await expect(editor).toHaveCount(0);
  expect(findReplies(practice)).toEqual([]);

  await button(page, 'Reply').click();
  await expect(body(page)).toBeFocused();
  await body(page).fill('Thank you, I will try it tonight.');
  await attach(page, 'Diary.pdf');
  await expect(button(page, 'Remove Diary.pdf')).toBeVisible();
  await look(page, 'messages-reply');
  await button(page, 'Send').click();
  await expect(page.getByText('Your message is sent.')).toBeVisible();
  await expect(page.locator('kpt-view-messsage').getByText('Thank you, I will try it tonight.')).toBeVisible();

  const [sent] = findReplies(practice);
  expect(sent?.draft).toBe(false);
  expect(sent?.attachments.map(({ id = '' }) => practice.messageFiles.get(id)?.image)).toEqual([
    Buffer.alloc(3000, 'Diary.pdf').toString('base64'),
  ]);
  await page.getByRole('button', { name: 'Messages' }).click();
  await button(page, 'Sent').click();
  await expect(row(page, 'Thank you, I will try it tonight.')).toBeVisible();
  await expect(async () => {
    await page.getByRole('button', { name: 'Sent', exact: true }).click();
    await page.locator('ion-segment-button', { hasText: 'Inbox' }).click();
    await expect(row(page, 'We will look into it today.')).toBeVisible({ timeout: 500 });
  }).toPass();
});

test('writes a new message to two people, leaves it for later, and sends it without a subject', async ({
  page,
  practice,
}) => {
  test.slow();
  await openMailbox(page);
  await test.step('closes it while it opens', async () => {
    const threads = practice.mailboxes['patient-1001']?.threads.length;
    const isClosed = page
      .locator('kpt-message-editor ion-textarea') // the form is there before it can be filled in
      .waitFor()
      .then(() => button(page, 'Back').click());
    await page.route(/\/mailboxes\/[^/]+$/, (route) => isClosed.then(() => route.continue()), { times: 1 });
    const deletion = page.waitForResponse((answer) => answer.request().method() === 'DELETE');
    await button(page, 'Write a message').click();
    await deletion;
    expect(practice.mailboxes['patient-1001']?.threads).toHaveLength(threads ?? 0);
  });
  await button(page, 'Write a message').click();
  await page.getByRole('checkbox', { name: 'Front desk' }).click();
  await page.getByRole('checkbox', { name: 'Billing' }).click();
  await button(page, 'Done').click();
  for (const nothing of ['', ' \n ']) {
    await body(page).fill(nothing);
    await expect(page.locator('ion-toast')).toHaveCount(0);
    await button(page, 'Send').click();
    await expect(page.locator('ion-toast')).toContainText('Still missing: Message');
  }
  await body(page).fill('Could <you> look at my bill?');
  await look(page, 'messages-new');
  await button(page, 'Save & close').click();

  await button(page, 'Drafts').click();
  await row(page, 'Could <you> look at my bill?').click();
  await expect(body(page)).toHaveValue('Could <you> look at my bill?');
  await page.getByLabel('Subject').fill('');
  await button(page, 'Send').click();
  await page.locator('ion-alert').getByRole('button', { name: 'Send' }).click();
  await expect(page.getByText('Your message is sent.')).toBeVisible();
  const sent = practice.mailboxes['patient-1001']?.threads.at(-1)?.messages[0];
  expect(sent).toMatchObject({
    draft: false,
    subject: 'no subject',
    to: [{ name: 'Front desk' }, { name: 'Billing' }],
  });
});

for (const [name, begin] of [
  ['types', (page: Page) => page.getByLabel('Subject').click()],
  ['goes back', (page: Page) => button(page, 'Back').click()],
] as const) {
  test(`the list of contacts doesn’t open by itself once a patient ${name}`, async ({ page }) => {
    await openMailbox(page);
    const [isAsked, isThere] = [Promise.withResolvers<undefined>(), Promise.withResolvers<undefined>()];
    await page.route(codeOf('kpt-option-list'), async (route) => {
      isAsked.resolve(undefined);
      await isThere.promise;
      await route.continue();
    });
    await page.route(/\/threads\/[^/]+$/, async (route) => {
      await page.waitForTimeout(500); // "Back" deletes the draft first
      await route.continue();
    });
    await button(page, 'Write a message').click();
    await isAsked.promise;
    await begin(page);
    isThere.resolve(undefined);
    await expect(page.locator('kpt-option-list').waitFor({ timeout: 1000 })).rejects.toThrow();
  });
}

test('nothing typed is lost or sent twice, whatever fails', { tag: '@old-phone' }, async ({ page, practice }) => {
  test.slow();
  const notice = page.getByRole('alert');
  const failNext = (url: RegExp, method = 'POST') =>
    page.route(url, (route) => (route.request().method() === method ? route.abort() : route.fallback()), { times: 1 });
  await openMailbox(page);
  await row(page, 'Your question about sleep').click();
  await failNext(/\/messages$/);
  await button(page, 'Reply').click();
  await expect(page.locator('ion-toast')).toBeVisible();
  await button(page, 'Reply').click();
  await body(page).fill('Thank you.');

  await failNext(/\/attachments\/add$/);
  await attach(page, 'Diary.pdf');
  await expect(page.locator('ion-toast').last()).toContainText('Your file isn’t saved yet');
  await expect(page.getByText('Not uploaded yet')).toBeVisible();
  await failNext(/\/messages$/);
  await button(page, 'Back').click();
  await page.locator('ion-alert').getByRole('button', { name: 'Yes' }).click();
  await expect(notice).toContainText('Your message isn’t saved');
  await look(page, 'messages-not-saved');
  await failNext(/\/send$/);
  await button(page, 'Send').click();
  await expect(notice).toContainText('Your message wasn’t sent');
  await expect(body(page)).toHaveValue('Thank you.');

  practice.maintenance = { message: '', windowStart: '', windowEnd: '' };
  await button(page, 'Send').click();
  await expect(page.getByRole('heading', { name: 'We’ll be right back' })).toBeVisible();
  practice.maintenance = null;
  await button(page, 'Try again').click();
  await expect(body(page)).toHaveValue('Thank you.');

  practice.losesAnswerToNextMessage = true;
  await button(page, 'Send').click();
  await expect(page.getByText('Your message is sent.')).toBeVisible();
  const threads = practice.mailboxes['patient-1001']?.threads ?? [];
  const sent = threads.flatMap(({ messages }) => messages).filter(({ content }) => content === 'Thank you.');
  expect(sent.map(({ attachments }) => attachments.map(({ fileName }) => fileName))).toEqual([['Diary.pdf']]);
});

test('what the practice has refused or received says so', async ({ page, practice }) => {
  test.slow();
  await openMailbox(page);
  const threads = practice.mailboxes['patient-1001']?.threads ?? [];
  await row(page, 'Your question about sleep').click();
  await button(page, 'Reply').click();
  await body(page).fill('Thank you.');
  await attach(page, 'Diary.pdf');
  await expect.poll(() => findReply(practice)?.attachments).toHaveLength(1);
  threads[0]?.messages.pop(); // deleted on another device
  await button(page, 'Send').click();
  await expect(page.getByRole('alert')).toContainText('remove them here and attach them again');
  await look(page, 'messages-files-gone');
  await button(page, 'Remove Diary.pdf').click();
  await button(page, 'Yes, delete').click();
  await expect(page.getByRole('alert')).toHaveCount(0);
  expect(findReply(practice)?.content).toBe('Thank you.');

  Object.assign(threads[0] ?? {}, { isLocked: true });
  await button(page, 'Send').click();
  await expect(page.getByRole('alert')).toContainText('This conversation is closed.');
  await button(page, 'Delete').click();
  await button(page, 'Yes, delete').click();
  await button(page, 'Messages').click();

  await button(page, 'Drafts').click();
  await expect(row(page, 'My sleep diary')).toBeVisible();
  const draft = threads.flatMap(({ messages }) => messages).find((message) => message.draft);
  Object.assign(draft ?? {}, { draft: false, sent: draft?.modified }); // sent, though the app heard no answer
  await row(page, 'My sleep diary').click();
  await expect(page.getByText('Your message is sent.')).toBeVisible();
  await expect(row(page, 'My sleep diary')).toHaveCount(0);
  await expect(page.locator('kpt-message-editor')).toHaveCount(0);

  // Deleted on another device.
  for (const thread of threads) thread.messages = thread.messages.filter((message) => !message.draft);
  await row(page, 'No subject').click();
  await expect(page.getByText('This draft isn’t there any more.')).toBeVisible();
  await expect(row(page, 'No subject')).toHaveCount(0);
});

test('a long message is saved while it is written, and nobody waits for a save that hangs', async ({
  page,
  practice,
}) => {
  test.slow();
  await page.clock.install();
  await beginReply(page);
  await expect(body(page)).toBeFocused();
  const draft = () => findReply(practice);
  /** Types for twelve seconds without a pause of ten. */
  const write = async (text: string) => {
    await page.keyboard.type(text);
    await page.clock.runFor(6000);
    await page.keyboard.type('.');
    await page.clock.runFor(6000);
  };
  await write('One');
  await expect.poll(() => draft()?.content).toMatch(/^One/);

  const saves = /\/messages$/;
  let hanging = 0;
  await page.route(saves, () => void (hanging += 1));
  await write(' Two');
  await expect.poll(() => hanging).toBe(1);
  await page.unroute(saves);
  await write(' Three');
  await expect.poll(() => draft()?.content).toMatch(/^One. Two. Three/);

  await page.route(saves, () => void (hanging += 1), { times: 1 });
  await write(' Four');
  await expect.poll(() => hanging).toBe(2);
  await button(page, 'Send').click();
  await expect(page.getByText('Your message is sent.')).toBeVisible();
  expect(findReplies(practice)).toMatchObject([{ draft: false, content: 'One. Two. Three. Four.' }]);
});

test('what is written after a message was sent, and nobody here knew, is a message of its own', async ({
  page,
  practice,
}) => {
  test.slow();
  await page.clock.install();
  await beginReply(page);
  await body(page).fill('Thank you.');
  practice.losesAnswerToNextMessage = true;
  await page.route(/\/messages\/[^/]+$/, (route) => route.abort(), { times: 1 });
  await button(page, 'Send').click();
  await expect(page.getByRole('alert')).toContainText('Your message wasn’t sent');
  await body(page).fill('Thank you. Please call me.');
  await page.clock.runFor(10_000);
  await expect(page.getByText('Your message was already sent.')).toBeVisible();
  await look(page, 'messages-sent-before');

  await expect.poll(() => findReply(practice)?.content).toBe('Thank you. Please call me.');
  Object.assign(findReply(practice) ?? {}, { draft: false }); // sent on another device
  await attach(page, 'Diary.pdf');
  await expect.poll(() => findReply(practice)?.attachments).toMatchObject([{ fileName: 'Diary.pdf' }]);
  await body(page).fill('Thank you. Please call me today.');
  await button(page, 'Send').click();
  await expect(page.getByText('Your message is sent.')).toBeVisible();
  expect(findReplies(practice)).toMatchObject([
    { draft: false, content: 'Thank you.', attachments: [] },
    { draft: false, content: 'Thank you. Please call me.', attachments: [] },
    { draft: false, content: 'Thank you. Please call me today.', attachments: [{ fileName: 'Diary.pdf' }] },
  ]);
});

test('a phone that was put aside leaves alone what was written since on another device', async ({ page, practice }) => {
  await page.clock.install();
  await beginReply(page);
  const draft = () => findReply(practice);
  await body(page).fill('Thank you.');
  const saved = page.waitForResponse(/\/messages$/);
  await page.clock.runFor(10_000);
  await (await saved).finished();
  Object.assign(draft() ?? {}, { content: 'Thank you. Two pages more.' });
  await page.clock.fastForward(285_000);
  await button(page, 'Stay signed in').click();
  await button(page, 'Back').click();
  await button(page, 'Yes').click();
  await expect(page.locator('kpt-message-editor')).toHaveCount(0);
  expect(draft()?.content).toBe('Thank you. Two pages more.');
});

test('a message that was left for another site is still there within a minute, then only as a draft', async ({
  page,
  practice,
}) => {
  await beginReply(page);
  /** Reports what a browser would report that keeps the page: Playwright's doesn't. */
  const comeBackAfter = (seconds: number) =>
    page.evaluate((absence) => {
      dispatchEvent(new PageTransitionEvent('pagehide', { persisted: true }));
      const { now } = Date;
      Date.now = () => now() + absence * 1000;
      dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
    }, seconds);
  await body(page).fill('Only for my doctor');
  await comeBackAfter(50);
  await expect(body(page)).toHaveValue('Only for my doctor');
  const save = Promise.withResolvers<undefined>();
  await page.route(/\/messages$/, (route) => save.promise.then(() => route.continue()));
  await comeBackAfter(120);
  await expect(page.locator('body')).toHaveCSS('opacity', '0');
  save.resolve(undefined);
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  await expect(page.locator('body')).toHaveCSS('opacity', '1');
  expect(findReply(practice)?.content).toBe('Only for my doctor');
});

test('a draft that is only looked at stays as another device has changed or sent it', async ({ page, practice }) => {
  await beginReply(page);
  await body(page).fill('Thank you.');
  await button(page, 'Save & close').click();
  await button(page, 'Reply').click();
  await expect(body(page)).toHaveValue('Thank you.');
  Object.assign(findReply(practice) ?? {}, { content: 'Thank you. Two pages more.' });
  await button(page, 'Save & close').click();
  await expect(page.locator('kpt-message-editor')).toHaveCount(0);
  expect(findReply(practice)).toMatchObject({ content: 'Thank you. Two pages more.', snippet: 'Thank you.' });

  await button(page, 'Reply').click();
  await expect(body(page)).toHaveValue('Thank you. Two pages more.');
  Object.assign(findReply(practice) ?? {}, { draft: false });
  await button(page, 'Send').click();
  await expect(page.getByText('Your message is sent.')).toBeVisible();
  expect(findReplies(practice)).toHaveLength(1);
});

test('what was written outlives a file that hangs, a phone that sleeps, and a sign-out meanwhile', async ({
  page,
  practice,
}) => {
  test.slow();
  await page.clock.install();
  await beginReply(page);
  const draft = () => findReply(practice);
  const hasArrived = (text: string) => expect.poll(() => draft()?.content, { timeout: 8000 }).toBe(text);
  /** Lets the regular save pass before typing: the next one comes ten seconds later. */
  const write = async (text: string) => {
    await page.clock.runFor(10_000);
    await body(page).fill(text);
  };

  await body(page).fill('Before the file');
  const uploads = /\/attachments\/add$/;
  await page.route(uploads, () => undefined); // never answers
  await attach(page, 'Diary.pdf');
  await hasArrived('Before the file');
  await expect(page.getByText('Your file is taking a while')).toBeVisible();
  await look(page, 'messages-slow-file');
  await button(page, 'Don’t wait').click();
  await expect(page.getByText('Not uploaded yet')).toBeVisible();
  await page.unroute(uploads);

  await page.evaluate(() => Object.defineProperty(document, 'hidden', { value: true }));
  const saves: string[] = [];
  page.on('request', (request) => saves.push(request.postData() ?? ''));
  for (const events of [['visibilitychange'], ['beforeunload'], ['blur', 'visibilitychange']]) {
    const text = `Before ${events.join(' and ')}`;
    await write(text);
    await page.evaluate((names) => {
      for (const name of names) document.dispatchEvent(new Event(name, { bubbles: true }));
    }, events);
    await hasArrived(text);
  }

  await write('Before the sign-out');
  await page.clock.fastForward(285_000);
  await expect(button(page, 'Stay signed in')).toBeVisible();
  await hasArrived('Before the sign-out');
  await page.clock.fastForward(15_000);
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  expect(draft()?.content).toBe('Before the sign-out');
  // The first event has begun the save: another one would cancel it and begin again, which Safari drops by then.
  expect(saves.filter((text) => text.includes('Before blur and visibilitychange'))).toHaveLength(1);
});
