/*
 * Walks a patient through asking for an appointment, from the type over the free times to the sent
 * request, and checks the page as well as what the practice holds. The walks share one way to the
 * list of free times and then part: a request that succeeds, a time taken meanwhile, failures on
 * the way. Failures come from routes, which have to be in place before the step that sends the
 * request. `practice.appointmentRequests` works in both directions: a walk reads there what has
 * arrived, or fills it to make times taken.
 */
import type { Page, Route } from '@playwright/test';
import { chooseVietnamese, expect, goTo, look, signIn, test } from './walk.ts';

// Free times are in the practice's time zone, wherever the phone is.
test.use({ timezoneId: 'Pacific/Honolulu' });

/**
 * A locator searches anew at each use, so after the list has changed this finds whichever time is
 * first by then.
 */
const firstSlot = (page: Page) => page.locator('kpt-available-appointment-list ion-item').first();

/**
 * Ends with the tap on "Find free times" and doesn't wait for the result; the caller's next step
 * on the list does that.
 */
async function findFreeTimes(page: Page): Promise<void> {
  await signIn(page, 'maya');
  await page.getByRole('button', { name: 'Appointments', exact: true }).click();
  await page.getByRole('button', { name: 'Request an appointment' }).click();
  await page.getByRole('button', { name: 'Type of appointment' }).click();
  // With an array, the number and the order of the options have to match too.
  await expect(page.locator('kpt-option-list ion-item')).toHaveText(['Therapy, 50 minutes', 'Medication check']);
  await page.getByRole('button', { name: 'Medication check' }).click();
  await page.getByRole('button', { name: 'Find free times' }).click();
}

test('the patient asks for a free time, and the practice has the request', async ({ page, practice }) => {
  await findFreeTimes(page);
  await expect(firstSlot(page)).toContainText('9:00 AM - 9:50 AM');
  await expect(firstSlot(page)).toContainText('Location: ');
  await look(page, 'free-times');
  // Holds the picture back until the question has been measured without it. The route has to be
  // there before the tap that brings up the question.
  const held = Promise.withResolvers<undefined>();
  await page.route('**/calendar.svg', (route) => held.promise.then(() => route.continue()));
  await firstSlot(page).getByRole('button', { name: 'Request' }).dblclick();
  const question = page.getByText(/at 9:00 AM with Dr. Elena Ruiz/);
  await expect(question).toBeVisible();
  const place = await question.boundingBox();
  held.resolve(undefined);
  // `complete` turns true when loading has ended, so the second measurement can't come too early.
  await expect(page.locator('kpt-notice img')).toHaveJSProperty('complete', true);
  expect(await question.boundingBox()).toEqual(place); // the picture above it has kept its place
  // The second tap of the double click must not send anything: the practice is expected to hold
  // exactly one request below.
  await page.getByRole('button', { name: 'Yes, send my request' }).dblclick();
  await expect(page.getByRole('heading', { name: 'Your request is sent' })).toBeVisible();
  await look(page, 'request-sent');
  await page.getByRole('button', { name: 'Done' }).click();
  const news = page.getByText('We sent your request to the practice.');
  await expect(news).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Appointments' })).toBeVisible();
  const menu = page.getByRole('button', { name: 'Menu' });
  await menu.click();
  await expect(news).toHaveCount(0);
  await menu.click();
  // The date depends on the day of the run, so only the end of `start` is checked: nine o'clock as
  // in the practice, not converted from Honolulu, and with no offset after it.
  expect(practice.appointmentRequests).toEqual([
    {
      providerUid: 'provider-101',
      facilityUid: 'facility-201',
      appointmentTypeRid: 302,
      start: expect.stringMatching(/T09:00:00$/),
    },
  ]);
  // The requested time is gone from the list, which now begins at eleven.
  await page.goBack();
  await expect(firstSlot(page)).toContainText('11:00 AM - 11:50 AM');
});

test('a time that somebody else takes meanwhile is offered no more', async ({ page, practice }) => {
  await findFreeTimes(page);
  await firstSlot(page).getByRole('button', { name: 'Request' }).click();
  await expect(page.getByRole('heading', { name: 'Is this right?' })).toBeVisible();
  await look(page, 'confirm-request');
  // The Swedish locale writes dates as year-month-day, as `start` needs them. A run on May 30
  // gives 05-30, 05-31, 06-01 and 06-02, so the walk needn't know on which of these days the first
  // free time falls.
  const nextDays = [0, 1, 2, 3].map((days) => new Date(Date.now() + days * 86_400_000).toLocaleDateString('sv'));
  // Set only now, while the page already asks about nine o'clock as a free time. The type is 301,
  // not the 302 of a medication check: the provider's time is taken whatever the type.
  practice.appointmentRequests = nextDays.map((day) => ({
    providerUid: 'provider-101',
    appointmentTypeRid: 301,
    start: `${day}T09:00:00`,
  }));
  await page.getByRole('button', { name: 'Yes, send my request' }).click();
  await expect(page.getByText('Somebody else has just taken this time.')).toBeVisible();
  await page.getByRole('button', { name: 'Choose another time' }).click();
  await expect(firstSlot(page)).toContainText('11:00 AM - 11:50 AM');
  await firstSlot(page).getByRole('button', { name: 'Request' }).click();
  await page.getByRole('button', { name: 'Yes, send my request' }).click();
  await expect(page.getByRole('heading', { name: 'Your request is sent' })).toBeVisible();
  // The patient's request comes after the four placed above, so it is the last one.
  expect(practice.appointmentRequests.at(-1)?.start).toMatch(/T11:00:00$/);
});

test('what doesn’t get through says so, and can be sent again', { tag: '@old-phone' }, async ({ page, practice }) => {
  const unreachable = page.getByText('We can’t reach your practice right now.');
  // One count for both addresses: the first request that matches either of them fails, and the
  // next search gets through.
  await page.route(/available-slots|\/availability\//, (route) => route.abort(), { times: 1 });
  await findFreeTimes(page);
  await page.getByRole('button', { name: 'Dismiss' }).click();
  await page.getByRole('button', { name: 'Find free times' }).click();
  await firstSlot(page).getByRole('button', { name: 'Request' }).click();
  // The message of the failed search has to be gone, or the check after sending would pass because
  // of it.
  await expect(unreachable).toBeHidden();
  await page.route(/appointment-requests/, (route) => route.abort(), { times: 1 });
  await page.getByRole('button', { name: 'Yes, send my request' }).click();
  await expect(unreachable).toBeVisible();
  await page.getByRole('button', { name: 'Yes, send my request' }).click();
  await expect(page.getByRole('heading', { name: 'Your request is sent' })).toBeVisible();
  // An aborted request never reaches the practice, so only the second attempt counts.
  expect(practice.appointmentRequests).toHaveLength(1);
});

test('the practice may have a request whose answer got lost: a patient who then looks for another time is told', async ({
  page,
  practice,
}) => {
  // The practice gets the request and handles it, and only then does the page lose the answer. A
  // mere `abort` would keep the request from the practice.
  const loseAnswer = async (route: Route) => {
    await route.fetch();
    await route.abort();
  };
  await findFreeTimes(page);
  const leaveByButton = () => page.getByRole('button', { name: 'Choose another time' }).click();
  // Both ways of leaving must lead back to the free times, where the next round starts. The
  // requests add up: one after the first round (`at` is 0), two after the second.
  for (const [at, leave] of [leaveByButton, () => page.goBack()].entries()) {
    await firstSlot(page).getByRole('button', { name: 'Request' }).click();
    // Each round needs its own route, as `times: 1` is used up by the round before.
    await page.route(/appointment-requests/, loseAnswer, { times: 1 });
    await page.getByRole('button', { name: 'Yes, send my request' }).click();
    await expect(page.getByText('We can’t reach your practice right now.')).toBeVisible();
    expect(practice.appointmentRequests).toHaveLength(at + 1);
    await leave();
    await expect(page.getByText('Your practice may already have your request.')).toBeVisible();
    await expect(page.getByRole('heading', { name: 'Is this right?' })).toHaveCount(0);
    await look(page, 'request-unanswered');
  }
});

test('a lost answer takes the way to a request only for a moment', async ({ page, practice }) => {
  practice.appointments['patient-1001'] = [];
  const loseAnswer = () => page.route(/\/providers$/, (route) => route.abort(), { times: 1 });
  await loseAnswer();
  await signIn(page, 'maya');
  const request = (place: string) => page.locator(place).getByRole('button', { name: 'Request an appointment' });
  await expect(request('kpt-dashboard')).toBeVisible();
  // The first loss is spent on the dashboard's side, so the appointments page gets one of its own.
  await loseAnswer();
  await goTo(page, '/app/pages/appointments');
  await expect(request('kpt-appointments')).toBeVisible();
});

test('where no provider works at any location, the patient is told to call', async ({ page }) => {
  // Here the answer does arrive, but with `null` as its content, and every time. That is different
  // from a failed request, after which the patient is offered another try.
  await page.route(/provider-facilities/, async (route) =>
    route.fulfill({ response: await route.fetch(), json: null }),
  );
  await signIn(page, 'maya');
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, '/app/pages/appointments/request-appointment');
  await expect(page.getByText('None of your providers takes requests here at the moment.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Find free times' })).toBeDisabled();
});

test('nothing is looked for before the locations are known', async ({ page }) => {
  // Only the first request for the locations fails, so "Try again" succeeds.
  await page.route(/provider-facilities/, (route) => route.abort(), { times: 1 });
  await signIn(page, 'maya');
  await page.getByRole('button', { name: 'Appointments', exact: true }).click();
  await page.getByRole('button', { name: 'Request an appointment' }).click();
  await expect(page.getByText('We couldn’t load everything for your request')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Find free times' })).toBeDisabled();
  await look(page, 'request-without-locations');
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByRole('button', { name: 'Type of appointment' }).click();
  await page.getByRole('button', { name: 'Medication check' }).click();
  await page.getByRole('button', { name: 'Find free times' }).click();
  await expect(firstSlot(page)).toContainText('9:00 AM - 9:50 AM');
});

test.describe('on the other side of the world', () => {
  // Replaces Honolulu for this group. Auckland is almost a day ahead of it, yet the same nine
  // o'clock has to appear and be sent.
  test.use({ timezoneId: 'Pacific/Auckland' });

  test('in Vietnamese', async ({ page, practice }) => {
    await signIn(page, 'maya');
    await expect(page).toHaveURL(/dashboard$/);
    await goTo(page, '/settings');
    await chooseVietnamese(page);
    await goTo(page, '/app/pages/appointments/request-appointment');
    await page.getByRole('button', { name: 'Loại buổi hẹn' }).click();
    // The name of the type stays English, while the labels around it are Vietnamese.
    await page.getByRole('button', { name: 'Medication check' }).click();
    await look(page, 'request-vi');
    await page.getByRole('button', { name: 'Tìm giờ trống' }).click();
    // Vietnamese shows the times with a leading zero and without AM; what is sent keeps its form.
    await expect(firstSlot(page)).toContainText('09:00 - 09:50');
    await firstSlot(page).getByRole('button', { name: 'Yêu cầu' }).click();
    await page.getByRole('button', { name: 'Đúng, gửi yêu cầu' }).click();
    await expect(page.getByRole('heading', { name: 'Yêu cầu của bạn đã được gửi' })).toBeVisible();
    expect(practice.appointmentRequests.at(-1)?.start).toMatch(/T09:00:00$/);
  });
});
