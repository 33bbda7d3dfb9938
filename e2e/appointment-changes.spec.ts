import type { Page } from '@playwright/test';
import type { state } from '../sandbox/state.ts';
import type { AppointmentRecord } from '../src/app/api/portal/appointment.ts';
import { awake, expect, look, signIn, test } from './walk.ts';

const maya = 'patient-1001';
const noah = 'patient-1004';
const minute = 60_000;
const home = (page: Page) => page.locator('kpt-dashboard');
const detail = (page: Page) => page.locator('kpt-appointment-detail');
const list = (page: Page) => page.locator('kpt-appointments');
const press = (page: Page, name: string) => page.getByRole('button', { name }).filter({ visible: true }).click();

/** Plans copies of the patient's first appointment at these times, and nothing else. */
function plan(practice: typeof state, patientUid: string, ...starts: number[]): AppointmentRecord[] {
  const [first] = practice.appointments[patientUid] ?? [];
  if (!first) throw new Error('Nothing is planned');
  const planned = starts.map((start, at) => ({
    ...first,
    rid: first.rid + at * 100,
    start: new Date(start).toLocaleString('sv').replace(' ', 'T'),
    startUtc: new Date(start).toISOString(),
    endUtc: new Date(start + 50 * minute).toISOString(),
  }));
  practice.appointments[patientUid] = planned;
  return planned;
}

/** Plans two weekly visits; the waiting room of the first one is open. */
function planWeekly(practice: typeof state): AppointmentRecord {
  const start = Date.now() + 3 * minute;
  const week = 7 * 24 * 60 * minute;
  const series = plan(practice, maya, start, start + week);
  for (const one of series) Object.assign(one, { rid: 5000, recurrencePattern: 'Weekly', exceptionDate: one.start });
  const [first] = series as [AppointmentRecord];
  return first;
}

test('a weekly visit can be joined right after the check-in, before the list knows of it', async ({
  page,
  practice,
}) => {
  planWeekly(practice);
  await signIn(page, 'maya');
  await press(page, 'Check in');
  await page.route(/\/appointments\?/, (route) => route.abort(), { times: 1 });
  await press(page, 'Yes, check me in');
  await expect(home(page)).toContainText('We couldn’t load your appointments');
  await press(page, 'Join video visit');
  await expect(page).toHaveURL(/\/app\/telehealth\?sessionId=/);
});

test('a visit that is being opened isn’t opened twice when a slow list gives it another number', async ({
  page,
  practice,
}) => {
  planWeekly(practice);
  await signIn(page, 'maya');
  await press(page, 'Check in');
  const list = Promise.withResolvers<undefined>();
  await page.route(/\/appointments\?/, (route) => list.promise.then(() => route.continue()), { times: 1 });
  await page.route(/\/sessions$/, () => undefined); // never answers
  await press(page, 'Yes, check me in');
  const opening = page.waitForRequest((request) => request.method() === 'POST' && request.url().endsWith('/sessions'));
  await press(page, 'Join video visit');
  await opening;
  list.resolve(undefined);
  await expect(home(page).locator('ion-content')).toHaveAttribute('aria-busy', 'false');
  await expect(home(page).getByRole('button', { name: 'Join video visit' })).toBeDisabled();
});

test.describe('a check-in to a weekly visit that doesn’t get through', () => {
  let visit: AppointmentRecord;

  test.beforeEach(async ({ page, practice }) => {
    visit = planWeekly(practice);
    await page.clock.install();
    await signIn(page, 'maya');
  });

  const open = async (page: Page) => {
    await home(page).getByRole('button', { name: 'Dr. Elena Ruiz' }).click();
    await expect(home(page)).toBeHidden();
    await press(page, 'Check in');
  };
  const failToCheckIn = async (page: Page) => {
    await press(page, 'Yes, check me in');
    await expect(page.getByText('You aren’t checked in yet')).toBeVisible();
  };
  /** The practice checks the patient in, but the app gets no answer. */
  const loseAnswer = async (page: Page) => {
    const heard = new Promise<void>((resolve) => {
      void page.route(
        /\/check-in$/,
        async (route) => {
          await route.fetch();
          resolve();
        },
        { times: 1 },
      );
    });
    await press(page, 'Yes, check me in');
    await heard;
    await page.clock.fastForward(31_000);
    await expect(page.getByText('You aren’t checked in yet')).toBeVisible();
  };

  test('because the answer got lost: another try finds it', async ({ page }) => {
    await open(page);
    await loseAnswer(page);
    await press(page, 'Try again');
    await expect(detail(page)).toContainText('Checked in');
    await look(page, 'check-in-again-came');
    await press(page, 'Join video visit');
    await expect(page).toHaveURL(/\/app\/telehealth\?sessionId=/);
  });

  test('because the answer got lost: home finds it when the patient gives up', async ({ page, practice }) => {
    practice.areCopiesLate = true;
    await press(page, 'Check in');
    await loseAnswer(page);
    await press(page, 'Later');
    await expect(home(page)).toContainText('Checked in');
    await expect(home(page).getByRole('button', { name: 'Join video visit' })).toBeVisible();
  });

  test('because the answer got lost: another try finds it beside a visit at the same time', async ({
    page,
    practice,
  }) => {
    practice.appointments[maya] = [{ ...visit, rid: 4000 }, visit];
    await page.getByRole('button', { name: 'Appointments', exact: true }).click();
    const checkIns = list(page).getByRole('button', { name: /^Check in: / });
    await expect(checkIns).toHaveCount(2);
    await checkIns.last().click();
    await loseAnswer(page);
    await press(page, 'Try again');
    await expect(list(page).getByText('Checked in', { exact: true })).toHaveCount(1);
    expect(practice.appointments[maya]).toMatchObject([{ hasPatientCheckedIn: false }, { hasPatientCheckedIn: true }]);
  });

  test('because it was canceled: another try says so and leads to the list', async ({ page }) => {
    await open(page);
    visit.availability = 'Free';
    await failToCheckIn(page);
    await press(page, 'Try again');
    await expect(page.getByText('This appointment was canceled or moved.')).toHaveCount(1);
    await expect(list(page)).toContainText('Canceled');
    await expect(detail(page)).toHaveCount(0);
    await look(page, 'check-in-again-canceled');
  });

  test('because it was moved: its page says so and leads to the list', async ({ page }) => {
    await open(page);
    const later = Date.parse(visit.startUtc) + 60 * minute;
    Object.assign(visit, { start: new Date(later).toLocaleString('sv').replace(' ', 'T') });
    visit.startUtc = new Date(later).toISOString();
    await failToCheckIn(page);
    await press(page, 'Later');
    await expect(page.getByText('This appointment was canceled or moved.')).toHaveCount(1);
    await expect(list(page).getByRole('button', { name: /^Check in: / })).toBeVisible();
    await look(page, 'check-in-again-moved');
  });
});

test.describe('where the list hears late of what the practice has confirmed', () => {
  test.beforeEach(({ practice }) => {
    const useSchedulerCache = { enableForEveryone: true, clientRids: [] };
    practice.featureFlags['SchedulerCacheFeatureFlag'] = { useSchedulerCache };
  });
  const nextList = (page: Page) => page.waitForResponse(/scheduler-cache\/appointments/);

  test('a patient who has checked in stays checked in, unless the visit is canceled', async ({ page, practice }) => {
    plan(practice, maya, Date.now() + 3 * minute);
    await signIn(page, 'maya');
    await press(page, 'Check in');
    practice.cachedAppointments = structuredClone(practice.appointments);
    const late = nextList(page);
    await press(page, 'Yes, check me in');
    await late;
    await expect(home(page).locator('ion-content')).toHaveAttribute('aria-busy', 'false');
    await expect(home(page)).toContainText('Checked in');
    await expect(home(page).getByRole('button', { name: 'Join video visit' })).toBeEnabled();

    Object.assign(practice.cachedAppointments[maya]?.[0] ?? {}, { availability: 'Free' });
    await page.getByRole('button', { name: 'Appointments', exact: true }).click();
    await expect(list(page)).toContainText('Canceled');
    await expect(list(page)).not.toContainText('Checked in');
  });

  test('a patient who comes late finds the visit that has begun, not the next one', async ({ page, practice }) => {
    plan(practice, maya, Date.now() - 5 * minute, Date.now() + 60 * minute);
    await signIn(page, 'maya');
    await press(page, 'Check in');
    await press(page, 'Yes, check me in');
    await expect(home(page)).toContainText('Checked in');
    expect(practice.appointments[maya]).toMatchObject([{ hasPatientCheckedIn: true }, { hasPatientCheckedIn: false }]);
  });

  for (const [place, shown] of [
    ['home', home],
    ['its page', detail],
  ] as const)
    test(`a patient who has paid for a weekly visit on ${place} can check in and join at once`, async ({
      page,
      practice,
    }) => {
      planWeekly(practice);
      Object.assign(practice.practices[7] ?? {}, { requirePaymentForSelfCheckIn: true, hasAutoCC: true });
      await signIn(page, 'maya');
      if (place === 'its page') await press(page, 'Dr. Elena Ruiz');
      await expect(shown(page)).toContainText('Please make a payment first. Then you can check in.');
      await shown(page).getByRole('button', { name: 'Make a payment' }).click();
      await press(page, 'Pay $25.00');
      practice.cachedAppointments = structuredClone(practice.appointments); // the list keeps the visit's old number
      await press(page, 'Yes, pay now');
      await press(page, 'All done');
      await press(page, 'Yes, check me in');
      await expect(shown(page)).toContainText('Checked in');
      await press(page, 'Join video visit');
      await expect(page).toHaveURL(/\/app\/telehealth\?sessionId=/);
    });
});

for (const [place, shown] of [
  ['home', home],
  ['its page', detail],
] as const)
  test(`a visit that was canceled after the check-in can’t be joined, and ${place} says so`, async ({
    page,
    practice,
  }) => {
    const [visit] = plan(practice, maya, Date.now() + 3 * minute);
    Object.assign(visit ?? {}, { hasPatientCheckedIn: true });
    await signIn(page, 'maya');
    if (place === 'its page') await press(page, 'Dr. Elena Ruiz');
    await expect(shown(page).getByRole('button', { name: 'Join video visit' })).toBeEnabled();
    practice.appointments[maya] = [];
    await press(page, 'Join video visit');
    const gone = page.getByText('This appointment was canceled or moved.');
    await gone.click(); // a tap doesn't make it go when the app leaves the page two seconds later
    await expect(page.getByRole('button', { name: 'Join video visit' })).toHaveCount(0);
    await expect(gone).toHaveCount(1);
  });

test('home goes on to the next visit when one ends', async ({ page, practice }) => {
  const end = Date.now() + 2 * minute;
  const [over, next] = plan(practice, maya, end - 50 * minute, end + 10 * minute);
  const timeOf = (visit?: AppointmentRecord) =>
    new Date(visit?.startUtc ?? '').toLocaleTimeString('en', { timeStyle: 'short' });
  await page.clock.install();
  await signIn(page, 'maya');
  await expect(home(page).locator('kpt-appointment-item')).toContainText(timeOf(over));
  await page.clock.fastForward('02:02');
  await expect(home(page).locator('kpt-appointment-item')).toContainText(timeOf(next));
  await press(page, 'Check in');
  await press(page, 'Yes, check me in');
  await expect(home(page)).toContainText('Checked in');
  expect(practice.appointments[maya]).toMatchObject([{ hasPatientCheckedIn: false }, { hasPatientCheckedIn: true }]);
});

test.describe('after a midnight that the phone slept through', () => {
  /** The last full hour, which is midnight in the zone below: so the page's clock is close to the practice's. */
  const midnight = new Date().setUTCMinutes(0, 0, 0);
  const hour = new Date(midnight).getUTCHours();
  test.use({ timezoneId: hour > 12 ? `Etc/GMT-${String(24 - hour)}` : `Etc/GMT+${String(hour)}` });

  for (const [place, shown] of [
    ['home', home],
    ['the list', list],
    ['the page of a visit', detail],
  ] as const)
    test(`${place} says "Today" and offers the check-in`, async ({ page, practice }) => {
      plan(practice, maya, midnight + 15 * 60 * minute);
      await page.clock.install({ time: midnight - 2 * minute });
      await signIn(page, 'maya');
      if (place === 'the list') await page.getByRole('button', { name: 'Appointments', exact: true }).click();
      if (place === 'the page of a visit') await press(page, 'Dr. Elena Ruiz');
      await expect(shown(page)).toContainText('Tomorrow');
      await page.clock.setSystemTime(midnight + minute); // the phone slept: no timer has run
      await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
      await expect(shown(page)).toContainText('Today');
      await expect(shown(page).getByRole('button', { name: /^Check in/ })).toBeVisible();
    });

  test('a visit that goes on over midnight can still be joined', async ({ page, practice }) => {
    plan(practice, maya, midnight - 10 * minute);
    await page.clock.install({ time: midnight - 2 * minute });
    await signIn(page, 'maya');
    await expect(home(page)).toContainText('Today');
    const list = page.waitForResponse(/\/appointments\?/);
    await page.clock.setSystemTime(midnight + minute);
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await list;
    await expect(home(page).locator('ion-content')).toHaveAttribute('aria-busy', 'false');
    await press(page, 'Check in');
    await press(page, 'Yes, check me in');
    await expect(home(page).getByRole('button', { name: 'Join video visit' })).toBeEnabled();
  });
});

test.describe('a day away from the practice', () => {
  test.use({ timezoneId: awake('Etc/GMT-14', 'Etc/GMT-13') });

  test('a visit of today is there, though it is still yesterday where the practice is', async ({ page, practice }) => {
    const start = Date.now() + 3 * minute;
    const [visit] = plan(practice, maya, start);
    const there = new Date(start).toLocaleString('sv', { timeZone: 'Etc/GMT+11' });
    Object.assign(visit ?? {}, { start: there.replace(' ', 'T') });
    await signIn(page, 'maya');
    await press(page, 'Check in');
    await press(page, 'Yes, check me in');
    await expect(home(page)).toContainText('Checked in');
  });
});

test('the appointments at home are asked for once, though the device’s time zone is learned only later', async ({
  page,
  practice,
}) => {
  plan(practice, maya, Date.now() + 60 * minute);
  const lists: string[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/appointments?')) lists.push(request.url());
  });
  await signIn(page, 'maya');
  await expect(home(page)).toContainText('Today');
  await page.waitForFunction(() => localStorage.getItem('default-local-time-zone') !== null);
  await page.waitForTimeout(100);
  expect(lists).toHaveLength(1);
});

test.describe('after a flight', () => {
  test.use({ timezoneId: undefined }); // a page's time zone can be changed only if it was never set

  test('home shows the hour of a visit where the patient is now', async ({ page, practice }) => {
    const start = Date.now() + 60 * minute;
    plan(practice, maya, start);
    await signIn(page, 'maya');
    await expect(home(page)).toContainText('Today');
    const timeZone = 'Asia/Kolkata'; // half an hour beside the zones of all walks
    const browser = await page.context().newCDPSession(page);
    await browser.send('Emulation.setTimezoneOverride', { timezoneId: timeZone });
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    const hour = new Date(start).toLocaleTimeString('en-US', { timeZone, timeStyle: 'short' });
    await expect(home(page)).toContainText(hour);
  });
});

test('somebody who only pays for or accompanies a patient joins no visit, and pays what is due', async ({
  page,
  practice,
}) => {
  const [visit] = plan(practice, noah, Date.now() + 3 * minute); // so soon that the waiting room is open
  Object.assign(visit ?? {}, { isTelehealthService: true, hasPatientCheckedIn: true });
  Object.assign(practice.practices[7] ?? {}, { requirePaymentForSelfCheckIn: true, hasAutoCC: true });
  await page.clock.install();
  await signIn(page, 'grace');
  await press(page, 'Open: Noah Kim');
  await expect(home(page)).toContainText('Checked in');
  await look(page, 'home-limited-access');
  await expect(home(page).locator('kpt-appointment-item ion-skeleton-text')).toHaveCount(0);
  await expect(home(page).getByRole('button', { name: 'Join video visit' })).toHaveCount(0);

  Object.assign(visit ?? {}, { hasPatientCheckedIn: false });
  await page.getByRole('button', { name: 'Appointments', exact: true }).click();
  await expect(list(page).getByText('Please make a payment first.', { exact: true })).toBeVisible();
  await press(page, 'Amount due');
  await press(page, 'Close');
  await list(page).getByRole('button', { name: 'Dr. Elena Ruiz' }).click();
  await expect(detail(page).getByText('Please make a payment first.', { exact: true })).toBeVisible();
  await look(page, 'appointment-payment-only');
});
