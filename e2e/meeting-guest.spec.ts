/*
 * Follows guests, who come by a link instead of an account, through the lobby, the name, the wait,
 * the visit and the way out. The sandbox plays the practice and the provider in the same process:
 * tests call its functions directly and read from the visit's guests and events what the page has
 * sent. A link belongs to an appointment and works before the visit starts, so a test typically
 * opens the lobby, waits for its hint and only then calls `startVisit`. The later tests cut
 * connections, expire tokens, withdraw links or share one phone between several people.
 */
import { chromium, type Page } from '@playwright/test';
import { mkdir, writeFile } from 'node:fs/promises';
import { peopleIn } from '../sandbox/meeting/meeting.ts';
import { dropConnections } from '../sandbox/notifications/hub.ts';
import type { state } from '../sandbox/state.ts';
import { guestsOf, invitationTo, withdrawLink } from '../sandbox/telehealth/guest-links.ts';
import { answerRequest, write } from '../sandbox/telehealth/provider.ts';
import type { Visit } from '../sandbox/telehealth/telehealth-state.ts';
import { endVisit, nextVisitOf, startVisit } from '../sandbox/telehealth/visits.ts';
import type { GuestJoinRequest, GuestLinkInfo } from '../src/app/api/telehealth/guest.ts';
import {
  goIn,
  home,
  letIn,
  listen,
  maya,
  message,
  picture,
  runningDevices,
  sam,
  seeMove,
  watchDevices,
} from './in-visit.ts';
import { test as onPhone } from './phone.ts';
import { button, expect, fillIn, goTo, look, setOffline, test } from './walk.ts';

const landing = (page: Page) => page.getByRole('button', { name: 'Join a visit as a guest' });
const hint = (page: Page) => page.getByText('Once your provider has started the visit');
const nameField = (page: Page) => page.getByRole('textbox', { name: 'Your name' });
/**
 * Stops with the patient's name when no appointment is left, instead of letting a test fail later
 * for no visible reason.
 */
const next = (patientUid: string) => {
  const appointment = nextVisitOf(patientUid);
  if (!appointment) throw new Error(`${patientUid} has no video visit to come`);
  return appointment;
};
const linkTo = (patientUid: string, app: string) => invitationTo(next(patientUid), app).links.browser;

/**
 * Needs a visit that has started, since the page offers to join only then. Ends with the
 * provider's picture on the page.
 */
async function goInAsGuest(page: Page, visit: Visit, name = 'Kim'): Promise<void> {
  await button(page, 'Join now').click();
  await nameField(page).fill(name);
  await button(page, 'Join').click();
  await letGuestIn(page, visit);
}

/**
 * The message has to come first: the loop answers only those who are asking at that moment, and an
 * earlier look could find nobody and leave the guest waiting. Guests who never asked are also in
 * the list, hence the check of `isAsking`.
 */
async function letGuestIn(page: Page, visit: Visit): Promise<void> {
  await expect(message(page, 'Please wait to be let in.')).toBeVisible();
  for (const guest of guestsOf(visit)) if (guest.isAsking) answerRequest(visit, guest, true);
  await expect(picture(page)).toBeVisible();
}

/** The phone comes out of the pocket. */
async function comeBack(page: Page): Promise<void> {
  // Sends both events at once, without the page having been away. That is enough to make the app
  // ask for the state of things again.
  await page.evaluate(() => {
    for (const event of ['pause', 'resume']) document.dispatchEvent(new Event(event));
  });
}

/**
 * Refuses the tokens issued so far but not those issued from now on. The app can recover by
 * fetching a new one, unlike after `withdrawLink`.
 */
function expireTokens(practice: typeof state): void {
  practice.tokensValidFrom = Date.now();
}

test('a guest waits, hears that a name is asked for, is let in, takes part like the patient, and leaves', async ({
  page,
  browser,
  address,
}) => {
  // A context of its own keeps the guest's storage apart from the patient's, as on a second phone.
  const phone = await (await browser.newContext({ baseURL: address })).newPage();
  const heard = await listen(phone);
  await watchDevices(phone);
  await phone.goto(linkTo(maya, address));
  await expect(hint(phone)).toBeVisible();
  await expect(button(phone, 'Join')).toBeHidden();
  await look(phone, 'guest-lobby');

  const visit = await goIn(page);
  await expect(phone.getByText('Dr. Elena Ruiz has started')).toBeVisible();
  // Puts away the news of the start, whose button reads "Join now". The lobby's own reads "Join",
  // which is how the checks below tell them apart.
  await phone.keyboard.press('Escape');
  await expect(button(phone, 'Join')).toBeVisible();
  await expect(button(phone, 'Join now')).toBeHidden(); // the lobby's own button does the same
  await look(phone, 'guest-lobby-started');
  await button(phone, 'Join').click();
  await expect.poll(heard).toContain('Type in your name');
  await phone.getByText('Your camera is off. Nobody sees you yet.').click(); // doesn't hide the controls of the visit
  await look(phone, 'guest-preview-off');

  // Stopping the picture also turns the camera off.
  await button(phone, 'Start Camera').click();
  // Only the camera runs: the preview opens no microphone.
  await expect.poll(() => runningDevices(phone)).toHaveLength(1);
  await button(phone, 'Stop Camera').click();
  await expect.poll(() => runningDevices(phone)).toEqual([]);
  await button(phone, 'Start Camera').click();

  // 22 characters, one more than the limit.
  await nameField(phone).fill('Kim Tran, her sisters.');
  await nameField(phone).blur();
  await expect(phone.getByText('less than or equal to 21 characters')).toBeVisible();
  await expect(button(phone, 'Join')).toBeDisabled();
  // Blanks keep within the limit but are no name. The button can be tapped, yet no request may
  // reach the provider.
  await nameField(phone).fill('   ');
  await button(phone, 'Join').click();
  expect(guestsOf(visit)).toMatchObject([{ isAsking: false }]);
  // Exactly 21 characters with the leading blank, so just allowed. The tag has to turn up as typed
  // in the patient's gallery below, not be taken for markup.
  await nameField(phone).fill(' Kim Tran, her <b>sis');
  await look(phone, 'guest-preview');
  let requests = 0;
  // Adds 1 for each request to be let in and 0 for any other; the double click that follows may
  // lead to only one.
  phone.on('request', (request) => (requests += Number(request.url().endsWith('/request'))));
  await button(phone, 'Join').dblclick();
  await letGuestIn(phone, visit);
  await expect.poll(heard).toContain('To be heard, tap Unmute.');
  expect(requests).toBe(1);

  await button(phone, 'Unmute').click();
  // The patient on the other page has neither unmuted nor started a camera, so these two are the
  // provider and the guest.
  await expect.poll(() => peopleIn(visit.id).filter(({ muted, video }) => !muted && video).length).toBe(2);
  await button(page, 'Change the view').click();
  await page.getByText('Gallery view').click();
  const guest = page.locator('kpt-gallery-mode .tile', { hasText: 'Kim Tran, her <b>sis' });
  await expect(guest.locator('video')).toBeVisible();
  await look(page, 'guest-in-gallery');

  await button(phone, 'Leave').click();
  await button(phone, 'Yes').click();
  await expect(landing(phone)).toBeVisible();
  // Read once, without waiting: camera and microphone have to be off by the time the first page
  // shows.
  expect(await runningDevices(phone)).toEqual([]);
  await phone.context().close();
});

test('a guest gets in though the visit’s service refuses the letters of the name', async ({ page, address }) => {
  const names: string[] = [];
  // Plays a service that accepts only plain word characters, blanks, hyphens, straight apostrophes
  // and the letters from À to ÿ. Every name that arrives is noted, also those it refuses.
  await page.route('**/guest/*/sessions/*', (route) => {
    const { guestName } = route.request().postDataJSON() as GuestJoinRequest;
    names.push(guestName);
    return /^[-\w' À-ÿ]+$/.test(guestName) ? route.continue() : route.fulfill({ status: 500 });
  });
  await page.goto(linkTo(maya, address));
  await expect(hint(page)).toBeVisible();
  const visit = startVisit(maya);
  const typed = 'José Nguyễn-O’Brien';
  const plain = "José Nguyen-O'Brien";
  await goInAsGuest(page, visit, typed);
  // The typed name is sent twice, in case the first failure was mere chance, and then a plainer
  // one. In it `ễ` has become `e` and the curly apostrophe a straight one, while `é` stays because
  // it lies in the accepted range.
  expect(names).toEqual([typed, typed, plain]);
  expect(guestsOf(visit)).toMatchObject([{ name: typed }]); // the name that the provider reads
  await button(page, 'More options').click();
  await button(page, 'Participants').click();
  await expect(page.getByText(`${plain} (you)`)).toBeVisible();
});

test('a guest who thinks better of it leaves no camera on', async ({ page, address }) => {
  await watchDevices(page);
  await page.setViewportSize({ width: 320, height: 568 });
  await page.goto(linkTo(maya, address));
  await expect(hint(page)).toBeVisible();
  const visit = startVisit(maya);
  await button(page, 'Join now').click();
  await button(page, 'Start Camera').click();
  // The camera has to be running before the guest leaves, or the empty list at the end would say
  // nothing.
  await expect(page.locator('kpt-guest-preview video')).toBeVisible();
  await look(page, 'guest-preview-small');
  await button(page, 'Leave').click();
  await expect(landing(page)).toBeVisible();
  expect(await runningDevices(page)).toEqual([]);
  // The visit knows of the guest from the preview on; `isAsking` shows that the provider was never
  // asked.
  expect(guestsOf(visit)).toMatchObject([{ isAsking: false }]);
});

test('a guest whose page starts again finds the way back to the lobby, and is let in though an answer gets lost', async ({
  page,
  address,
}) => {
  await page.goto(linkTo(maya, address));
  await expect(hint(page)).toBeVisible();
  const visit = startVisit(maya);
  await button(page, 'Join now').click();
  await expect(nameField(page)).toBeVisible();
  await page.reload(); // as phones do with a page that was away for long
  // Drops only the first request. The guest taps nothing a second time, so the app has to repeat
  // it by itself.
  await page.route('**/guest/*/sessions/*', (route) => route.abort(), { times: 1 });
  await goInAsGuest(page, visit);

  await page.reload();
  // After a reload during the visit the app offers the way back, but the guest has to be let in
  // anew.
  await button(page, 'Yes').click();
  await expect(message(page, 'Please wait to be let in.')).toBeVisible();
  // Opens the invitation again while the guest waits. This "Yes" confirms leaving the wait, and
  // the way in then starts over from the lobby.
  const link = new URL(linkTo(maya, address));
  await goTo(page, link.pathname + link.search);
  await button(page, 'Yes').click();
  await goInAsGuest(page, visit);

  await page.reload();
  await button(page, 'Yes').click();
  await expect(message(page, 'Please wait to be let in.')).toBeVisible();
  // A reload during the wait leads to the lobby, unlike the two from inside the visit, which led
  // back to the wait.
  await page.reload();
  await expect(hint(page)).toBeVisible();
});

test('the connection is lost in the lobby and comes back; then the link is withdrawn', async ({ page, address }) => {
  await page.goto(linkTo(maya, address));
  await expect(page.getByText('Dr. Elena Ruiz')).toBeVisible(); // loaded, so only the return asks again
  await setOffline(page, true);
  await comeBack(page);
  await expect(button(page, 'Try again')).toBeVisible();
  await look(page, 'guest-lobby-offline');
  await setOffline(page, false);
  // Nobody taps "Try again": the lobby has to load by itself once the connection is back.
  await expect(hint(page)).toBeVisible();

  const visit = startVisit(maya);
  await expect(button(page, 'Join now')).toBeVisible();
  // Withdrawn only after the button shows, so the page still counts on the link and learns the
  // truth from the tap.
  withdrawLink(visit.patients[0].appointment);
  await button(page, 'Join now').click();
  await expect(page.getByText('This link no longer works')).toBeVisible();
  await expect(button(page, 'Join now')).toBeHidden();
  await look(page, 'guest-link-withdrawn');
  await button(page, 'Back to sign-in').click();
  await look(page, 'guest-gives-up');
  await button(page, 'Yes').click();
  await landing(page).click();
  await expect(page.getByText('Tap the link in the email')).toBeVisible();
  await look(page, 'guest-instructions');
  await button(page, 'Back').click();
  await expect(landing(page)).toBeVisible();
});

for (const [when, isAsking] of [
  ['types a name', false],
  ['waits to be let in', true],
] as const)
  test(`a guest whose link is withdrawn while they wait reads it at once: ${when}`, async ({ page, address }) => {
    await page.goto(linkTo(maya, address));
    await expect(hint(page)).toBeVisible();
    const visit = startVisit(maya);
    await button(page, 'Join now').click();
    await nameField(page).fill('Kim');
    // Withdrawn before the tap, so that the guest's own request is what meets the dead link.
    if (!isAsking) withdrawLink(visit.patients[0].appointment);
    await button(page, 'Join').click();
    if (isAsking) {
      await expect(message(page, 'Please wait to be let in.')).toBeVisible();
      withdrawLink(visit.patients[0].appointment);
      // The provider says yes after the link is gone. The guest has to read about the link and not
      // get in.
      for (const guest of guestsOf(visit)) answerRequest(visit, guest, true);
    }
    await expect(page.getByText('This link no longer works')).toBeVisible();
  });

test('the token runs out in the lobby, in the visit and while the app is closed', async ({
  page,
  address,
  practice,
}) => {
  const link = linkTo(maya, address);
  await page.goto(link);
  await expect(hint(page)).toBeVisible();
  // The lobby already holds a token, which is now too old; joining has to fetch a new one on the
  // way.
  expireTokens(practice);
  const visit = startVisit(maya);
  await goInAsGuest(page, visit);

  expireTokens(practice);
  // The page keeps reporting events to the practice. With the token expired, the count can go on
  // growing only if the app renews it during the visit.
  const { length } = visit.events;
  await expect.poll(() => visit.events.length).toBeGreaterThan(length);

  expireTokens(practice);
  // The hub refuses the old token at first, and opens a connection for the new one.
  const connection = page.waitForEvent('websocket', { predicate: (socket) => socket.url().includes('tarnelHub') });
  await page.reload();
  await connection;
  await button(page, 'Yes').click();
  await letGuestIn(page, visit);

  // The appointment is over, and with it the link; the visit goes on, and the guest hears of it only afterwards.
  expireTokens(practice);
  withdrawLink(visit.patients[0].appointment);
  // Cuts the hub's connections so that the app has to connect again, for which its old token no
  // longer serves.
  dropConnections();
  // Waits for the refusal from before the return that causes it. Only after it does the moving
  // picture show that a dead link doesn't throw a guest out of a running visit.
  const refusal = page.waitForResponse((answer) => answer.url().includes('/guest-access/') && answer.status() === 401);
  await comeBack(page); // the hub, too, needs a new token now
  await refusal;
  await seeMove(picture(page));
  await button(page, 'Leave').click();
  await button(page, 'Yes').click();
  await expect(landing(page)).toBeVisible();
  await page.goto(link);
  await expect(page.getByText('This link no longer works')).toBeVisible();
});

test('a guest gets into the visit that the provider has ended and started again while the connection was cut', async ({
  page,
  address,
}) => {
  await page.goto(linkTo(maya, address));
  await expect(hint(page)).toBeVisible();
  const first = startVisit(maya);
  await button(page, 'Join now').click();
  await nameField(page).fill('Kim');
  await button(page, 'Join').click();
  await expect(message(page, 'Please wait to be let in.')).toBeVisible();
  // Offline comes first: otherwise the page could connect again at once and hear that the first
  // visit ended.
  await setOffline(page, true);
  dropConnections();
  endVisit(first);
  const second = startVisit(maya);
  await setOffline(page, false);
  // The guest does nothing here. The app has to notice the new visit and ask there by itself, with
  // the name typed for the first one.
  await expect.poll(() => guestsOf(second)).toMatchObject([{ isAsking: true }]);
  await letGuestIn(page, second);
  endVisit(second);
  await expect(page.getByText('Your visit has ended')).toBeVisible();
});

test('a guest reads who is told of them, though the visit itself names nobody', async ({ page, address }) => {
  await page.route('**/v1/guest-access/*', async (route) => {
    const response = await route.fetch();
    const json = (await response.json()) as GuestLinkInfo;
    // An undefined value is left out of the JSON, so the page gets a session without this field
    // and has to take the name from elsewhere.
    if (json.telehealthSession) Object.assign(json.telehealthSession, { providerName: undefined });
    await route.fulfill({ response, json });
  });
  await page.goto(linkTo(maya, address));
  await expect(hint(page)).toBeVisible();
  startVisit(maya);
  await button(page, 'Join now').click();
  await nameField(page).fill('Kim');
  await button(page, 'Join').click();
  await expect(message(page, 'We told Dr. Elena Ruiz that you’re here.')).toBeVisible();
});

onPhone('a guest who refuses the microphone reads where to allow it, and gets in', async ({ page, phone, address }) => {
  // Refused before the app starts, so the phone's very first answer is already no.
  phone.refused.add('microphone');
  await phone.start(invitationTo(next(maya), address).links.phone);
  await expect(hint(page)).toBeVisible();
  const visit = startVisit(maya);
  await button(page, 'Join now').click();
  await expect(button(page, 'Open settings')).toBeVisible();
  await page.waitForTimeout(1000); // by now the lobby would have announced the visit again, over this notice
  await button(page, 'Open settings').click();
  await nameField(page).fill('Kim');
  await button(page, 'Join').click();
  await letGuestIn(page, visit);
});

onPhone.describe('on an iPhone', () => {
  onPhone.use({ system: 'ios' });

  onPhone(
    'a guest who allows the microphone in the settings finds the app closed, and the lobby again',
    async ({ page, phone, address }) => {
      phone.refused.add('microphone');
      await phone.start(invitationTo(next(maya), address).links.phone);
      await expect(hint(page)).toBeVisible();
      const visit = startVisit(maya);
      await button(page, 'Join now').click();
      await expect(page.getByText('ZUNA then closes')).toBeVisible();
      await look(page, 'guest-microphone-refused');
      // Allowed before the tap, because on this system the tap closes the app; the blank page
      // stands for that.
      phone.refused.delete('microphone');
      await button(page, 'Open settings').click();
      await expect(page).toHaveURL('about:blank');
      // Started without the link this time, so the app has to find the lobby from what it kept.
      await phone.start();
      await goInAsGuest(page, visit);
    },
  );
});

onPhone(
  'once the visit has ended, a guest’s own invitation leads back to the lobby',
  async ({ page, phone, address }) => {
    const url = invitationTo(next(maya), address).links.phone;
    await phone.start(url);
    await expect(hint(page)).toBeVisible();
    const visit = startVisit(maya);
    await goInAsGuest(page, visit);
    // The same link arrives twice: during the visit it must change nothing, after the end it has
    // to lead to the lobby.
    await phone.report('App.appUrlOpen', { url });
    await page.waitForTimeout(1000); // the link would have led away from the running visit by now
    await expect(picture(page)).toBeVisible();
    endVisit(visit);
    await expect(page.getByText('Your visit has ended')).toBeVisible();
    // Arrives while the notice of the end still covers the page; the lobby is looked for only once
    // that is closed.
    await phone.report('App.appUrlOpen', { url });
    await button(page, 'Close').click();
    await expect(hint(page)).toBeVisible();
  },
);

test('a practice that is too busy to answer takes no guest’s link away, neither in the lobby nor in the visit', async ({
  page,
  address,
  practice,
}) => {
  const invalid = page.getByText('This link no longer works');
  // Without the header, a page that asks another origin would see a mere network failure and not
  // the status 429, which is what has to be told apart from a withdrawn link.
  const refuse = (questions: string) =>
    page.route(questions, (route) => route.fulfill({ status: 429, headers: { 'Access-Control-Allow-Origin': '*' } }));
  await refuse('**/oauth/guest-token');
  await page.goto(linkTo(maya, address));
  // Waits for either outcome and lets the next line tell which one came. Checking only that
  // `invalid` is hidden would pass while the page still loads.
  await expect(button(page, 'Try again').or(invalid)).toBeVisible();
  await expect(invalid).toBeHidden();
  await page.unroute('**/oauth/guest-token');
  await button(page, 'Try again').click();
  await expect(hint(page)).toBeVisible();

  const visit = startVisit(maya);
  await expect(button(page, 'Join now')).toBeVisible();
  // Begins only when the button is there, so that it is the tap that meets the busy practice.
  await refuse('**/v1/guest-access/*');
  await button(page, 'Join now').click();
  await expect(page.getByText('We couldn’t open your visit. Please try again.')).toBeVisible();
  await page.unroute('**/v1/guest-access/*');
  await expect(button(page, 'Join now')).toHaveCount(1); // the banner from before the failure is still fading out
  await goInAsGuest(page, visit);

  await refuse('**/oauth/guest-token');
  // The refusal is in place before the token expires, so the app can't slip in a renewal between
  // the two.
  expireTokens(practice);
  // Shows that the app did ask for a new token and was refused; the picture has to keep moving
  // after that.
  await page.waitForResponse((answer) => answer.status() === 429);
  await seeMove(picture(page));
});

test('a patient and a guest go in, write and leave in a browser that may store nothing', async ({
  address,
  launchOptions,
  viewport,
}, testInfo) => {
  // The browser's own setting to block all cookies, which also takes away all other storage.
  const profile = testInfo.outputPath('profile');
  // The browser reads its settings when it starts, so the file has to be in the profile before the
  // launch.
  await mkdir(`${profile}/Default`, { recursive: true });
  const preferences = { profile: { default_content_setting_values: { cookies: 2 } } };
  await writeFile(`${profile}/Default/Preferences`, JSON.stringify(preferences));
  const browser = await chromium.launchPersistentContext(profile, { ...launchOptions, baseURL: address, viewport });
  const page = await browser.newPage();
  const refusals: string[] = [];
  // Notes each use of storage that ends up as an error in the console. The list has to be empty at
  // the end, so the app must catch them itself.
  page.on('console', (entry) => {
    if (entry.text().includes('SecurityError')) refusals.push(entry.text());
  });
  // Serves the patient and the guest alike. It expects to be in the visit and leaves it at the
  // end, so each caller then checks for the page that person returns to.
  const writeAndLeave = async () => {
    await page.getByRole('button', { name: /^Chat/ }).click(); // the guest finds the patient's last message there
    await page.getByRole('textbox', { name: 'Message' }).fill('Can you hear me?');
    await button(page, 'Send').click();
    await button(page, 'Back to the visit').click();
    await button(page, 'Leave').click();
    await button(page, 'Yes').click();
  };

  const visit = await goIn(page);
  // Makes sure that the setting works: if storage could be read, the rest of the test would prove
  // nothing.
  await expect(page.evaluate(() => localStorage.length)).rejects.toThrow('Access is denied');
  await expect.poll(() => visit.events.length).toBeGreaterThan(0);
  await writeAndLeave();
  await expect(home(page)).toBeVisible();
  await page.goto(linkTo(maya, address));
  await goInAsGuest(page, visit);
  await writeAndLeave();
  await expect(landing(page)).toBeVisible();
  expect(refusals).toEqual([]);
  await browser.close();
});

test('on one phone a patient, a guest and another patient find nothing of one another', async ({ page, address }) => {
  const first = await goIn(page);
  write(first, 'For Maya only');
  // Maya's message has to have reached this phone before she leaves, or there would be nothing to
  // find later.
  await expect(page.getByRole('img', { name: 'New messages' })).toBeVisible();
  await button(page, 'Leave').click();
  await button(page, 'Yes').click();
  await expect(home(page)).toBeVisible();

  const link = new URL(linkTo(sam, address));
  await goTo(page, link.pathname + link.search);
  await expect(hint(page)).toBeVisible();
  const second = startVisit(sam);
  await goInAsGuest(page, second);
  await expectNoMessages(page);
  await button(page, 'Leave').click();
  await button(page, 'Yes').click();
  await button(page, 'Use my password').click();
  await fillIn(page, 'sam');
  await button(page, 'Don’t allow').click();
  await page.getByRole('button', { name: 'Open' }).first().click();
  await button(page, 'Join now').click();
  // Sam is the second patient in the list, hence the 1.
  await letIn(page, second, 1);
  await expectNoMessages(page);
  // Who the events of this visit were reported for, each sender once.
  const senders = () => [...new Set(second.events.map(({ attributes }) => attributes['externalUserId']))];
  // Waits for Sam's own events first. Until they arrive, the absence of Maya's would say nothing
  // about whether hers were mixed in.
  await expect.poll(senders).toContain('Patient|1002|');
  expect(senders()).not.toContain('Patient|1001|');
  endVisit(second);
});

test('the practice’s log of a guest’s visit names no guest of another one', async ({ page, address }) => {
  await page.goto(linkTo(sam, address));
  await expect(hint(page)).toBeVisible();
  await goInAsGuest(page, startVisit(sam), 'Kim');
  await button(page, 'Leave').click();
  await button(page, 'Yes').click();
  await expect(landing(page)).toBeVisible();

  const link = new URL(linkTo(maya, address));
  await goTo(page, link.pathname + link.search);
  await expect(hint(page)).toBeVisible();
  const visit = startVisit(maya);
  await goInAsGuest(page, visit, 'Lee');
  // The name is the last part between the bars: an id ending in `|Lee` gives `Lee`.
  const names = () => visit.events.map(({ attributes }) => String(attributes['externalUserId']).split('|').at(-1));
  await expect.poll(names).toContain('Lee');
  // Lee's events are in by now, so any left over from Kim's visit on the same page should have
  // come with them.
  expect(names()).not.toContain('Kim');
});

/**
 * Waits for the text box before looking for the message, because a chat that isn't open yet would
 * hide it as well. Closes the chat again, so the caller can go on with the visit's controls.
 */
async function expectNoMessages(page: Page): Promise<void> {
  await button(page, 'Chat').click();
  await expect(page.getByRole('textbox')).toBeVisible();
  await expect(page.getByText('For Maya only')).toBeHidden();
  await button(page, 'Back to the visit').click();
}
