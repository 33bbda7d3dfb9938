/*
 * Checks the home page, above all that buttons stay put while answers come in and that the next
 * step fits the appointment. The tests change the sandbox's data before signing in, so that the
 * page loads with it. To see a state between two answers, many hold a request back with a promise,
 * measure a button, let the answer through, wait for its effect and measure again. Others move the
 * page's clock, or start the visit in the sandbox as the provider would.
 */
import type { Page } from '@playwright/test';
import type { state } from '../sandbox/state.ts';
import { startVisit } from '../sandbox/telehealth/visits.ts';
import { awake, chooseVietnamese, expect, fillIn, goTo, look, signIn, test } from './walk.ts';

const maya = 'patient-1001';
/**
 * Ionic can keep earlier pages in the document, so searches for buttons at home stay inside this
 * element.
 */
const home = (page: Page) => page.locator('kpt-dashboard');
const joinVisit = (page: Page) => home(page).getByRole('button', { name: 'Join video visit' });

// Times on the page depend on the browser's time zone, so the tests set it and don't take it from
// the machine.
test.use({ timezoneId: awake('America/New_York', 'America/Los_Angeles') });

// Runs ahead of each test's own changes, which can therefore rely on a single appointment at index
// 0.
test.beforeEach(({ practice }) => {
  practice.appointments[maya]?.splice(1); // leaves only the video visit in ten minutes
});

/** The buttons at home that move while they can be tapped, until everything has loaded. */
const findMoving = (page: Page) =>
  page.evaluate(async () => {
    // Names of the buttons that moved. A set, since one button can be caught in many frames.
    const moved = new Set<string>();
    const places = new Map<Element, number>();
    for (;;) {
      for (const button of document.querySelectorAll('kpt-dashboard ion-button')) {
        const { top } = button.getBoundingClientRect();
        // A button that is hidden can't be tapped, so its place is forgotten and it may come back
        // elsewhere.
        if (!button.checkVisibility({ visibilityProperty: true })) places.delete(button);
        else if (Math.abs(top - (places.get(button) ?? top)) > 1) moved.add(button.textContent.trim());
        else places.set(button, top);
      }
      const isLoaded = document.querySelector('kpt-dashboard [aria-busy="false"]');
      // Ends only when the page says it is no longer busy and the last placeholder is gone. Until
      // home exists neither search finds anything, so the watch can start early.
      if (isLoaded && !document.querySelector('kpt-dashboard ion-skeleton-text')) return [...moved];
      // Looks once per frame, so a jump that is soon undone is caught as well.
      await new Promise(requestAnimationFrame);
    }
  });

// Each row has a name for the plan, the change that brings it about, and a button that shows at
// the end that the plan took effect.
for (const [plan, change, last] of [
  [
    'a copay is due today',
    ({ practices }: typeof state) => Object.assign(practices[7] ?? {}, { requirePaymentForSelfCheckIn: true }),
    'Amount due',
  ],
  ['nothing is planned', ({ appointments }: typeof state) => appointments[maya]?.splice(0), 'Request an appointment'],
] as const)
  test(`while home opens, no button moves away from under a thumb: ${plan}`, async ({ page, practice, address }) => {
    change(practice);
    // Slows down only what goes to other ports than the app's own. The page itself opens at once
    // and then has to wait for its data.
    await page.route(
      ({ port }) => port !== new URL(address).port,
      (route) => setTimeout(() => void route.continue(), 300),
    );
    await page.goto('/login/login');
    // Signs in step by step, because the watch has to begin before the last click opens home.
    await page.getByRole('button', { name: 'Use my password' }).click();
    await fillIn(page, 'maya');
    // Not awaited yet: it runs on in the page during the next click. A full page load would break
    // it off, so home has to open within the same document.
    const moving = findMoving(page);
    await page.getByRole('button', { name: 'Don’t allow' }).click();
    expect(await moving).toEqual([]);
    await expect(home(page).getByRole('button', { name: last })).toBeVisible();
  });

test('slow services hold up no button for more than three seconds after home opens', async ({ page }) => {
  // Has to come before the page loads, so that the app's timers run on this clock.
  await page.clock.install();
  await page.route(/appointments/, () => undefined); // never answers
  // A promise that the test settles itself, to choose the moment at which the forms arrive.
  const forms = Promise.withResolvers<undefined>();
  await page.route(/clinical-forms/, (route) => forms.promise.then(() => route.continue()));
  await signIn(page, 'maya');
  await expect(home(page)).toContainText('Your next appointment');
  // Fires all timers that fall due within three seconds, without waiting that long. The
  // appointments still have no answer then, and the forms arrive only afterwards.
  await page.clock.runFor(3000);
  forms.resolve(undefined);
  // A search by role passes over hidden elements. This one finds the button while it is still
  // hidden, so the time until it shows can be limited by itself.
  const start = home(page).locator('ion-button', { hasText: 'Start' });
  await start.waitFor({ state: 'attached' });
  await expect(start).toBeVisible({ timeout: 1000 });
});

test('after the check-in no button moves while the app asks who may join', async ({ page }) => {
  await signIn(page, 'maya');
  await home(page).getByRole('button', { name: 'Check in' }).click();
  const answer = Promise.withResolvers<undefined>();
  // Set only now, so that the requests made while signing in pass freely and just those after the
  // check-in are held.
  await page.route(/\/sessions/, (route) => answer.promise.then(() => route.continue()));
  await page.getByRole('button', { name: 'Yes, check me in' }).click();
  // The dialog has to be gone before anything behind it is measured.
  await expect(page.locator('ion-modal')).toHaveCount(0);
  const details = home(page).getByRole('button', { name: 'View details' });
  const place = await details.boundingBox();
  answer.resolve(undefined);
  // Proves that the answer has arrived and is drawn. Measured earlier, the place could be
  // unchanged simply because nothing had happened yet.
  await expect(joinVisit(page)).toBeVisible();
  expect(await details.boundingBox()).toEqual(place);
});

test('back from a payment that wasn’t made, no button moves while the app asks again what is due', async ({
  page,
  practice,
}) => {
  // Makes the copay come before the check-in, which is why home offers a payment here.
  Object.assign(practice.practices[7] ?? {}, { requirePaymentForSelfCheckIn: true });
  await signIn(page, 'maya');
  const pay = home(page).getByRole('button', { name: 'Make a payment' });
  await pay.click();
  const answer = Promise.withResolvers<undefined>();
  await page.route(/responsibility/, (route) => answer.promise.then(() => route.continue()));
  await page.getByRole('button', { name: 'Cancel' }).click();
  // Shows that the app is asking again, and that the first measurement is taken while the
  // placeholder fills the gap.
  await expect(home(page).locator('kpt-appointment-item ion-skeleton-text')).toBeVisible();
  const details = home(page).getByRole('button', { name: 'View details' });
  const place = await details.boundingBox();
  answer.resolve(undefined);
  await expect(pay).toBeVisible();
  expect(await details.boundingBox()).toEqual(place);
});

test('a check-in on the appointment’s own page shows at home, at once', async ({ page }) => {
  await signIn(page, 'maya');
  await home(page).getByRole('button', { name: 'Dr. Elena Ruiz' }).click();
  const appointment = page.locator('kpt-appointment-detail');
  await appointment.getByRole('button', { name: 'Check in' }).click();
  await page.getByRole('button', { name: 'Yes, check me in' }).click();
  await expect(appointment).toContainText('Thank you for checking in.');
  const answer = Promise.withResolvers<undefined>();
  // With the list held back, "Checked in" can't come from a new answer. Home has to show what the
  // app already knows.
  await page.route(/\/appointments/, (route) => answer.promise.then(() => route.continue()));
  await appointment.getByRole('button', { name: 'Back' }).click();
  await expect(home(page)).toContainText('Checked in');
  await expect(home(page).getByRole('button', { name: 'Check in' })).toHaveCount(0);
  const details = home(page).getByRole('button', { name: 'View details' });
  const place = await details.boundingBox();
  answer.resolve(undefined);
  // The visit is ten minutes away and the waiting room opens five minutes before it, so the button
  // is there but can't be used yet.
  await expect(joinVisit(page)).toBeDisabled();
  await expect(home(page)).toContainText('You can join the visit 5 minutes before it starts.');
  expect(await details.boundingBox()).toEqual(place);
  await look(page, 'home-checked-in');
});

test('where the waiting room opens a minute before a visit, home says so', async ({ page, practice }) => {
  // Joining is the next step only after the check-in, so the tests about joining begin with it
  // done.
  for (const appointment of practice.appointments[maya] ?? []) appointment.hasPatientCheckedIn = true;
  const waitingRoomConfiguration = {
    enableForEveryone: true,
    clientRids: [],
    preSessionWaitingRoomDurationInMinutes: 1,
    minimumDurationInMinutes: 30,
  };
  // Has to be set before signing in, so that the app starts with it. The one minute then replaces
  // the five that home names otherwise.
  practice.featureFlags['TelehealthFeatureFlag'] = { waitingRoomConfiguration };
  await signIn(page, 'maya');
  await expect(home(page)).toContainText('You can join the visit 1 minute before it starts.');
});

test('the join button wakes when the waiting room opens', async ({ page, practice }) => {
  const [appointment] = practice.appointments[maya] ?? [];
  if (!appointment) throw new Error('Maya has no appointment');
  appointment.hasPatientCheckedIn = true;
  // For a visit at 10:10 the waiting room opens at 10:05. The page's clock starts at 10:03, and is
  // stopped at 10:04:59.
  const opening = Date.parse(appointment.startUtc) - 5 * 60_000;
  await page.clock.install({ time: opening - 2 * 60_000 });
  await signIn(page, 'maya');
  await expect(joinVisit(page)).toBeDisabled();
  // Time runs forward to this point and stands still, so the button can be checked and measured
  // just before the opening without a race.
  await page.clock.pauseAt(opening - 1000);
  await expect(joinVisit(page)).toBeDisabled();
  const place = await joinVisit(page).boundingBox();
  // From here one second passes until the opening, and the button has to wake without a reload.
  await page.clock.resume();
  await expect(joinVisit(page)).toBeEnabled();
  await expect(home(page)).not.toContainText('before it starts');
  expect(await joinVisit(page).boundingBox()).toEqual(place); // for a finger that already waits there
  await look(page, 'home-waiting-room');
});

test('when the provider starts the visit, a banner says so and the join button wakes', async ({ page, practice }) => {
  for (const appointment of practice.appointments[maya] ?? []) appointment.hasPatientCheckedIn = true;
  await signIn(page, 'maya');
  await expect(joinVisit(page)).toBeDisabled();
  // Ten minutes early, so it is the provider's start that wakes the button and not the clock.
  startVisit(maya);
  const banner = page.getByRole('alertdialog', { name: 'Dr. Elena Ruiz has started your video visit.' });
  await expect(banner).toBeVisible();
  // Closes the banner, so that the button at home is the way into the visit.
  await page.keyboard.press('Escape');
  await expect(banner).toBeHidden();
  await expect(joinVisit(page)).toBeEnabled();
  await look(page, 'home-visit-started');
  await joinVisit(page).click();
  // The address carries the way back as well: the encoded part reads /app/pages/dashboard.
  await expect(page).toHaveURL(/\/app\/telehealth\?sessionId=.+&returnUrl=%2Fapp%2Fpages%2Fdashboard$/);
});

test('while the visits service is down, home says so beside the appointment', async ({ page, practice }) => {
  for (const appointment of practice.appointments[maya] ?? []) appointment.hasPatientCheckedIn = true;
  const visits = /\/sessions/;
  // Only the visits service fails. The appointments still load, so the notice can stand beside
  // them.
  await page.route(visits, (route) => route.fulfill({ status: 500 }));
  await signIn(page, 'maya');
  const notice = home(page).getByRole('alert');
  await expect(notice).toContainText('We couldn’t load your next step');
  await look(page, 'home-no-next-step');
  // Brings the service back while the notice is still there, so "Try again" has something to find.
  await page.unroute(visits);
  await notice.getByRole('button', { name: 'Try again' }).click();
  await expect(joinVisit(page)).toBeVisible();
});

test('back from an appointment, the list is where it was', async ({ page, practice }) => {
  const [visit] = practice.appointments[maya] ?? [];
  if (!visit) throw new Error('Maya has no appointment');
  // One to seven days after the first visit, at 86,400,000 milliseconds a day.
  const later = [1, 2, 3, 4, 5, 6, 7].map((days) =>
    new Date(Date.parse(visit.startUtc) + days * 86_400_000).toISOString(),
  );
  // Seven copies that differ in time and in `rid`, from 9000 to 9006, so that each row is an
  // appointment of its own.
  practice.appointments[maya] = later.map((startUtc, at) => ({
    ...visit,
    rid: 9000 + at,
    start: startUtc,
    startUtc,
    endUtc: startUtc,
  }));
  await signIn(page, 'maya');
  await page.getByRole('button', { name: 'Appointments', exact: true }).click();
  const list = page.locator('kpt-appointments');
  // The last row shows only in the longer list. Coming back has to keep both that length and the
  // scroll position.
  await list.getByRole('button', { name: 'See more' }).click();
  const last = list.locator('kpt-appointment-item', { hasText: 'In 7 days' });
  await last.scrollIntoViewIfNeeded();
  await last.getByRole('button').click();
  await page.locator('kpt-appointment-detail').getByRole('button', { name: 'Back' }).click();
  await expect(last).toBeInViewport();
});

test.describe('on a small phone with large text', () => {
  test.use({ viewport: { width: 320, height: 568 } });

  test('no word runs out of its place', async ({ page, practice }) => {
    // A long word that can't break at a space, which is the hard case in a window of 320 pixels.
    Object.assign(practice.practices[7] ?? {}, { practiceName: 'Neuropsychological Center' });
    Object.assign(practice.appointments[maya]?.[0] ?? {}, { availability: 'Free' });
    await signIn(page, 'maya');
    await page.getByRole('button', { name: 'Appointments', exact: true }).click();
    // Added after the last page load, since a new document would lose the style.
    await page.addStyleTag({ content: 'html { font-size: 200% !important }' });
    const rightEdge = (text: string) =>
      page.getByText(text).evaluate((element) => {
        // Measures the text itself. The element's own box can end earlier than a word that runs
        // out of it.
        const range = document.createRange();
        range.selectNodeContents(element);
        return range.getBoundingClientRect().right;
      });
    await expect(page.getByText('Canceled')).toBeVisible();
    // The window is 320 pixels wide, so this leaves more than 20 free at the right.
    expect(await rightEdge('Canceled')).toBeLessThan(300);
    const calendar = await page.getByRole('button', { name: 'Appointments', exact: true }).boundingBox();
    // The name has to end where the calendar button begins. If the button has no box, the limit is
    // 0 and the test fails.
    expect(await rightEdge('Neuropsychological Center')).toBeLessThanOrEqual(calendar?.x ?? 0);
    await look(page, 'appointments-large-text');
  });
});

test.describe('east of Greenwich', () => {
  // Kept in a constant because the page and the expected texts below have to use the same zone.
  const timeZone = awake('Asia/Ho_Chi_Minh', 'Asia/Tokyo');
  test.use({ timezoneId: timeZone });

  test('in Vietnamese', async ({ page, practice }) => {
    await signIn(page, 'maya');
    await expect(page).toHaveURL(/dashboard$/);
    await goTo(page, '/settings');
    await chooseVietnamese(page);
    await goTo(page, '/app/pages/dashboard');

    const start = new Date(practice.appointments[maya]?.[0]?.startUtc ?? '');
    // Gives day before month with two digits each, such as 05/03, and the next line a 24-hour time
    // such as 14:30.
    const day = start.toLocaleDateString('en-GB', { timeZone, day: '2-digit', month: '2-digit' });
    const time = start.toLocaleTimeString('en-GB', { timeZone, timeStyle: 'short' });
    // The three parts follow each other without spaces in the element's text, as in "05/0314:30Hôm
    // nay". The last words mean "today".
    await expect(home(page).locator('kpt-appointment-item')).toContainText(`${day}${time}Hôm nay`);
    await home(page).getByRole('button', { name: 'Báo có mặt' }).click();
    const ready = page.getByRole('button', { name: 'Vâng, tôi đã có mặt' });
    // Waits so that the picture shows the button ready for use.
    await expect(ready).toBeEnabled();
    await look(page, 'check-in-vi');
    await ready.click();
    await expect(home(page)).toContainText('Đã báo có mặt');
    await look(page, 'home-vi');
  });
});
