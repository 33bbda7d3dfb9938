/*
 * Walks through the account page as a patient would and checks two sides: what the page shows and
 * what `practice.patients` holds afterwards. Most tests sign in, unfold a section with
 * `openSection`, type something and press Save or Cancel, which serve all sections together.
 * Failures come either from the `practice` fixture, through `failingPart`, `areCopiesLate` and
 * `copyLagsMs`, or from `page.route`, which holds, aborts or answers single requests. Changes to
 * the record made before the page opens are what it loads; changes made afterwards are what it has
 * to cope with. Several tests wait for Cancel to vanish before they read the record, since that
 * marks the end of a save.
 */
import type { Page, Route } from '@playwright/test';
import type { PatientDemographics } from '../src/app/api/portal/patient-demographics.ts';
import { button, expect, fillIn, goTo, look, signIn, test } from './walk.ts';

// Called outside a test, this triples the time limit of all tests in the file. They are long
// walks, and one of them also sits out a wait of several seconds.
test.slow();

/**
 * The key of the record that belongs to the sign-in `ruth`. The same id stands in the address of
 * the request that loads the record, so the route patterns below are built from it.
 */
const ruth = 'patient-1015';
/**
 * Without `exact` a name matches as a part of a longer one and in either case, so another button
 * with "save" in its name would make the locator ambiguous.
 */
const save = (page: Page) => page.getByRole('button', { name: 'Save', exact: true });
const cancel = (page: Page) => page.getByRole('button', { name: 'Cancel', exact: true });
const saved = (page: Page) => page.locator('ion-toast').getByText('Your changes are saved.');

/**
 * The state is part of the lookup: the locator finds the heading only while the section is open or
 * closed as asked. Expecting it therefore also waits for the section to get there.
 */
const heading = (page: Page, name: string, expanded: boolean) =>
  page.locator('kpt-my-account').getByRole('button', { name, exact: true, expanded });

/**
 * The section must be closed beforehand. On an open one the first click finds no heading with
 * `expanded: false` and runs into the time limit, instead of closing the section by mistake.
 * Opening one section closes the one that was open, so tests can go back and forth between them.
 */
async function openSection(page: Page, name: string): Promise<void> {
  await heading(page, name, false).click();
  await expect(heading(page, name, true)).toBeInViewport();
  // Later checks that Cancel is hidden mean something only if it has been there. Without this wait
  // they could pass before the section has even opened.
  await expect(cancel(page)).toBeVisible();
}

async function chooseInMenu(page: Page, name: string): Promise<void> {
  // The entries are looked up inside the navigation, so a button of the same name on the page
  // itself can't be hit.
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('navigation').getByRole('button', { name }).click();
}

/** Signs in, if need be for a `patient`, and opens the account. */
async function openAccount(page: Page, who = 'ruth', patient?: string, query = ''): Promise<void> {
  await signIn(page, who);
  if (patient) await page.getByText(patient).click();
  // The sign-in has to be through before the next step, because its own move to the dashboard
  // could otherwise replace the account page.
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, `/app/pages/my-account${query}`);
  await expect(page.locator('ion-accordion').first()).toBeVisible();
}

test('a change in each section is saved, and nothing else is', { tag: '@old-phone' }, async ({ page, practice }) => {
  await openAccount(page);
  await look(page, 'my-account');

  await openSection(page, 'Personal details');
  await expect(save(page)).toBeDisabled();
  await page.getByLabel('Preferred name').fill('Ru');
  await expect(save(page)).toBeEnabled();
  await look(page, 'my-account-changed');
  // "Ruthie" is the name on record. Typing it again must turn Save off, so a change is judged by
  // comparing with the record and not by whether a field was touched.
  await page.getByLabel('Preferred name').fill('Ruthie');
  await expect(save(page)).toBeDisabled();
  await page.getByLabel('Preferred name').fill('Ru');
  await save(page).click();
  await expect(saved(page)).toBeVisible();
  // After a save the section is closed, and the focus goes to its heading instead of getting lost
  // with the field that disappeared.
  await expect(heading(page, 'Personal details', false)).toBeFocused();
  await look(page, 'my-account-saved');
  // Birth date and social security number were not touched. They are checked because they belong
  // to the same part as the name and must come through its save unharmed.
  expect(practice.patients[ruth]?.personalDetails).toMatchObject({
    preferredName: 'Ru',
    birthDate: '1961-02-28',
    ssn: '123456789',
  });

  await openSection(page, 'Email addresses');
  await page.getByLabel('Home email').fill('new@example.com');
  await save(page).click();
  // The message of the save before may still be on show, so it can't tell that this save is done.
  // The vanishing of Cancel can, and it has to come before the record is read.
  await expect(cancel(page)).toBeHidden();
  await expect(saved(page)).toBeVisible();
  expect(practice.patients[ruth]?.emails).toContainEqual({ type: 'Home', emailAddress: 'new@example.com' });

  await openSection(page, 'Contact information');
  await look(page, 'my-account-contact');
  await page.getByLabel('City *').first().fill('Berkeley');
  await save(page).click();
  await expect(cancel(page)).toBeHidden();
  await expect(saved(page)).toBeVisible();
  // `toMatchObject` ignores fields that aren't named, but an array must have the same length. So
  // this also proves that there are still two addresses and three phone numbers, in their old
  // order.
  expect(practice.patients[ruth]).toMatchObject({
    addresses: [{ city: 'Berkeley' }, { city: 'Oakland' }],
    telecoms: [{ phoneType: 'Mobile' }, { phoneExtension: '21' }, { phoneType: 'Home' }],
    emergencyContact: { name: 'Daniel Amari' },
    preferences: { confidentialCommunication: 'Phone' },
  });

  await openSection(page, 'Insurance');
  await look(page, 'my-account-insurance');
  await page.getByLabel('Member ID').first().fill('HM-1');
  await save(page).click();
  await expect(cancel(page)).toBeHidden();
  await expect(saved(page)).toBeVisible();
  // Only the member ID of the first insurance was typed. The photo ids and the whole second entry
  // must be the same as before.
  expect(practice.patients[ruth]?.insurances).toMatchObject([
    {
      insuranceName: 'Harbor Mutual',
      insuranceMemberId: 'HM-1',
      frontPhotoId: 'card-harbor-front',
      // The patient doesn't see the address of a company that the practice knows.
      insuranceState: 'California',
      insuranceZip: '94105-1234',
    },
    { insuranceName: 'Old Friends Mutual Aid', insuranceCity: 'Reno', backPhotoId: 'card-friends-back' },
  ]);
});

test('a save takes along what was changed in the other sections, and opens the one that can’t be saved', async ({
  page,
  practice,
}) => {
  await openAccount(page);
  await openSection(page, 'Personal details');
  await page.getByLabel('Preferred name').fill('Ru');
  await openSection(page, 'Contact information');
  const phone = page.getByLabel('Emergency contact phone');
  // Three digits are no complete phone number, so this section can't be saved, while the name
  // typed before it can.
  await phone.fill('510');
  await page.waitForTimeout(600); // once a section has unfolded the page scrolls to its heading
  // held as long as by a finger; the patient changes nothing in this section
  await heading(page, 'Insurance', false).click({ delay: 100 });
  await expect(heading(page, 'Insurance', true)).toBeInViewport();
  await save(page).click();
  await expect(heading(page, 'Contact information', true)).toBeVisible();
  await expect(phone).toBeFocused();
  await expect(phone).toHaveAccessibleDescription('Invalid format');
  // The message is kept for a save that went through completely. Here the name was stored, as the
  // record shows below, but the phone number was not.
  await expect(saved(page)).toHaveCount(0);
  await look(page, 'my-account-half-a-number');
  expect(practice.patients[ruth]?.personalDetails?.preferredName).toBe('Ru');

  await phone.fill('5105550123');
  // Now the number is complete, but the practice refuses it. The focus therefore goes to the
  // heading of the section and not to a field, since no field is wrong. The insurance of the same
  // save is stored all the same.
  practice.failingPart = 'emergencyContact';
  await openSection(page, 'Insurance');
  await page.getByLabel('Member ID').first().fill('HM-1');
  await save(page).click();
  await expect(page.locator('ion-toast')).toBeVisible();
  await expect(heading(page, 'Contact information', true)).toBeFocused();
  expect(practice.patients[ruth]?.insurances?.[0]?.insuranceMemberId).toBe('HM-1');
  practice.failingPart = null;

  // A patient who leaves during a save waits until all is saved.
  await openSection(page, 'Personal details');
  await page.getByLabel('Preferred name').fill('Ruthie');
  await heading(page, 'Personal details', true).click(); // closed, it is saved all the same
  // The handler below holds the request until this promise is resolved, which keeps the save
  // unfinished for as long as the test needs.
  const held = Promise.withResolvers<undefined>();
  await page.route('**/emergency-contacts', async (route) => {
    await held.promise;
    await route.continue();
  });
  // The wait starts before the click, because a request that was sent earlier would go unnoticed.
  const sent = page.waitForRequest('**/emergency-contacts');
  await save(page).click();
  await sent;
  await chooseInMenu(page, 'Appointments');
  held.resolve(undefined);
  await expect(page.locator('kpt-my-account')).toBeHidden();
  // The phone number was typed before the refused save and hasn't been typed again since. It
  // stayed a pending change, went along with this save and arrived formatted, from 5105550123 to
  // (510) 555-0123.
  expect(practice.patients[ruth]).toMatchObject({
    personalDetails: { preferredName: 'Ruthie' },
    emergencyContact: { phone: '(510) 555-0123' },
  });
});

test('a patient who logs out during a save waits until all is saved, but no longer than five seconds', async ({
  page,
  practice,
}) => {
  // The handler reads this variable when a request comes in, not when the route is set up.
  // Assigning a new promise later is thus enough to hold the requests of the second round.
  let answer = Promise.withResolvers<undefined>();
  await page.route('**/addresses', async (route) => {
    await answer.promise;
    await route.continue();
  });
  const saveAndLogOut = async (city: string, phone: string) => {
    await openSection(page, 'Contact information');
    await page.getByLabel('City *').first().fill(city);
    await page.getByLabel('Emergency contact phone').fill(phone);
    // Both a city and a phone number were changed, so the save has more to do than the one request
    // that is held. Logging out starts only when that request is on its way.
    const sent = page.waitForRequest('**/addresses');
    await save(page).click();
    await sent;
    await page.getByRole('button', { name: 'Menu' }).click();
    // An impatient second press must not cut the wait for the save short.
    await page.getByRole('button', { name: 'Log out' }).dblclick();
  };
  const signInPage = page.getByRole('heading', { name: 'Sign in' });
  await openAccount(page);
  await saveAndLogOut('Berkeley', '5105550123');
  await look(page, 'my-account-log-out');
  answer.resolve(undefined);
  await expect(signInPage).toBeVisible();
  // The held request was for the address. That the phone number has arrived too shows that the
  // log-out waited for the whole save and not just for the request under way.
  expect(practice.patients[ruth]?.emergencyContact?.phone).toBe('(510) 555-0123');

  await page.getByRole('button', { name: 'Use my password' }).click();
  await fillIn(page, 'ruth');
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, '/app/pages/my-account');
  answer = Promise.withResolvers(); // never comes
  // City and number differ from those of the first round. The same values would be no change, and
  // Save would stay disabled.
  await saveAndLogOut('Albany', '5105550199');
  // Nobody resolves the promise this time, so only the page's own limit can end the wait. Ten
  // seconds leave room for its five and for the log-out itself.
  await expect(signInPage).toBeVisible({ timeout: 10_000 });
});

test('whoever changes a section that lacks something is led to it, and nothing moves', async ({ page, practice }) => {
  // This has to happen before the page loads the record, so that the gap is there from the start
  // and isn't made by the patient.
  Object.assign(practice.patients[ruth]?.personalDetails ?? {}, { sex: null });
  await openAccount(page);
  await openSection(page, 'Personal details');
  const show = button(page, 'Show what is missing or not right');
  const choose = async (label: string, text: string) => {
    await page.getByRole('button', { name: label }).click();
    await page.locator('kpt-option-list').getByText(text, { exact: true }).click();
  };
  // Position and size of Cancel are noted before anything is changed and compared twice: when the
  // button that shows the gaps appears, and when it goes again.
  const place = await cancel(page).boundingBox();
  await choose('Education level', 'High school');
  await expect(show).toBeVisible();
  expect(await cancel(page).boundingBox()).toEqual(place);
  await look(page, 'my-account-lacks-something');
  const sex = page.getByRole('button', { name: 'Sex' });
  await sex.evaluate((list) => {
    list.scrollIntoView(); // its label is out of view
  });
  await show.click();
  await expect(sex).toBeFocused();
  // The button for the choice was in view already, so focusing it alone need not scroll. Its label
  // has to be brought into view as well, or the patient wouldn't know what is asked for.
  await expect(page.locator('label', { hasText: 'Sex' })).toBeInViewport();
  await look(page, 'my-account-shows-what-is-missing');
  await choose('Sex', 'Female');
  await expect(save(page)).toBeEnabled();
  await expect(show).toBeHidden();
  expect(await cancel(page).boundingBox()).toEqual(place);

  // Nothing is saved between the rounds. In the second one the half phone number still stands in
  // the contact section, yet the button has to lead to the email address in the section that is
  // open.
  for (const [section, label, typed] of [
    ['Contact information', 'Emergency contact phone', '510'],
    ['Email addresses', 'Email you sign in with', 'new@example.com'], // still to be verified
  ] as const) {
    await openSection(page, section);
    const field = page.getByLabel(label).first();
    await field.fill(typed);
    await show.click();
    await expect(field).toBeFocused();
  }
  // The address is still not verified, so there is something to show. The button goes only because
  // the window is now too low for it.
  await page.setViewportSize({ width: 390, height: 290 }); // as above a keyboard
  await expect(show).toBeHidden();
});

test('a section that lacks something and is only looked at doesn’t keep the others from being saved', async ({
  page,
  practice,
}) => {
  // Two sections have gaps here: the sex is missing in one, and in the other the home address
  // keeps nothing but its type. The patient touches neither gap.
  const record = practice.patients[ruth] ?? {};
  record.personalDetails = { ...record.personalDetails, sex: null };
  record.addresses?.splice(0, 1, { type: 'Home' }); // leaves the office
  await openAccount(page);
  await openSection(page, 'Contact information');
  await page.getByLabel('Emergency contact phone').fill('5105550123');
  await openSection(page, 'Personal details');
  // The page has noticed the gap and says so. This makes sure that the save below succeeds in
  // spite of a known gap and not because the section was never checked.
  await expect(page.getByText('This field is required')).toBeVisible();
  await save(page).click();
  await expect(cancel(page)).toBeHidden();
  expect(practice.patients[ruth]?.emergencyContact?.phone).toBe('(510) 555-0123');
});

test('a change of the address takes nothing back that the practice has changed meanwhile', async ({
  page,
  practice,
}) => {
  await openAccount(page);
  await openSection(page, 'Contact information');
  await page.getByLabel('City *').first().fill('Berkeley');
  // The page has loaded the old number by now and doesn't know of this one. If saving the city
  // sent the whole section, the old number would overwrite the new one.
  Object.assign(practice.patients[ruth]?.emergencyContact ?? {}, { phone: '(510) 555-0177' });
  await save(page).click();
  await expect(cancel(page)).toBeHidden();
  expect(practice.patients[ruth]).toMatchObject({
    addresses: [{ city: 'Berkeley' }, {}],
    emergencyContact: { phone: '(510) 555-0177' },
  });
});

test('a second change of the address keeps the first, though an old copy answers after a new one', async ({
  page,
  practice,
}) => {
  practice.areCopiesLate = true;
  await openAccount(page);
  const change = async (field: string, text: string) => {
    await openSection(page, 'Contact information');
    await page.getByLabel(field).first().fill(text);
    await save(page).click();
    await expect(cancel(page)).toBeHidden();
  };
  await change('City *', 'Berkeley');
  // The first visit is answered without delay, the second with a copy that lags 50 seconds behind
  // and so doesn't have "Berkeley" yet. A page that believed whichever answer came last would show
  // the old city and send it back with the next save.
  for (const lagMs of [0, 50_000]) {
    practice.copyLagsMs = [lagMs];
    await goTo(page, '/app/pages/dashboard');
    // The page must really be gone before it is opened again; otherwise the next step might not
    // count as a new visit.
    await expect(page.locator('kpt-my-account')).toBeHidden();
    await goTo(page, '/app/pages/my-account');
    await expect(page.locator('ion-accordion').first()).toBeVisible();
  }
  await change('Street 1', '1 Elm St');
  // The city is from the first save and the street from the second. Both are in the same address,
  // so the second save had to send the first change again.
  expect(practice.patients[ruth]?.addresses?.[0]).toMatchObject({ city: 'Berkeley', address1: '1 Elm St' });
});

for (const [section, field, part] of [
  ['Personal details', 'First name', 'personal-details'],
  ['Contact information', 'City *', 'addresses'],
] as const)
  test(`a saved address stays, though the answer to the next save gets lost: ${section}`, async ({
    page,
    practice,
  }) => {
    // With this lag the record that is loaded after discarding is older than the first save too.
    // The page itself has to remember that "Berkeley" was stored.
    Object.assign(practice, { areCopiesLate: true, copyLagsMs: [50_000] });
    await openAccount(page);
    await openSection(page, 'Contact information');
    await page.getByLabel('City *').first().fill('Berkeley');
    await save(page).click();
    await expect(cancel(page)).toBeHidden();

    await openSection(page, section);
    await page.getByLabel(field).first().fill('Rutha');
    // `route.fetch` passes the request on, so the practice does store the change; then the answer
    // is thrown away. To the page this looks the same as a request that never arrived.
    await page.route(`**/${part}`, (route) => route.fetch().then(() => route.abort()), { times: 1 });
    await save(page).click();
    await expect(page.locator('ion-toast')).toContainText('We can’t reach your practice');
    await cancel(page).click();
    // Discarding loads the record again. Waiting for that answer matters because the city would
    // also be right before the old copy comes in. The `$` keeps out requests for parts of the
    // record, such as `/addresses`.
    const record = page.waitForResponse(new RegExp(`/v2/patients/${ruth}$`));
    await page.getByRole('button', { name: 'Discard my changes' }).click();
    await record;
    // In the other case the contact section is open already, and `openSection` would find no
    // closed heading to click.
    if (section !== 'Contact information') await openSection(page, 'Contact information');
    await expect(page.getByLabel('City *').first()).toHaveValue('Berkeley');
  });

test('a save that fails says so, keeps what was typed, and can be repeated', async ({ page, practice }) => {
  await openAccount(page);
  await openSection(page, 'Contact information');
  const city = page.getByLabel('City *').first();
  // Each entry has the city to type, the message to expect and the way to fail. A refusal with a
  // reason shows the practice's own words, an error without one a general message, and a lost
  // connection a third. The cities differ, so the field can't pass with the text of the round
  // before.
  const ways: [string, string, (route: Route) => Promise<void>][] = [
    ['Berkeley', 'No such city.', (route) => route.fulfill({ status: 400, json: { errorMessage: 'No such city.' } })],
    ['Alameda', 'Something went wrong on our side.', (route) => route.fulfill({ status: 500 })],
    ['Fremont', 'We can’t reach your practice', (route) => route.abort()],
  ];
  for (const [typed, said, fail] of ways) {
    await city.fill(typed);
    await page.route('**/addresses', fail, { times: 1 });
    await save(page).click();
    await expect(page.locator('ion-toast')).toContainText(said);
    await expect(city).toHaveValue(typed);
  }
  practice.failingPart = 'telecoms'; // the third of the four parts that this section saves
  await page.getByLabel('Ext.').first().fill('7');
  // The record may be read only after the refusal has come, or the check that the extension is
  // still null would prove nothing.
  const refused = page.waitForResponse((response) => response.status() === 500);
  await save(page).click();
  await refused;
  // What comes before the failing part is stored and stays so. "Fremont" is the city whose own
  // save was aborted above, so repeating the save has worked for it.
  expect(practice.patients[ruth]?.addresses?.[0]?.city).toBe('Fremont');
  expect(practice.patients[ruth]?.telecoms?.[0]?.phoneExtension).toBeNull();
  practice.failingPart = null;
  // The next save doesn't wait until the message of the last one has faded.
  await page.locator('ion-toast').evaluate((toast) => Object.assign(toast, { dismiss: () => new Promise(() => null) }));
  await save(page).click();
  await expect(cancel(page)).toBeHidden();
  expect(practice.patients[ruth]?.telecoms?.[0]?.phoneExtension).toBe('7');
});

test('the practice has what the page shows, even after a save that half worked', async ({ page, practice }) => {
  const record = practice.patients[ruth] ?? {};
  const [address] = record.addresses ?? [];
  const fromAbroad = { phone: '+84 90 123 4567', phoneType: 'Home' };
  // One number is written with the country code +1, the other is from another country. They show
  // below what a save does with numbers that the patient didn't type.
  Object.assign(record, { telecoms: [{ phone: '+1 510 555 0142', phoneType: 'Mobile' }, fromAbroad] });
  Object.assign(record.personalDetails ?? {}, { pronouns: 'They/Them/Theirs' });
  await openAccount(page);
  await openSection(page, 'Contact information');
  const city = page.getByLabel('City *').first();
  await city.fill('Berkeley');
  await page.getByLabel('Emergency contact phone').fill('1 (510) 555-0188');
  practice.failingPart = 'emergencyContact';
  await save(page).click();
  await expect(page.locator('ion-toast')).toBeVisible();
  expect(practice.patients[ruth]?.addresses?.[0]?.city).toBe('Berkeley');
  // The city goes back to what it was when the page opened. Since the practice has "Berkeley" by
  // now, that is a change again; compared with the record as first loaded it would be missed and
  // never sent.
  await city.fill(address?.city ?? '');
  await cancel(page).click();
  await page.getByRole('button', { name: 'Keep editing' }).click();

  practice.failingPart = null;
  await page.getByLabel('Emergency contact phone').fill('1 (510) 555-0199');
  // Counted because the impatient clicks below must not start a second save.
  let saves = 0;
  const held = Promise.withResolvers<undefined>();
  await page.route('**/addresses', async (route) => {
    saves++;
    await held.promise;
    await route.continue();
  });
  await save(page).click();
  await expect(save(page)).toBeDisabled();
  // While the save is under way Cancel must not close the section, not even when pressed twice.
  await cancel(page).dblclick();
  await expect(city).toBeVisible();
  held.resolve(undefined);
  await expect(cancel(page)).toBeHidden(); // no change is left to ask about
  expect(saves).toBe(1);
  // The number with +1 ends up as its ten digits, while the one from abroad keeps every character.
  // The leading 1 of the emergency number is dropped as well: 1 (510) 555-0199 becomes (510)
  // 555-0199.
  expect(practice.patients[ruth]).toMatchObject({
    addresses: [{ city: address?.city }, {}],
    telecoms: [{ phone: '5105550142' }, fromAbroad],
    emergencyContact: { phone: '(510) 555-0199' },
  });

  await openSection(page, 'Personal details');
  await page.getByLabel('Preferred name').fill('Ru');
  await save(page).click();
  await expect(cancel(page)).toBeHidden();
  expect(practice.patients[ruth]?.personalDetails?.pronouns).toBe('They/Them/Theirs');
});

test('a patient who leaves with changes is asked, whichever way they go', async ({ page }) => {
  await openAccount(page);
  await openSection(page, 'Personal details');
  await page.getByLabel('Preferred name').fill('Ru');
  const keep = page.getByRole('button', { name: 'Keep editing' });
  // These are functions, so that each way is taken only in its turn, after the question of the one
  // before has been answered. The last one opens another section and thereby closes "Personal
  // details", which `openSection` needs after the loop.
  const ways = [
    () => page.goBack(),
    () => chooseInMenu(page, 'Appointments'),
    () => chooseInMenu(page, 'My account'),
    async () => {
      await openSection(page, 'Account settings');
      await page.getByRole('button', { name: 'Change password' }).click();
    },
  ];
  for (const leave of ways) {
    await leave();
    await expect(page.getByRole('heading', { name: 'Leave without saving?' })).toBeVisible();
    await keep.click();
    await expect(keep).toBeHidden();
    // Going back may change the address before the question is answered. It has to be that of the
    // account again once the patient stays.
    await expect(page).toHaveURL(/my-account$/);
  }
  await openSection(page, 'Personal details');
  await expect(page.getByLabel('Preferred name')).toHaveValue('Ru');

  // Without `times` the record can't be loaded again at all. Discarding then has to bring back
  // "Ruthie" from what the page still has, and leaving afterwards must raise no question.
  await page.route(`**/v2/patients/${ruth}`, (route) => route.abort());
  await cancel(page).click();
  await look(page, 'my-account-discard');
  await page.getByRole('button', { name: 'Discard my changes' }).click();
  await expect(page.getByLabel('Preferred name')).toHaveValue('Ruthie');
  await goTo(page, '/app/pages/dashboard');
  await expect(page).toHaveURL(/dashboard$/);
});

test('what is typed after a failed load stays when the connection comes back', async ({ page, practice }) => {
  await openAccount(page);
  await openSection(page, 'Personal details');
  const name = page.getByLabel('Preferred name');
  await name.fill('Ru');
  // Only the reload after discarding fails. A further attempt gets through, and that one could
  // overwrite what has been typed in the meantime.
  await page.route(`**/v2/patients/${ruth}`, (route) => route.abort(), { times: 1 });
  await cancel(page).click();
  await page.getByRole('button', { name: 'Discard my changes' }).click();
  await expect(page.locator('ion-toast')).toBeVisible();
  await name.fill('Ru');
  // The browser was never offline; the event alone tells the page that the connection is back.
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await save(page).click();
  // The click returns before the save has finished, so the record is asked repeatedly until the
  // name arrives.
  await expect.poll(() => practice.patients[ruth]?.personalDetails?.preferredName).toBe('Ru');
});

test('a record in which nothing was typed counts as unchanged, however full it is', async ({ page, practice }) => {
  await signIn(page, 'ruth');
  await expect(page).toHaveURL(/dashboard$/);
  const full = practice.patients[ruth] ?? {};
  const [insurance] = full.insurances ?? [];
  // The records run from full to empty. The second has values that a form may write differently
  // from the way they came: a number with a leading 1, a phone type of null, a long zip code and
  // one that is no zip code. If such a rewrite counted as a change, Cancel would ask.
  const records: PatientDemographics[] = [
    full,
    {
      ...full,
      telecoms: [{ phone: '15105550142', phoneType: null }],
      insurances: [
        { ...insurance, insuranceZip: '94105-1234' },
        { insuranceName: 'Self Pay', insuranceZip: '?' },
      ],
    },
    { patientUid: ruth, personalDetails: { firstName: 'Ruth', lastName: 'Amari' } },
    { patientUid: ruth },
  ];
  for (const record of records) {
    practice.patients[ruth] = record;
    await goTo(page, '/app/pages/my-account');
    // Ionic can keep a page that was left in the document, hidden. `:visible` leaves such pages
    // out of the count.
    await expect(page.locator('kpt-my-account:visible kpt-email-addresses')).toHaveCount(2); // the page is drawn
    await openSection(page, 'Insurance');
    await cancel(page).click(); // would ask if any section had changes
    await expect(heading(page, 'Insurance', false)).toBeFocused();
    await goTo(page, '/app/pages/dashboard');
    await expect(page).toHaveURL(/dashboard$/);
  }

  // Discarding also empties a field that the record doesn't have.
  Object.assign(practice.patients[ruth] ?? {}, { insurances: [{ insuranceName: 'Harbor Mutual' }] });
  await goTo(page, '/app/pages/my-account');
  await openSection(page, 'Insurance');
  await page.getByLabel('Member ID').fill('HM-1');
  await openSection(page, 'Personal details');
  await page.getByLabel('Preferred name').fill('Ru');
  // One Cancel covers both sections, also the one that is closed. The name ends up empty because
  // the last record of the loop has no personal details.
  await cancel(page).click();
  await page.getByRole('button', { name: 'Discard my changes' }).click();
  await expect(page.getByLabel('Preferred name')).toHaveValue('');
  await expect(page.getByLabel('Member ID')).toHaveValue('');
});

test('a new address to sign in with is saved by its code, and shows everywhere', async ({ page, practice }) => {
  await signIn(page, 'ruth');
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, '/app/pages/my-account?email=1');
  // The label occurs twice on the page. The first field is the one to edit; the last, used below,
  // is in the account settings.
  const address = page.getByLabel('Email you sign in with').first();
  await expect(address).toBeFocused();
  await address.fill('new@example.com');
  await page.getByRole('button', { name: 'Verify my email' }).click();
  // The code is typed on the keyboard and not into a certain field, so the first digit must have
  // the focus or the keys go nowhere.
  await expect(page.getByLabel('Digit 1 of 6')).toBeFocused();
  await page.keyboard.type(practice.emailCodes.at(-1)?.code ?? '');
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByText('Email verified').first()).toBeVisible();
  await openSection(page, 'Account settings');
  await expect(page.getByLabel('Email you sign in with').last()).toHaveValue('new@example.com');
  await look(page, 'my-account-settings');
  await page.getByRole('button', { name: 'Change password' }).click(); // asks nothing, since nothing waits for Save
  await expect(page).toHaveURL(/change-password$/);
  await cancel(page).click();
  await expect(page).toHaveURL(/my-account$/);
});

test('a code whose answer gets lost counts, and the next sign-in is offered the new address', async ({
  page,
  practice,
}) => {
  await signIn(page, 'ruth');
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, '/app/pages/my-account?email=1');
  const address = page.getByLabel('Email you sign in with').first();
  await expect(address).toBeFocused(); // the page does so once it is drawn
  await address.fill('new@example.com');
  await page.getByRole('button', { name: 'Verify my email' }).click();
  await expect(page.getByLabel('Digit 1 of 6')).toBeFocused();
  await page.keyboard.type(practice.emailCodes.at(-1)?.code ?? '');
  // The practice gets the code and accepts it, but the page never hears of it, however often it
  // sends the code again.
  await page.route('**/email-verifications', async (route) => {
    await route.fetch();
    await route.abort();
  });
  // The first request for the account fails too. A page that looked there just once to learn
  // whether the code had counted would not get to "Email verified".
  await page.route('**/portal-account', (route) => route.abort(), { times: 1 });
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByText('Email verified').first()).toBeVisible();
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: 'Log out' }).click();
  await expect(page.getByLabel('Email')).toHaveValue('new@example.com');
});

test('a second insurance of the same company stays as it was entered', async ({ page, practice }) => {
  const record = practice.patients[ruth];
  // Just the insurance with Harbor Mutual is left, so the one added below is the second of the
  // same company.
  Object.assign(record ?? {}, { insurances: record?.insurances?.slice(0, 1) });
  await openAccount(page);
  await openSection(page, 'Insurance');
  await page.getByRole('button', { name: 'Add another' }).click();
  const second = page.locator('.entry').filter({ has: page.getByRole('heading', { name: 'Second insurance' }) });
  await second.getByRole('button', { name: 'Insurance company' }).click();
  await page.getByRole('searchbox').fill('Harbor Mutual');
  await page.keyboard.press('Enter');
  // The first round adds the insurance, the second changes it after a fresh load. A mix-up of the
  // two entries could happen in either, as they share the company's name.
  for (const memberId of ['HM-2', 'HM-3']) {
    await second.getByLabel('Member ID').fill(memberId);
    await save(page).click();
    await page.getByRole('button', { name: 'Skip for now' }).click();
    await expect(cancel(page)).toBeHidden();
    await goTo(page, '/app/pages/dashboard');
    await expect(page.locator('kpt-my-account')).toBeHidden();
    await goTo(page, '/app/pages/my-account');
    await openSection(page, 'Insurance');
    // Both sides of the second card still lack a photo, so the pictures of the first card haven't
    // been taken over.
    await expect(second.getByRole('button', { name: /add photo$/ })).toHaveCount(2);
  }
  const [first, added] = practice.patients[ruth]?.insurances ?? [];
  // The first entry keeps its group number 8810 and its photo, while the second has null for both.
  // Nothing passes from one to the other by way of the common name.
  expect(first).toMatchObject({ insuranceGroupNumber: '8810', frontPhotoId: 'card-harbor-front' });
  expect(added).toMatchObject({ insuranceMemberId: 'HM-3', insuranceGroupNumber: null, frontPhotoId: null });
});

/** Enters an insurance and photographs both sides of its card. */
async function photographCard(page: Page): Promise<void> {
  await openSection(page, 'Insurance');
  await page.getByRole('button', { name: 'Insurance company' }).click();
  await page.getByText('Harbor Mutual').click();
  await page.getByLabel('Member ID').fill('HM 204');
  await page.getByRole('button', { name: 'Main insurance, Front of card' }).click();
  await page.getByRole('button', { name: 'Take photo' }).click();
  // Front and back are taken in one go: "Next" leads from the first side to the second, and "Done"
  // closes the camera. The shutter has to be enabled again before each picture.
  for (const next of ['Next', 'Done']) {
    await expect(page.locator('.shutter')).toBeEnabled();
    await page.locator('.shutter').click();
    await page.getByRole('button', { name: next, exact: true }).click();
  }
  await expect(page.locator('kpt-insurance-photo')).toHaveCount(0);
}

test('a card is photographed in the middle of a new insurance', async ({ page, practice }) => {
  await openAccount(page, 'maya');
  await photographCard(page);
  // Going back right after the camera has closed must raise the question about unsaved changes and
  // not drop the new insurance with its photos.
  await page.goBack();
  await page.getByRole('button', { name: 'Keep editing' }).click();
  await expect(page.getByLabel('Member ID')).toHaveValue('HM 204');
  await look(page, 'my-account-card');
  await save(page).click();
  await expect(cancel(page)).toBeHidden();
  const [insurance] = practice.patients['patient-1001']?.insurances ?? [];
  // The ids are in the order in which the photos came in, and the front is taken first, so the
  // first id belongs to the front.
  const photos = practice.cardPhotos.filter(({ patientUid }) => patientUid === 'patient-1001').map(({ id }) => id);
  expect(insurance).toMatchObject({ insuranceMemberId: 'HM 204', frontPhotoId: photos[0], backPhotoId: photos[1] });
});

for (const isSaved of [false, true])
  test(`photos of a card that ${isSaved ? 'was just' : 'isn’t yet'} saved stay when “My account” opens in another tab`, async ({
    page,
    practice,
  }) => {
    // Because of the lag the second tab gets a record from before the save, in which the insurance
    // and its photos are missing. In the other case they are missing because nothing has been
    // saved yet. Either way the second tab must not take the photos for leftovers.
    if (isSaved) Object.assign(practice, { areCopiesLate: true, copyLagsMs: [50_000] });
    await openAccount(page, 'maya');
    await photographCard(page);
    if (isSaved) await save(page).click();
    if (isSaved) await expect(cancel(page)).toBeHidden();
    // A page of the same context shares cookies and storage with the first, as a second tab of the
    // same browser does.
    const other = await page.context().newPage();
    await other.goto('/login/login');
    await other.getByRole('button', { name: 'Use my password' }).click();
    await fillIn(other, 'maya');
    await expect(other).toHaveURL(/dashboard$/);
    await goTo(other, '/app/pages/my-account');
    await openSection(other, 'Insurance');

    if (!isSaved) await save(page).click();
    await expect(cancel(page)).toBeHidden();
    // From here on the practice answers with the current record, so the last visit shows what has
    // really been kept.
    practice.areCopiesLate = false;
    await goTo(other, '/app/pages/dashboard');
    await expect(other.locator('kpt-my-account')).toBeHidden();
    await goTo(other, '/app/pages/my-account');
    await openSection(other, 'Insurance');
    for (const side of ['Front', 'Back'])
      await expect(other.getByRole('button', { name: `Main insurance, ${side} of card` }).locator('img')).toBeVisible();
  });

test('an address for claims stays, although the list of companies fails at first', async ({ page }) => {
  // The pattern takes the list with or without a query, but no longer path below it. Only the
  // first request fails.
  await page.route(/\/insurance-companies(\?|$)/, (route) => route.abort(), { times: 1 });
  await openAccount(page);
  await openSection(page, 'Insurance');
  await page.getByRole('button', { name: 'Old Friends Mutual Aid' }).click();
  await page.getByRole('searchbox').fill('Old Friends Society');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Delete photos' }).click();
  // Neither the new company name nor the deleted photos may take the address along, even though
  // the page had to start without the list of companies.
  await expect(page.locator('kpt-insurance-form').getByLabel('Street 1')).toHaveValue('5 Hill Road');
});

test('the next patient on this phone sees nothing of the one before, even when loading fails', async ({ page }) => {
  await openAccount(page);
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: 'Log out' }).click();
  await page.getByRole('button', { name: 'Use my password' }).click();
  await fillIn(page, 'maya');
  await page.getByRole('button', { name: 'Don’t allow' }).click();
  await expect(page).toHaveURL(/dashboard$/);
  // Set up only after Maya has signed in, so that the one failure hits the loading of her account
  // page.
  await page.route('**/v2/patients/patient-1001', (route) => route.abort(), { times: 1 });
  await goTo(page, '/app/pages/my-account');
  await expect(page.getByText('We couldn’t load your account')).toBeVisible();
  await look(page, 'my-account-failed');
  // The values of all inputs are joined into one string, which is empty only if each of them is. A
  // single value left from Ruth would show up in the failure message.
  expect(
    await page
      .locator('kpt-my-account ion-input')
      .evaluateAll((inputs) => inputs.map((one) => (one as HTMLInputElement).value).join('')),
  ).toBe('');
  await page.getByRole('button', { name: 'Try again' }).click();
  await openSection(page, 'Personal details');
  await expect(page.getByLabel('First name')).toHaveValue('Maya');

  await openSection(page, 'Insurance');
  // The company is chosen from a list and not typed into an input, so the check above doesn't
  // cover it. Here it is chosen and discarded to see that it is emptied too.
  const company = page.getByRole('button', { name: 'Insurance company' });
  await company.click();
  await page.getByText('Harbor Mutual').click();
  await expect(company).toContainText('Harbor Mutual');
  await cancel(page).click();
  await page.getByRole('button', { name: 'Discard my changes' }).click();
  await expect(company).not.toContainText('Harbor Mutual');
});

test('somebody who acts for a patient sees what they may change', async ({ page }) => {
  for (const [who, patient, address] of [
    ['grace', 'Noah Kim', 'Email you sign in with, as the guardian'],
    ['frank', 'Lena Weber', 'Email you sign in with, as the guarantor'],
  ] as const) {
    await openAccount(page, who, patient, '?email=1');
    // A list of patterns demands exactly as many elements, in this order. So this also proves that
    // personal details, contact information and email addresses are not offered.
    await expect(page.locator('ion-accordion')).toHaveText([/Insurance/, /Account settings/]);
    await expect(page.getByLabel(address)).toBeFocused();
    await expect(page.getByLabel(address)).toHaveValue(`${who}@example.com`);
  }
});
