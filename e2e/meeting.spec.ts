import type { Route } from '@playwright/test';
import { endLonelyMeetings, endMeeting, limits, MeetingEnd, peopleIn, speak } from '../sandbox/meeting/meeting.ts';
import { dropConnections } from '../sandbox/notifications/hub.ts';
import { answerRequest, mute, remove } from '../sandbox/telehealth/provider.ts';
import { endVisit, startVisit } from '../sandbox/telehealth/visits.ts';
import {
  askToJoin,
  goIn,
  goInTogether,
  home,
  letIn,
  maya,
  message,
  openWaitingRoom,
  picture,
  runningDevices,
  seeMove,
  watchDevices,
} from './in-visit.ts';
import { button, expect, fillIn, goTo, look, signIn, test } from './walk.ts';

test('comes early, waits, sees and hears the provider, and leaves', async ({ page, practice }) => {
  await watchDevices(page);
  openWaitingRoom(practice);
  await signIn(page, 'maya');
  await page.getByRole('button', { name: 'Join video visit' }).click();
  await expect(message(page, 'Your provider will start the visit soon.')).toBeVisible();
  const unmute = button(page, 'Unmute');
  await expect(unmute).toBeDisabled();
  await look(page, 'visit-waiting-room');
  const place = await unmute.boundingBox();

  const visit = startVisit(maya);
  await expect(picture(page)).toBeVisible();
  expect(await unmute.boundingBox()).toEqual(place); // whoever taps just then isn't seen instead
  await unmute.click();
  await button(page, 'Start Camera').click();
  await expect.poll(() => peopleIn(visit.id).filter(({ muted, video }) => !muted && video).length).toBe(2);
  expect(await runningDevices(page)).toHaveLength(2);
  await look(page, 'visit-speaking');

  visit.provider?.leave();
  const away = message(page, 'Your provider isn’t here right now.');
  await expect(away).toBeVisible();
  await look(page, 'visit-provider-away');
  startVisit(maya);
  await expect(picture(page)).toBeVisible();
  await expect(away).toBeHidden();

  await button(page, 'Leave').click();
  await button(page, 'Yes').click();
  await expect(home(page)).toBeVisible();
  expect(await runningDevices(page)).toEqual([]);
  // The patient may go back in, but isn't asked to.
  await expect(button(page, 'Join now')).toBeVisible();
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
  // The practice gets the visit's log.
  const regions = () => visit.events.map(({ attributes }) => attributes['nearestMediaRegion']);
  await expect.poll(regions).toContain('us-east-1');
});

test('waits alone until the meeting ends, joins again, and sees the late provider', async ({ page, practice }) => {
  const waiting = message(page, 'Your provider will start the visit soon.');
  openWaitingRoom(practice);
  await signIn(page, 'maya');
  await page.getByRole('button', { name: 'Join video visit' }).click();
  await expect(waiting).toBeVisible();
  endLonelyMeetings();
  await expect(page.getByRole('heading', { name: 'Your provider hasn’t come yet' })).toBeVisible();
  await look(page, 'visit-provider-late');
  await button(page, 'Close').click();
  await page.getByRole('button', { name: 'Join video visit' }).click();
  await expect(waiting).toBeVisible();
  startVisit(maya);
  await expect(picture(page)).toBeVisible();
});

test('signs in again when the session is refused in the waiting room, and hears that the provider has started', async ({
  page,
  practice,
}) => {
  openWaitingRoom(practice);
  await signIn(page, 'maya');
  await page.getByRole('button', { name: 'Join video visit' }).click();
  await expect(message(page, 'Your provider will start the visit soon.')).toBeVisible();
  practice.tokensValidFrom = Date.now();
  practice.refreshTokens.clear();
  dropConnections(); // a new connection is refused, too
  startVisit(maya);
  await button(page, 'Use my password').click();
  await fillIn(page, 'maya');
  await button(page, 'Don’t allow').click();
  await expect(page.getByText('Dr. Elena Ruiz has started your video visit.')).toBeVisible();
});

test('is on the way in when the provider starts, and stays in', async ({ page, practice }) => {
  openWaitingRoom(practice);
  await signIn(page, 'maya');
  const late: Route[] = [];
  await page.route(/\/sessions\/[^/]+$/, async (route) => {
    const request = route.request();
    // The provider starts while the patient connects.
    if (request.postData()?.includes('"Start"')) startVisit(maya);
    if (request.method() === 'GET' && practice.visits[0]?.provider) late.push(route);
    else await route.continue();
  });
  await page.getByRole('button', { name: 'Join video visit' }).click();
  await expect(picture(page)).toBeVisible();
  for (const route of late) {
    await route.continue();
    await route.request().response();
  }
  await button(page, 'Unmute').click();
  const unmuted = () => practice.visits.flatMap(({ id }) => peopleIn(id)).filter(({ muted }) => !muted);
  await expect.poll(() => unmuted().length).toBe(2);
  await expect(picture(page)).toBeVisible();
});

test('is let in while the connection is down, and asks again', async ({ page }) => {
  const visit = await askToJoin(page);
  const [patient] = visit.patients;
  dropConnections();
  answerRequest(visit, patient, true);
  await expect.poll(() => patient.isAsking).toBe(true);
  await letIn(page, visit);
});

for (const [connection, delays] of [
  ['had been given up', [1, 2, 4, 8, 16, 32]],
  ['waits for its next try', [1, 2, 4, 8, 16]],
] as const)
  test(`asks again at once when the network is back and the connection ${connection}`, async ({ page }) => {
    await page.clock.install();
    const visit = await askToJoin(page);
    const [patient] = visit.patients;
    patient.isAsking = false;
    const hub = 'tarnelHub';
    await page.route(`**/${hub}/**`, (route) => route.abort());
    dropConnections();
    for (const seconds of delays) {
      const tried = page.waitForEvent('requestfailed', (request) => request.url().includes(hub));
      await page.clock.runFor(seconds * 1000 + 500);
      await tried;
    }
    await page.unroute(`**/${hub}/**`);
    const comeBack = async () => {
      await page.evaluate(() => dispatchEvent(new Event('online')));
      return patient.isAsking;
    };
    await expect.poll(comeBack, { timeout: 10_000 }).toBe(true);
  });

test('is asked before a link or the browser’s Back ends the visit', async ({ page }) => {
  const visit = await goIn(page);
  await goTo(page, '/app/pages/billing');
  await expect(button(page, 'No')).toBeVisible();
  await look(page, 'visit-leave-question');
  await button(page, 'No').click();
  await expect(button(page, 'Unmute')).toBeEnabled();
  expect(peopleIn(visit.id)).toHaveLength(2);
  await goTo(page, '/app/pages/billing');
  await button(page, 'Yes').click();
  await expect(page.getByRole('heading', { name: 'Billing' })).toBeVisible();
  await expect.poll(() => visit.participants.length).toBe(1);
  // The next visit is still announced.
  const join = button(page, 'Join now');
  await expect(join).toBeVisible(); // leads back into this visit
  endVisit(visit);
  await expect(join).toHaveCount(0);
  startVisit(maya);
  await join.click();
  await expect(message(page, 'Please wait to be let in.')).toBeVisible();
  await page.goBack();
  await button(page, 'Yes').click();
  await expect(page.getByRole('heading', { name: 'Billing' })).toBeVisible();
});

test('is let in, muted and removed by the provider', { tag: '@old-phone' }, async ({ page }) => {
  const visit = await askToJoin(page);
  await look(page, 'visit-asking');
  await letIn(page, visit);
  await button(page, 'Unmute').click();
  const me = visit.participants[1]?.attendeeId ?? '';
  mute(visit, me, true);
  await expect(message(page, 'Your provider turned your microphone off.')).toBeVisible();
  await expect(button(page, 'Unmute')).toBeVisible();
  remove(visit, me);
  await page.waitForTimeout(200);
  remove(visit, me); // a double tap
  await expect(page.getByText('Your provider ended it for you.')).toBeVisible();
  await look(page, 'visit-removed');
  await button(page, 'Close').click();
  await expect(home(page)).toBeVisible();

  await button(page, 'Join now').click(); // it was a mistake
  await letIn(page, visit);
  await seeMove(picture(page));
});

test('finds the meeting full, is refused, is removed, and reads it each time', async ({ page }) => {
  const lost = message(page, 'We lost the connection');
  const visit = await askToJoin(page);
  const me = () => visit.participants.at(-1)?.attendeeId;
  limits.people = 1; // the provider
  answerRequest(visit, visit.patients[0], true);
  await expect(lost).toBeVisible();
  limits.people = 2;
  for (const [why, text] of [
    [MeetingEnd.Refused, lost],
    [MeetingEnd.Removed, page.getByText('Your provider ended it for you.')],
  ] as const) {
    await button(page, 'Join now').click();
    await letIn(page, visit);
    endMeeting(visit.id, why, me());
    await expect(text).toBeVisible();
  }
});

test('hears of a provider who drops out and comes back, at home and while they still read that the visit is over', async ({
  page,
}) => {
  const announcement = page.getByRole('alertdialog', { name: 'has started your video visit' });
  const visit = await goIn(page);
  visit.provider?.leave();
  await button(page, 'Close').click();
  await expect(home(page)).toBeVisible();
  await expect(button(page, 'Join now')).toBeVisible();
  await expect(announcement).toHaveCount(0); // the provider isn't back yet
  startVisit(maya);
  await expect(announcement).toBeVisible();

  await button(page, 'Join now').click();
  await letIn(page, visit);
  visit.provider?.leave();
  await expect(button(page, 'Close')).toBeVisible();
  startVisit(maya);
  await button(page, 'Close').click();
  await expect(announcement).toBeVisible();
});

test('gives up waiting, tries again, is turned away, and has the time to read it', async ({ page }) => {
  const visit = await askToJoin(page);
  await button(page, 'Leave').click();
  await button(page, 'Yes').click();
  await expect(home(page)).toBeVisible();
  await button(page, 'Join now').click();
  await expect(message(page, 'Please wait to be let in.')).toBeVisible();
  answerRequest(visit, visit.patients[0], false);
  await expect(message(page, 'You can’t join this visit right now')).toBeVisible();
  await look(page, 'visit-turned-away');
  await expect(home(page)).toBeVisible();
  await page.goBack();
  await expect(page).not.toHaveURL(/telehealth/);
});

test('nobody lets her in: whoever finds the phone hours later doesn’t find her session', async ({ page }) => {
  await page.clock.install();
  await askToJoin(page);
  await page.clock.fastForward('03:00:00');
  await button(page, 'Leave').click();
  await button(page, 'Yes').click();
  await expect(page).toHaveURL(/login/);
});

test('two patients and the provider see and hear one another', async ({ page, browser, address }) => {
  const { visit, phone } = await goInTogether(page, browser, address);
  const shown = (name: string) => page.locator('kpt-speaker-mode').getByText(name);
  await expect(shown('Anh Pham')).toBeVisible();

  await button(phone, 'Unmute').click();
  await button(phone, 'Start Camera').click();
  const { attendeeId = '' } = visit.participants[2] ?? {};
  speak(visit.id, attendeeId);
  await expect(shown('Sam')).toBeVisible();
  await expect(picture(page)).toBeVisible();
  await look(page, 'visit-group');
  await button(phone, 'Mute').click();
  await expect(page.locator('kpt-speaker-mode').getByRole('img', { name: 'Muted' })).toBeVisible();
  await button(phone, 'Leave').click();
  await button(phone, 'Yes').click();
  await expect(shown('Anh Pham')).toBeVisible();
  await phone.context().close();
  endVisit(visit);
  await expect(page.getByText('Your provider has left the visit.')).toBeVisible();
});

test('finds the way back in after the app was closed, even when the first answer gets lost', async ({
  page,
  practice,
}) => {
  const visit = await goIn(page);
  // Older visits that nobody has ended come before this one.
  practice.visits.unshift(...Array.from({ length: 20 }, (_, at) => ({ ...visit, id: `old-${String(at)}` })));
  await button(page, 'Unmute').click();
  await expect.poll(() => peopleIn(visit.id).filter(({ muted }) => !muted).length).toBe(2);
  await page.route(`**/sessions/${visit.id}`, (route) => route.abort(), { times: 1 });
  await page.reload();
  await button(page, 'Yes').click();
  await expect(page).toHaveURL(/telehealth\?sessionId=[^&]+$/); // without the link that a guest's address contains
  await letIn(page, visit);
  expect(peopleIn(visit.id)).toHaveLength(2);
});

for (const [when, isEnded] of [
  ['after its end', true],
  ['the next day, though nobody has ended it', false],
] as const)
  test(`closed in a visit and opened ${when}, the app asks who is there`, async ({ page }) => {
    const visit = await goIn(page);
    await page.goto('about:blank');
    if (isEnded) endVisit(visit);
    else await page.clock.install({ time: Date.now() + 20 * 3_600_000 });
    await page.goto('/');
    await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  });
