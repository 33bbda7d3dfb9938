/*
 * Adds, edits and deletes payment cards on the billing page, and checks both what the patient sees
 * and what `practice`, the simulated back end, has stored. Each test goes through `openCards`,
 * then works in the dialog found by `modal`; `leaveProcessor` handles the card processor's frame
 * inside it. Failures are made in two ways: `page.route` drops requests or only their answers, and
 * settings on `practice` make its copies lag. Settings that should affect the first load have to
 * be made before `openCards`. Stored data is mostly polled, because a save can finish after the
 * click returns.
 */
import type { Page } from '@playwright/test';
import { expect, goTo, look, signIn, test } from './walk.ts';

const maya = 'patient-1001';
test.slow();

const cards = (page: Page) => page.locator('kpt-card-manager');
const modal = (page: Page) => page.locator('kpt-edit-card');
/**
 * `exact` matters here, since the dialog also has a 'Saved addresses' button that a substring
 * match for 'Save' would find.
 */
const save = (page: Page) => modal(page).getByRole('button', { name: 'Save', exact: true });

/**
 * Seeing 'Blue card' means the list has loaded, so routes added after this call don't disturb the
 * first load.
 */
async function openCards(page: Page): Promise<void> {
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
  await goTo(page, '/app/pages/billing');
  await expect(cards(page).getByText('Blue card')).toBeVisible();
}

/** Presses a button in the card processor's form. */
async function leaveProcessor(page: Page, button: string): Promise<void> {
  await modal(page).getByRole('button', { name: 'Enter card details' }).click();
  await page.frameLocator('iframe').getByRole('button', { name: button }).click();
  // Waiting until the frame is gone lets calls follow one another, as decline, cancel and use do
  // below; the frame locator needs exactly one iframe on the page.
  await expect(page.locator('iframe')).toHaveCount(0);
}

test('a new card is entered after a decline and a cancel, and pays copays in place of one that failed', async ({
  page,
  practice,
}) => {
  Object.assign(practice.billing[maya] ?? {}, { hasAutoCopayFailed: true });
  await openCards(page);
  await expect(cards(page).locator('ion-badge')).toHaveText('Auto-pay failed');
  await cards(page).getByRole('button', { name: 'Add a card' }).click();
  await expect(save(page)).toBeDisabled();
  await look(page, 'card-new');

  await leaveProcessor(page, 'Decline the card');
  await leaveProcessor(page, 'Cancel');
  // `toBeHidden` also passes when the field doesn't exist; neither a decline nor a cancel may
  // leave digits behind.
  await expect(modal(page).getByLabel('Last 4 digits')).toBeHidden();
  await leaveProcessor(page, 'Use this card');
  // The suggested name joins the last name and the last four digits: 'Tran' and '5678' give 'Tran
  // - 5678'.
  await expect(modal(page).getByLabel('Name of this card')).toHaveValue('Tran - 5678');
  await expect(modal(page).getByLabel('Expires')).toHaveValue('11/30');
  await look(page, 'card-entered');

  await modal(page).getByText('Auto-pay is off').click();
  await expect(modal(page).getByText('Auto-pay is on')).toBeVisible();
  await save(page).click();
  // 'No' returns to the dialog with nothing saved, so Save has to be pressed again and the
  // question about the replaced card comes a second time.
  await page.getByRole('button', { name: 'No', exact: true }).click();
  await save(page).click();
  await expect(page.getByText('My everyday card (4242) pays automatically now.')).toBeVisible();
  await look(page, 'card-auto-pay-question');
  await page.getByRole('button', { name: 'Yes' }).click();

  await expect(modal(page)).toBeHidden();
  await expect(page.locator('ion-toast')).toContainText('now pays your copays automatically');
  await expect(cards(page).getByText('Tran - 5678')).toBeVisible();
  await expect(cards(page).locator('ion-badge')).toHaveText('Auto-pay');
  await cards(page).getByRole('button', { name: 'Add a card' }).click();
  await expect(modal(page).getByRole('button', { name: 'Enter card details' })).toBeVisible();
  // The limit of two seconds is the point: the toast has to go because the dialog was opened, not
  // because its time ran out.
  await expect(page.locator('ion-toast')).toHaveCount(0, { timeout: 2000 }); // by itself it stays for five seconds
  const { cards: onFile } = practice.billing[maya] ?? { cards: [] };
  // An array given to `toMatchObject` must match in length too, so this also proves that the
  // former card no longer pays the copays.
  expect(onFile.filter((card) => card.selectedForAutoCopayPlan)).toMatchObject([
    { label: 'Tran - 5678', token: 'token-5678', last4Digits: '5678', billingDetails: { city: 'San Jose' } },
  ]);
});

test('a processor that can’t be reached ends the entry, and the next try reaches it', async ({ page }) => {
  await openCards(page);
  let asked = 0;
  // Requests 1 to 4 are aborted and the fifth goes through. One click makes four attempts before
  // the toast appears, so the fifth belongs to the next click.
  await page.route(/pay-with-converge\.js/, (route) => ((asked += 1) <= 4 ? route.abort() : route.continue()));
  await cards(page).getByRole('button', { name: 'Add a card' }).click();
  const enter = modal(page).getByRole('button', { name: 'Enter card details' });
  await enter.click();
  await expect.poll(() => asked).toBe(4);
  await expect(page.locator('ion-toast')).toContainText('We can’t reach your practice');
  await expect(enter).toBeEnabled();
  await leaveProcessor(page, 'Use this card');
  await expect(modal(page).getByLabel('Last 4 digits')).toHaveValue('5678');
});

test('a card on file gets another address and month; a question comes before it goes', async ({ page, practice }) => {
  await openCards(page);
  await cards(page).getByRole('button', { name: 'Edit Savings account card' }).click();
  await expect(save(page)).toBeDisabled(); // the card has expired
  await look(page, 'card-expired');
  const labels = modal(page).locator('.pair kpt-field > label');
  // `evaluateAll` doesn't wait for elements, so it relies on the dialog being up already. Finding
  // no labels would give a set of size 0 and fail as well.
  const tops = await labels.evaluateAll((all) => all.map((label) => label.getBoundingClientRect().top));
  expect(new Set(tops).size, 'labels side by side are level').toBe(1);
  await modal(page).getByRole('button', { name: 'Expires' }).click();
  const nextYear = String(new Date().getFullYear() + 1);
  await page.locator('ion-picker-column-option').getByText(nextYear).click();
  await page.getByRole('button', { name: 'Done' }).click();
  await modal(page).getByRole('button', { name: 'Saved addresses' }).click();
  await page.getByRole('button', { name: 'Another address' }).click();
  // Picking another address takes Save away again until the fields below are filled in.
  await expect(save(page)).toBeDisabled();
  for (const [label, text] of Object.entries({ 'First name': 'Minh', 'Last name': 'Tran', 'Street 1': '1 Elm St' }))
    await modal(page).getByLabel(label).fill(text);
  await modal(page).getByLabel('Zip').pressSequentially('98101');
  // Typing over the selection replaces a zip of digits with one of letters and digits, key by key,
  // without clearing the field first. The space in the stored 'k1a 0b1' isn't typed here; the app
  // adds it.
  await modal(page).getByLabel('Zip').selectText();
  await page.keyboard.type('k1a0b1');
  await modal(page).getByLabel('City').fill('Ottawa (ON)');
  // The message about invalid characters is expected once the field loses focus, and `fill` alone
  // leaves the focus in it.
  await modal(page).getByLabel('City').blur();
  await expect(modal(page).getByText('City contains invalid characters')).toBeVisible();
  await look(page, 'card-wrong-field');
  await modal(page).getByLabel('City').fill('Ottawa');
  await modal(page).getByRole('button', { name: 'State' }).click();
  await page.getByRole('button', { name: 'Leave it empty' }).click();
  await save(page).click();
  // A function rather than a value, so that each poll reads the card afresh; the savings card is
  // the third on file.
  const savings = () => practice.billing[maya]?.cards[2];
  await expect
    .poll(savings)
    .toMatchObject({ billingDetails: { firstName: 'Minh', city: 'Ottawa', zipCode: 'k1a 0b1' } });
  // The stored date is month and year in four digits, so `slice(2)` leaves the year: '1131' and
  // '2031' both give '31'. The poll above has already waited for the save.
  expect(savings()?.expirationDate.slice(2)).toBe(nextYear.slice(2));

  const remove = cards(page).getByRole('button', { name: 'Delete Savings account card' });
  await remove.click();
  await page.getByRole('button', { name: 'No', exact: true }).click();
  // The button can still be pressed after 'No', so refusing deleted nothing.
  await remove.click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(cards(page).getByText('Savings account card')).toBeHidden();
  expect(practice.billing[maya]?.cards).toHaveLength(3);
});

test('a further change of a card keeps the first, though an old copy answers after a new one', async ({
  page,
  practice,
}) => {
  // The first change is made without a lag; the lag of fifty seconds set after it lets a later
  // read come from a copy that doesn't know 'Reno' yet.
  Object.assign(practice, { areCopiesLate: true, copyLagsMs: [0] });
  await openCards(page);
  const change = async (field: string, text: string) => {
    await cards(page).getByRole('button', { name: 'Edit Blue card' }).click();
    await modal(page).getByLabel(field).fill(text);
    await save(page).click();
    await expect(modal(page)).toHaveCount(0);
  };
  await change('City', 'Reno');
  practice.copyLagsMs = [50_000];
  // Leaving the page and returning makes it load the cards again, now with late copies about.
  await goTo(page, '/app/pages/dashboard');
  await expect(cards(page)).toBeHidden();
  await goTo(page, '/app/pages/billing');
  await change('Street 1', '1 Elm St');
  // The name stays the same, so this save changes nothing by itself. It would undo the earlier
  // changes, though, if the form had been filled from an old copy.
  await change('Name of this card', 'Blue card');
  const blue = () => practice.billing[maya]?.cards[1];
  await expect.poll(blue).toMatchObject({ billingDetails: { address: '1 Elm St', city: 'Reno' } });
});

test('a card takes over the copays and another goes, though the practice’s copies lag behind', async ({
  page,
  practice,
}) => {
  Object.assign(practice.billing[maya] ?? {}, { hasAutoCopayFailed: true });
  Object.assign(practice, { areCopiesLate: true, copyLagsMs: [50_000] });
  await openCards(page);
  const badge = cards(page).locator('ion-badge');
  await expect(badge).toHaveText('Auto-pay failed');
  await cards(page).getByRole('button', { name: 'Edit Blue card' }).click();
  await modal(page).getByText('Auto-pay is off').click();
  await save(page).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  // `toHaveText` with a string compares the whole text, so 'Auto-pay failed' wouldn't pass. The
  // badge has to follow the change although the copies still lag.
  await expect(badge).toHaveText('Auto-pay');

  // Blue card goes first although it has just taken over the copays, so its deletion must work
  // from the new state and not from a late copy.
  for (const card of ['Blue card', 'My everyday card']) {
    await cards(page)
      .getByRole('button', { name: `Delete ${card}` })
      .click();
    await page.getByRole('button', { name: 'Yes' }).click();
    await expect(cards(page).getByText(card)).toBeHidden();
  }
});

test('what couldn’t be saved of a card comes back, until the patient gives it up', async ({ page, practice }) => {
  await openCards(page);
  const add = () => cards(page).getByRole('button', { name: 'Add a card' }).click();
  await add();
  await leaveProcessor(page, 'Use this card');
  await modal(page).getByLabel('City').fill('Reno');
  const portal = /payment-cards$/;
  // Reads still pass and only changes are aborted, so the list stays usable while a save fails.
  const loseChanges = () =>
    page.route(portal, (route) => (route.request().method() === 'GET' ? route.continue() : route.abort()));
  await loseChanges();
  await save(page).click();
  await expect(page.locator('ion-toast')).toContainText('adding the card: We can’t reach your practice');
  await page.unroute(portal);
  await add();
  // The digits are back without another visit to the processor, so the entry survived the failed
  // save.
  await expect(modal(page).getByLabel('Last 4 digits')).toHaveValue('5678');
  await expect(modal(page).getByLabel('City')).toHaveValue('Reno');
  await expect(page.locator('ion-toast')).toHaveCount(0);
  await look(page, 'card-unsaved');
  await save(page).click();
  await expect(modal(page)).toHaveCount(0);
  const newest = () => practice.billing[maya]?.cards.at(-1);
  await expect.poll(newest).toMatchObject({ last4Digits: '5678', billingDetails: { city: 'Reno' } });
  await add();
  // Once the card is saved, the kept entry must be gone: the form shows the usual city again and
  // no digits.
  await expect(modal(page).getByLabel('City')).toHaveValue('San Jose');
  await expect(modal(page).getByLabel('Last 4 digits')).toHaveCount(0);
  const cancel = () => modal(page).getByRole('button', { name: 'Cancel' }).click();
  await cancel();

  const edit = () => cards(page).getByRole('button', { name: 'Edit Blue card' }).click();
  const name = modal(page).getByLabel('Name of this card');
  await edit();
  await name.fill('Sky');
  // This route stays until the test ends, which is fine because the steps after it need no further
  // save.
  await loseChanges();
  await save(page).click();
  await edit();
  await expect(name).toHaveValue('Sky');
  await cancel();
  await edit();
  // Cancel gives up the kept change, so the form shows the stored name again.
  await expect(name).toHaveValue('Blue card');
});

// Makes two tests, whose titles must differ: 'with auto-pay' and 'without auto-pay'.
for (const paysCopays of [false, true])
  test(`a new card with${paysCopays ? '' : 'out'} auto-pay is on file once, though the connection drops`, async ({
    page,
    practice,
  }) => {
    await openCards(page);
    const add = () => cards(page).getByRole('button', { name: 'Add a card' }).click();
    await add();
    await leaveProcessor(page, 'Use this card');
    if (paysCopays) await modal(page).getByText('Auto-pay is off').click();
    const portal = /payment-cards|auto-copay/;
    await page.route(portal, async (route) => {
      // A POST is carried out at the practice but its answer is dropped, and other requests fail
      // outright. The app can tell neither that the card was added nor what the list holds now.
      if (route.request().method() === 'POST') await route.fetch();
      await route.abort();
    });
    await save(page).click();
    if (paysCopays) await page.getByRole('button', { name: 'Yes' }).click();
    await expect(page.locator('ion-toast')).toContainText('adding the card: We can’t reach your practice');
    await expect(page.getByText('We couldn’t load your cards')).toBeVisible();
    await page.unroute(portal);
    await page.getByRole('button', { name: 'Try again' }).click();

    await add();
    // The reloaded list contains the card, so the form starts afresh instead of offering the lost
    // entry again.
    await expect(modal(page).getByLabel('City')).toHaveValue('San Jose');
    await expect(modal(page).getByLabel('Last 4 digits')).toHaveCount(0);
    await leaveProcessor(page, 'Use this card');
    await modal(page).getByLabel('City').fill('Reno');
    await save(page).click();
    const newCards = () => practice.billing[maya]?.cards.filter(({ last4Digits }) => last4Digits === '5678');
    // Entering the same card again must change the one on file: a single card ending in 5678, now
    // with 'Reno'.
    await expect.poll(newCards).toMatchObject([{ billingDetails: { city: 'Reno' } }]);
  });

test('a new card whose answer got lost is on file once, though the list hears of it late', async ({
  page,
  practice,
}) => {
  Object.assign(practice, { areCopiesLate: true, copyLagsMs: [10_000] });
  await openCards(page);
  const add = cards(page).getByRole('button', { name: 'Add a card' });
  await add.click();
  await leaveProcessor(page, 'Use this card');
  await page.route(/payment-cards$/, async (route) => {
    // Unlike in the test above, reads get through here, but a late copy answers them without the
    // new card. `fallback` passes the request on to any other handler or the network.
    if (route.request().method() !== 'POST') return route.fallback();
    await route.fetch();
    return route.abort();
  });
  await save(page).click();
  await expect(page.locator('ion-toast')).toContainText('adding the card: We can’t reach your practice');
  await page.unroute(/payment-cards$/);
  await add.click();
  // The city is changed without entering the card again, so the entry must have been kept, and
  // saving it must not add a second card.
  await modal(page).getByLabel('City').fill('Reno');
  await save(page).click();
  const newCards = () => practice.billing[maya]?.cards.filter(({ last4Digits }) => last4Digits === '5678');
  await expect.poll(newCards).toMatchObject([{ billingDetails: { city: 'Reno' } }]);
});

test('a new card is there at once and stays, though the list hears of it late', async ({ page, practice }) => {
  Object.assign(practice, { areCopiesLate: true, copyLagsMs: [50_000] });
  await openCards(page);
  await cards(page).getByRole('button', { name: 'Add a card' }).click();
  await leaveProcessor(page, 'Use this card');
  await save(page).click();
  const card = cards(page).getByRole('heading', { name: 'Tran - 5678' });
  await expect(card).toBeVisible();
  // Listening starts after the card is visible, so this is a later answer, from a copy that lags.
  // Taking it over as it is would remove the card; adding it blindly could show it twice.
  await page.waitForResponse(/payment-cards$/); // looks again
  await expect(card).toHaveCount(1);
});

test('a patient who leaves the page while a card is being saved hears of no failure', async ({ page, practice }) => {
  await openCards(page);
  await cards(page).getByRole('button', { name: 'Edit Blue card' }).click();
  await modal(page).getByLabel('Name of this card').fill('Sky');
  const isLeft = Promise.withResolvers<null>();
  // Holds the save until the test lets it go; `times: 1` leaves later requests for the list alone.
  await page.route(/payment-cards$/, (route) => isLeft.promise.then(() => route.continue()), { times: 1 });
  await save(page).click();
  // Without this wait, Back could come before the save has begun.
  await expect(page.getByText('Modifying...')).toBeVisible();
  await page.goBack();
  await expect(cards(page)).toHaveCount(0);
  isLeft.resolve(null);
  await expect.poll(() => practice.billing[maya]?.cards[1]?.label).toBe('Sky');
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await look(page, 'card-saved-after-leaving');
  expect(await page.locator('ion-toast').count()).toBe(0); // not awaited: a toast goes by itself
});

test('nobody waits for statements to change a card', async ({ page, practice }) => {
  // A handler that neither answers nor continues leaves the request pending, so anything that
  // waited for the summary would hang.
  await page.route(/billing-summary$/, () => undefined); // never answers
  await openCards(page);
  await cards(page).getByRole('button', { name: 'Edit Blue card' }).click();
  await modal(page).getByLabel('Name of this card').fill('Sky');
  await save(page).click();
  await expect(cards(page).getByText('Sky')).toBeVisible();
  await expect(page.locator('ion-loading')).toHaveCount(0);
  expect(practice.billing[maya]?.cards[1]?.label).toBe('Sky');
});

test('after a change whose answer is lost the list shows what the practice has', async ({ page, practice }) => {
  await openCards(page);
  await cards(page).getByRole('button', { name: 'See more' }).click();
  let lost = '';
  await page.route(/payment-cards|auto-copay/, async (route) => {
    const { pathname } = new URL(route.request().url());
    // `lost` is read at each request, so a step picks its victim just by setting it. The key is
    // the method and the last part of the path, such as 'PUT payment-cards'.
    if (`${route.request().method()} ${pathname.split('/').at(-1) ?? ''}` !== lost) return route.fallback();
    await route.fetch();
    return route.abort();
  });
  const change = async (card: string, make: () => Promise<unknown>) => {
    await cards(page).getByRole('button', { name: card }).click();
    await make();
    await save(page).click();
  };
  // Matches both 'is on' and 'is off', so the same function turns auto-pay on in one step and off
  // in the next.
  const toggle = () =>
    modal(page)
      .getByText(/^\s*Auto-pay is/)
      .click();
  const yes = () => page.getByRole('button', { name: 'Yes', exact: true }).click();
  // The order matters: the card is renamed to 'Sky' before the steps that look for that name, and
  // it is deleted last.
  const changes: [what: string, request: string, make: () => Promise<unknown>][] = [
    ['', 'POST payment-cards', () => change('Add a card', () => leaveProcessor(page, 'Use this card'))],
    [
      'updating',
      'PUT payment-cards',
      () => change('Edit Blue card', () => modal(page).getByLabel('Name of this card').fill('Sky')),
    ],
    ['updating', 'POST auto-copay', () => change('Edit Sky', toggle)],
    ['updating', 'PUT auto-copay', () => change('Edit Sky', toggle)],
    [
      'deleting',
      'DELETE payment-cards',
      () => cards(page).getByRole('button', { name: 'Delete Sky' }).click().then(yes),
    ],
  ];
  // With no card paying automatically any more, turning it on for 'Sky' later takes no answer to a
  // question about replacing another.
  await change('Edit My everyday card', toggle); // the only answer that arrives
  await expect(cards(page).locator('ion-badge')).toHaveCount(0);
  // This is the practice's own array, not a copy, so the polls below see a change only if the
  // practice makes it in place.
  const { cards: onFile = [] } = practice.billing[maya] ?? {};
  for (const [what, request, make] of changes)
    await test.step(request, async () => {
      const before = JSON.stringify(onFile);
      lost = request;
      await make();
      // The expected rows are built from `onFile`, so the change has to have arrived there first.
      await expect.poll(() => JSON.stringify(onFile)).not.toBe(before);
      const toast = page.locator('ion-toast');
      // A toast from the step before may still be on the page, hence the last one.
      if (what) await expect(toast.last()).toContainText(`${what} the card: We can’t reach your practice`);
      const rows = onFile.map(({ label, selectedForAutoCopayPlan }) =>
        selectedForAutoCopayPlan ? new RegExp(`^${label}.*Auto-pay`, 's') : new RegExp(`^${label}(?!.*Auto-pay)`, 's'),
      );
      await expect(cards(page).locator('kpt-credit-card-item')).toHaveText(rows);
      if (!what) expect(await toast.count()).toBe(0);
    });
});

test.describe('on an iPhone', () => {
  // With this user agent the card is entered on a page inside `kpt-embedded-page`, so
  // `leaveProcessor` isn't used here.
  test.use({
    userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X) Version/18.0 Mobile/15E148 Safari/604.1',
  });

  test('a card is entered on the portal’s page, even when that one didn’t open at first', async ({
    page,
    practice,
  }) => {
    // The clock has to be installed before the app loads, or its timers would run on real time and
    // couldn't be moved forward.
    await page.clock.install();
    await openCards(page);
    practice.arePortalPagesSilent = true;
    await cards(page).getByRole('button', { name: 'Add a card' }).click();
    const enter = modal(page).getByRole('button', { name: 'Enter card details' });
    const portalPage = page.frameLocator('kpt-embedded-page iframe');
    await enter.click();
    // The page must be showing before the clock jumps, so that the wait for it has already begun.
    await expect(portalPage.getByText('Maya Tran')).toBeVisible();
    await page.clock.fastForward(30_000);
    await expect(page.getByText('Would you like to try again?')).toBeVisible();
    await look(page, 'card-page-silent');
    // Has to come before 'Yes', which opens the page again at once.
    practice.arePortalPagesSilent = false;
    await page.getByRole('button', { name: 'Yes' }).click();
    await portalPage.getByRole('button', { name: 'Use this card' }).click();
    await expect(modal(page).getByLabel('Last 4 digits')).toHaveValue('5678');

    await enter.click();
    // Cancelling a second entry must not lose the first: the card saved afterwards is still the
    // one ending in 5678.
    await portalPage.getByRole('button', { name: 'Cancel' }).click();
    await expect(enter).toBeEnabled();
    await save(page).click();
    const newest = () => practice.billing[maya]?.cards.at(-1);
    await expect.poll(newest).toMatchObject({ label: 'Tran - 5678', expirationDate: '1130' });
  });
});
