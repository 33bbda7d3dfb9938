/*
 * Plays a patient's video visit against a sandbox meeting service, then cuts, refuses or delays
 * the connection to see what the patient is told and whether they get back in. `setReachable` is
 * the switch in most tests: after false the reconnecting message has to show, after true it has to
 * go and the picture has to move again. Where the connection stays away too long, the patient
 * should end up at home, or at the sign-in page after a long sleep. Tests that move time install
 * `page.clock` before the visit starts, because `putAside` and `fastForward` act on that clock.
 */
import type { Page } from '@playwright/test';
import { closeConnections, holdAnswer, setReachable } from '../sandbox/meeting/meeting.ts';
import { answerRequest, enterMeeting } from '../sandbox/telehealth/provider.ts';
import { endVisit } from '../sandbox/telehealth/visits.ts';
import { askToJoin, goIn, home, message, openWaitingRoom, picture, seeMove } from './in-visit.ts';
import { button, expect, look, setOffline, signIn, test } from './walk.ts';

const reconnecting = 'We’re getting you back to your provider.';

/** The phone suspends the app, which loses its connection meanwhile. Needs `page.clock.install()`. */
async function putAside(page: Page, minutes: number): Promise<void> {
  await page.waitForTimeout(3000); // so early the app would open the meeting again instead of reconnecting
  const now = await page.evaluate(() => Date.now());
  // Stops the page's timers. The extra second keeps the target in the future by the time the call
  // arrives, as the clock refuses to go back.
  await page.clock.pauseAt(now + 1000);
  // Moves the date without firing timers, as in a suspended app: after `putAside(page, 1)` the
  // page reads 59 seconds more than at the pause, though no timer has run for them.
  await page.clock.setSystemTime(now + minutes * 60_000);
  setReachable(false);
  await page.waitForTimeout(500); // the page notices the lost connection
  setReachable(true);
  await page.clock.resume();
}

test('the practice’s services break, the connection drops for ten seconds, and the picture comes back', async ({
  page,
  practice,
}) => {
  await goIn(page);
  practice.maintenance = { message: '', windowStart: '', windowEnd: '' };
  await page.waitForResponse((response) => response.status() === 503); // the visit's log is refused
  // The 503 has reached the page by now. Ending the maintenance before the cut leaves the
  // meeting's connection as the only thing that is missing.
  practice.maintenance = null;
  setReachable(false);
  await expect(message(page, reconnecting)).toBeVisible();
  await expect(button(page, 'Unmute')).toBeDisabled();
  await look(page, 'visit-reconnecting');
  await page.waitForTimeout(10_000);
  setReachable(true);
  await expect(message(page, reconnecting)).toBeHidden();
  await expect(button(page, 'Unmute')).toBeEnabled();
  await seeMove(picture(page));
  await button(page, 'Unmute').click(); // nothing covers it
});

test('all connections are cut: the patient is back first, waits for the provider, and sees them again', async ({
  page,
}) => {
  const visit = await goIn(page);
  setReachable(false);
  // The provider stays away until `enterMeeting`, which gives a stretch in which the patient is
  // connected but alone. Then the long message has gone and the short 'Reconnecting' stands for
  // the provider.
  visit.provider?.drop();
  await expect(message(page, reconnecting)).toBeVisible();
  setReachable(true);
  await expect(message(page, reconnecting)).toBeHidden();
  await expect(message(page, 'Reconnecting')).toBeVisible();
  await look(page, 'visit-provider-dropped');
  enterMeeting(visit);
  await expect(message(page, 'Reconnecting')).toBeHidden();
  await seeMove(picture(page));
});

test('the service closes the connection with a reason, and the patient is back at once', async ({ page }) => {
  await goIn(page);
  for (const reason of [1001, 4403, 4410]) {
    // Has to be set up before the close, or the app's return could be answered before the test
    // holds it. The promise yields a function that lets the answer go, so the reconnecting message
    // stays long enough to be checked.
    const returning = holdAnswer();
    const closedAt = Date.now();
    closeConnections(reason);
    const letBackIn = await returning;
    expect(Date.now() - closedAt).toBeLessThan(10_000);
    await expect(message(page, reconnecting)).toBeVisible();
    letBackIn();
    await expect(message(page, reconnecting)).toBeHidden();
    await seeMove(picture(page));
  }
});

test('the connection is cut just while the visit opens, and just while it comes back, and the patient is in all the same', async ({
  page,
}) => {
  const visit = await askToJoin(page);
  const opening = holdAnswer();
  answerRequest(visit, visit.patients[0], true);
  // From here the app has asked but has no answer yet. The cut has to fall into this gap, and the
  // function that would release the answer is not used.
  await opening;
  setReachable(false);
  setReachable(true);
  await expect(picture(page)).toBeVisible();
  await seeMove(picture(page));

  const returning = holdAnswer();
  setReachable(false);
  await expect(message(page, reconnecting)).toBeVisible();
  setReachable(true);
  await returning;
  setReachable(false);
  setReachable(true);
  await expect(message(page, reconnecting)).toBeHidden();
  await seeMove(picture(page));
});

test('the connection drops for good: the patient is out, still signed in, and finds home when it is back', async ({
  page,
}) => {
  await page.clock.install();
  await goIn(page);
  setReachable(false);
  await expect(message(page, reconnecting)).toBeVisible();
  const list = /\/appointments\?/;
  await page.route(list, (route) => route.abort());
  await page.clock.fastForward('00:40'); // the app gives the meeting up after half a minute
  await expect(message(page, 'We lost the connection')).toBeVisible();
  await look(page, 'visit-connection-lost');
  await expect(home(page)).toBeVisible();
  const failure = page.getByText('We couldn’t load your appointments');
  await expect(failure).toBeVisible();
  // The page goes offline and online again without a tap, and the list has to load by itself. The
  // route is lifted in between, so that the new request gets through.
  await setOffline(page, true);
  await page.unroute(list);
  await setOffline(page, false);
  await expect(failure).toBeHidden();
  await expect(page.getByText('Dr. Elena Ruiz')).toBeVisible();
});

test('comes back to the phone after a minute, and reads why the visit is gone', async ({ page }) => {
  await page.clock.install();
  await goIn(page);
  await putAside(page, 1);
  await expect(message(page, 'We lost the connection')).toBeVisible();
  await expect(home(page)).toBeVisible();
});

for (const news of ['the connection is lost', 'the provider has ended it'])
  test(`somebody who opens a device that has slept in a visit has to sign in when ${news}`, async ({ page }) => {
    await page.clock.install();
    const visit = await goIn(page);
    if (news.startsWith('the connection')) await putAside(page, 600);
    else {
      // Ten hours pass on the page's clock while the connection stays up, so the news that the
      // visit has ended can still arrive.
      await page.clock.setSystemTime(Date.now() + 600 * 60_000);
      endVisit(visit);
    }
    await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
    await expect(page.locator('ion-modal')).toHaveCount(0);
  });

test('waits while the connection drops for a moment, then for good', async ({ page, practice }) => {
  const waiting = message(page, 'Your provider will start the visit soon.');
  await page.clock.install();
  openWaitingRoom(practice);
  await signIn(page, 'maya');
  await page.getByRole('button', { name: 'Join video visit' }).click();
  await expect(waiting).toBeVisible();
  setReachable(false);
  await expect(message(page, reconnecting)).toBeVisible();
  setReachable(true);
  await expect(waiting).toBeVisible();
  await putAside(page, 1);
  await expect(message(page, 'We lost the connection')).toBeVisible();
  await expect(home(page)).toBeVisible();
});
