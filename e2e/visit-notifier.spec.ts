import type { Page } from '@playwright/test';
import { dropConnections } from '../sandbox/notifications/hub.ts';
import { invitationTo } from '../sandbox/telehealth/guest-links.ts';
import { endVisits, openVisit, startVisit } from '../sandbox/telehealth/visits.ts';
import { test as phoneWalk } from './phone.ts';
import { expect, fillIn, goTo, look, loseCode, openForm, signIn, test } from './walk.ts';

const maya = 'patient-1001';
const banner = (page: Page) => page.getByRole('alertdialog', { name: 'Dr. Elena Ruiz has started your video visit.' });
const joinNow = (page: Page) => page.getByRole('button', { name: 'Join now' });

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
/** Lets no visit open until the returned function is called. */
async function breakVisits(page: Page): Promise<() => Promise<void>> {
  const visit = /\/sessions\/[^/]+$/;
  await page.route(visit, (route) => route.abort());
  return () => page.unroute(visit);
}

/** Counts what the app and the hub send each other; "protocol" opens a connection. */
function listen(page: Page) {
  const [sent, received]: [string[], string[]] = [[], []];
  page.on('websocket', (socket) => {
    socket.on('framesent', ({ payload }) => sent.push(String(payload)));
    socket.on('framereceived', ({ payload }) => received.push(String(payload)));
  });
  const count = (messages: string[], text: string) => messages.filter((message) => message.includes(text)).length;
  return {
    connections: () => count(sent, '"protocol"'),
    rejoins: () => count(sent, '"RejoinGroups"'),
    news: (text: string) => count(received, text),
  };
}

/** Plays the provider on the sandbox's own page. */
async function pressInPractice(page: Page, name: string): Promise<void> {
  const { protocol, hostname, port } = new URL(page.url());
  const practice = await page.context().newPage();
  await practice.goto(`${protocol}//${hostname}:${String(Number(port) + 100)}`);
  await practice.getByRole('button', { name, exact: true }).click();
}

test('the provider starts the visit, and the patient goes in', async ({ page }) => {
  const hub = listen(page);
  await signIn(page, 'maya');
  await expect.poll(hub.connections).toBe(1);
  await pressInPractice(page, 'Start the visit of Maya');
  await expect.poll(() => hub.news('"TelehealthSessionStarted"'), { timeout: 1000 }).toBe(1);
  await expect(banner(page)).toBeVisible();
  await look(page, 'visit-started');
  await joinNow(page).click();
  await expect(page).toHaveURL(/\/app\/telehealth\?sessionId=.+&returnUrl=%2Fapp%2Fpages%2Fdashboard$/);
});

test('a patient who writes a message hears of the visit, and leaves for it without losing a word', async ({ page }) => {
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
  await goTo(page, '/app/pages/messages');
  await press(page, 'Write a message');
  await page.locator('kpt-option-list').getByText('Front desk').click();
  await press(page, 'Done');
  await page.getByRole('textbox', { name: 'Message' }).fill('Since Monday I can’t sleep');
  startVisit(maya);
  await expect(banner(page)).toBeVisible();
  await look(page, 'visit-started-while-writing');
  await page.touchscreen.tap(8, 500); // outside the question
  const mend = await breakVisits(page);
  await joinNow(page).click();
  await expect(banner(page)).toContainText('We couldn’t open your visit. Please try again.');
  await look(page, 'visit-not-opened-while-writing');
  await mend();
  await joinNow(page).click();
  await press(page, 'Yes'); // saves the message as a draft
  await expect(page).toHaveURL(/\/app\/telehealth\?sessionId=/);
});

test('a patient who has spent an hour on a form goes from it into the visit, also in a browser', async ({ page }) => {
  await page.clock.install();
  await signIn(page, 'maya');
  await openForm(page, 'Consent to telehealth');
  await page.clock.fastForward('01:10:00');
  startVisit(maya);
  await joinNow(page).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Close' }).click();
  await expect(page).toHaveURL(/\/app\/telehealth\?sessionId=/);
});

for (const when of ['before', 'after'])
  test(`a patient who goes into a visit from a form has to sign in when the session was refused ${when} it started`, async ({
    page,
    practice,
  }) => {
    const hub = listen(page);
    await signIn(page, 'maya');
    await expect.poll(hub.connections).toBe(1);
    await openForm(page, 'Consent to telehealth');
    if (when === 'after') startVisit(maya);
    await expect(banner(page)).toHaveCount(when === 'after' ? 1 : 0);
    practice.tokensValidFrom = Date.now();
    practice.refreshTokens.clear();
    if (when === 'before') startVisit(maya);
    await expect(banner(page)).toContainText('If you join now, the form closes.');
    await joinNow(page).click();
    await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  });

test('a patient who photographs an insurance card hears of the visit, and is asked about what they changed before', async ({
  page,
}) => {
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
  await goTo(page, '/app/pages/my-account');
  await press(page, 'Insurance');
  await page.getByRole('button', { name: 'Insurance company' }).click();
  await page.getByText('Harbor Mutual').click();
  await page.getByRole('button', { name: 'Front of card' }).click();
  await press(page, 'Take photo');
  await expect(page.locator('.shutter')).toBeEnabled();
  startVisit(maya);
  await expect(banner(page)).toBeVisible();
  await look(page, 'visit-started-while-photographing');
  await joinNow(page).click();
  await press(page, 'Discard my changes');
  await expect(page).toHaveURL(/\/app\/telehealth\?sessionId=/);
});

for (const system of ['android', 'ios'] as const)
  phoneWalk.describe(`on ${system}`, () => {
    phoneWalk.use({ system });

    phoneWalk(
      'a patient who fills in a form hears of the visit, and finds the form as it was until they leave',
      async ({ page }) => {
        const form = page.getByTitle('web page');
        const consent = form.contentFrame().getByRole('checkbox');
        const join = banner(page).getByRole('button', { name: 'Join now' }); // home below has one, too
        await signIn(page, 'maya');
        await press(page, 'Start: Consent to telehealth');
        await consent.check();
        startVisit(maya);
        await expect(banner(page)).toContainText('If you join now, the form closes.');
        await expect(form).toBeHidden();
        await look(page, `visit-started-over-form-${system}`);
        await press(page, 'Not now');
        await expect(form).toBeVisible();
        endVisits(maya);
        startVisit(maya);
        await expect(form).toBeHidden();
        endVisits(maya);
        await expect(form).toBeVisible();
        await expect(banner(page)).toHaveCount(0);
        await expect(consent).toBeChecked();

        startVisit(maya);
        await expect(banner(page)).toBeVisible();
        const mend = await breakVisits(page);
        await join.click();
        await expect(banner(page)).toContainText('We couldn’t open your visit. Please try again.');
        await expect(form).toBeHidden();
        await look(page, `visit-not-opened-over-form-${system}`);
        await mend();
        await join.click();
        await expect(page).toHaveURL(/\/app\/telehealth\?sessionId=/);
        await expect(form).toHaveCount(0);
      },
    );
  });

phoneWalk(
  'a patient who has asked for a form before the visit starts hears of it once the form is there',
  async ({ page }) => {
    const { promise: isAnswered, resolve: answer } = Promise.withResolvers<unknown>();
    await signIn(page, 'maya');
    await page.route(/request-templates/, async (route) => {
      await isAnswered;
      await route.continue();
    });
    await press(page, 'Start: Consent to telehealth');
    startVisit(maya);
    await expect(page.locator('.banner')).toBeVisible(); // still covered by "Please wait"
    answer(undefined);
    await expect(banner(page)).toContainText('If you join now, the form closes.');
    await press(page, 'Not now');
    await expect(page.getByTitle('web page')).toBeVisible();
  },
);

test('where the copay comes first, the way to the visit shows the check-in, and asks what becomes of a new card', async ({
  page,
  practice,
}) => {
  Object.assign(practice.practices[7] ?? {}, { requirePaymentForSelfCheckIn: true, hasAutoCC: true });
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
  await goTo(page, '/app/pages/billing');
  await press(page, 'Add a card');
  const card = page.locator('kpt-edit-card');
  await card.getByLabel('City').fill('Reno');
  startVisit(maya);
  await joinNow(page).click();
  await press(page, 'Keep editing');
  await expect(card.getByLabel('City')).toHaveValue('Reno');
  endVisits(maya);
  startVisit(maya);
  await joinNow(page).click();
  await press(page, 'Discard my changes');
  await press(page, 'Yes, check me in');
});

test('a patient who pays first goes into the visit that the provider has started again meanwhile', async ({
  page,
  practice,
}) => {
  Object.assign(practice.practices[7] ?? {}, { requirePaymentForSelfCheckIn: true, hasAutoCC: true });
  await signIn(page, 'maya');
  startVisit(maya);
  await joinNow(page).click();
  await press(page, 'Yes, check me in');
  endVisits(maya);
  const { id } = startVisit(maya);
  await press(page, 'Pay $25.00');
  await press(page, 'Yes, pay now');
  await press(page, 'All done');
  await expect(page).toHaveURL(new RegExp(`/app/telehealth\\?sessionId=${id}`));
});

for (const [state, status] of [
  ['nobody has ended', 200],
  ['can’t be read any more', 404],
] as const)
  test(`an older visit that ${state} doesn’t hide the one that runs`, async ({ page, practice }) => {
    const [next, old] = practice.appointments[maya] ?? [];
    if (!next || !old) throw new Error('Maya has too few appointments');
    const { id } = openVisit(old);
    if (status !== 200) await page.route(`**/sessions/${id}/**`, (route) => route.fulfill({ status }));
    startVisit(maya, next);
    await signIn(page, 'maya');
    await expect(banner(page)).toBeVisible();
  });

test('a running visit is announced without a connection to the hub, and says when it doesn’t open', async ({
  page,
}) => {
  await page.route(/tarnelHub/, (route) => route.abort());
  startVisit(maya);
  await signIn(page, 'maya');
  await expect(banner(page)).toBeVisible();
  const mend = await breakVisits(page);
  await joinNow(page).click();
  await expect(banner(page).getByRole('alert')).toHaveText('We couldn’t open your visit. Please try again.');
  await look(page, 'visit-not-opened');
  await mend();
  await joinNow(page).click();
  await expect(page).toHaveURL(/\/app\/telehealth/);
});

for (const who of ['patient', 'guest'])
  test(`after a new release the app offers a ${who} to start again, and then opens the visit`, async ({
    page,
    address,
  }) => {
    const visit = startVisit(maya);
    const bringBack = await loseCode(page, 'telehealthRoutes');
    if (who === 'patient') await signIn(page, 'maya');
    else await page.goto(invitationTo(visit.patients[0].appointment, address).links.browser);
    await joinNow(page).click();
    await expect(page.getByRole('alertdialog')).toContainText('This part couldn’t be loaded');
    await expect(banner(page)).toBeHidden();
    await look(page, `visit-after-release-${who}`);
    await bringBack();
    await press(page, 'Start again');
    if (who === 'patient') {
      await press(page, 'Use my password');
      await fillIn(page, 'maya');
    }
    await joinNow(page).click();
    await expect(page).toHaveURL(/\/app\/telehealth\?sessionId=/);
  });

test('the connection to the hub drops and comes back', async ({ page }) => {
  const hub = listen(page);
  await signIn(page, 'maya');
  await expect.poll(hub.connections).toBe(1);
  dropConnections();
  await expect.poll(hub.rejoins).toBe(1);
  startVisit(maya);
  await expect(banner(page)).toBeVisible();
  endVisits(maya);
  await expect(banner(page)).toBeHidden();
  await expect(joinNow(page)).toHaveCount(0);
  expect([hub.connections(), hub.rejoins()]).toEqual([2, 1]);
});

test('the next one to sign in on this phone hears of their own visit only', async ({ page }) => {
  const hub = listen(page);
  startVisit(maya);
  await signIn(page, 'maya');
  await expect(banner(page)).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(banner(page)).toBeHidden();
  await expect(joinNow(page)).toBeVisible();
  await look(page, 'visit-waits');
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: 'Log out' }).click();

  await page.getByRole('button', { name: 'Use my password' }).click();
  await fillIn(page, 'sam');
  await page.getByRole('button', { name: 'Don’t allow' }).click();
  await page.getByRole('button', { name: /Juniper Clinic/ }).click();
  await expect.poll(hub.connections).toBe(2);
  startVisit(maya);
  startVisit('patient-1003');
  await expect(page.getByRole('alertdialog')).toContainText('Anh Pham, LCSW has started your video visit.');
  expect([hub.news('Elena Ruiz'), hub.news('"TelehealthSessionStarted"')]).toEqual([0, 1]);
});
