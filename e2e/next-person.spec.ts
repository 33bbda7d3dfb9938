import type { Page } from '@playwright/test';
import { invitationTo } from '../sandbox/telehealth/guest-links.ts';
import { nextVisitOf } from '../sandbox/telehealth/visits.ts';
import { linkFor, test as onPhone } from './phone.ts';
import { expect, fillIn, goTo, look, remembered, setOffline, signIn, test } from './walk.ts';

const maya = 'patient-1001';
const ruth = 'patient-1015';
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const home = (page: Page, name: string) => page.getByRole('heading', { name: `Welcome, ${name}` });
const signInHeading = (page: Page) => page.getByRole('heading', { name: 'Sign in' });

/** What Maya may leave open on the phone, and how Ruth answers if something was typed there. */
const leftOpen: readonly [what: string, leave: (page: Page) => Promise<void>, answer?: string][] = [
  [
    'the question before a payment',
    async (page) => {
      await goTo(page, '/app/pages/payment');
      await press(page, 'Pay $145.00');
      await expect(page.getByRole('button', { name: 'Yes, pay now' })).toBeVisible();
    },
  ],
  [
    'a message in writing',
    async (page) => {
      await goTo(page, '/app/pages/messages');
      await page.getByRole('button', { name: 'Your question about sleep' }).click();
      await expect(page.getByRole('button', { name: 'Breathing.pdf' })).toBeVisible(); // the thread has loaded
      await press(page, 'Reply');
      await page.getByRole('textbox', { name: 'Message' }).fill('Only for my doctor');
    },
    'Delete',
  ],
];

async function expectRuthAlone(page: Page): Promise<void> {
  await press(page, 'Don’t allow');
  await expect(home(page, 'Ruth')).toBeVisible();
  await expect(page.locator('ion-modal, ion-alert')).toHaveCount(0);
}

for (const [what, leave, answer] of leftOpen) {
  onPhone(`the next patient’s mailed link closes ${what}`, async ({ page, phone, practice, baseURL }) => {
    test.slow();
    await signIn(page, 'maya');
    await expect(home(page, 'Maya')).toBeVisible();
    await leave(page);
    await phone.report('App.appUrlOpen', { url: linkFor('ruth', practice, baseURL) });
    if (answer) await page.getByRole('alertdialog').getByRole('button', { name: answer }).click();
    await expectRuthAlone(page);
  });
}

onPhone(
  'the next patient’s mailed link doesn’t wait for an address that nobody verifies',
  async ({ page, phone, practice, baseURL }) => {
    await signIn(page, 'eva');
    await expect(page.getByRole('heading', { name: 'Verify your email' })).toBeVisible();
    await phone.report('App.appUrlOpen', { url: linkFor('ruth', practice, baseURL) });
    await expectRuthAlone(page);
  },
);

test('two tabs belong to two patients, and neither saves or signs out for the other', async ({
  page,
  context,
  practice,
}) => {
  test.slow();
  await signIn(page, 'ruth');
  await expect(home(page, 'Ruth')).toBeVisible();
  await goTo(page, '/app/pages/my-account');
  await press(page, 'Personal details');
  await page.getByLabel('Preferred name').fill('Ru');

  const second = await context.newPage();
  await signIn(second, 'maya');
  await expect(home(second, 'Maya')).toBeVisible();
  const before = structuredClone(practice.patients[maya]);
  await press(page, 'Save');
  await expect.poll(() => practice.patients[ruth]?.personalDetails?.preferredName).toBe('Ru');
  expect(practice.patients[maya]).toEqual(before);

  await second.reload();
  await expect(signInHeading(second)).toBeVisible();
  await goTo(page, '/app/pages/billing');
  await expect(page.locator('kpt-billing')).toContainText('You have no card on file.');
});

const unsaved = 'Port Xanthippe';

for (const [how, signOut] of [
  [
    'signs out',
    async (page) => {
      const browser = await page.context().newCDPSession(page);
      await browser.send('Emulation.setCPUThrottlingRate', { rate: 8 }); // a slow phone shows the last page a bit longer
      await press(page, 'Menu');
      await press(page, 'Log out');
      await expect(signInHeading(page)).toBeVisible();
      await browser.detach();
    },
  ],
  [
    'is signed out for being idle',
    async (page) => {
      await page.getByRole('textbox', { name: 'City' }).first().fill(unsaved);
      for (const time of [285_000, 15_000]) await page.clock.fastForward(time);
    },
  ],
] satisfies [string, (page: Page) => Promise<void>][]) {
  test(`nothing of a patient who ${how} stays in the page’s memory`, async ({ page, practice }) => {
    test.slow();
    const [password, address1, phone, dream, emailAddress] = [
      'Velvet-Harpsichord-9',
      'Quillfeather Lane',
      '5105559917',
      'marmalade clouds',
      'quincy@example.org',
    ];
    const [contact, newContact, child] = ['Zephyrine Oxblood', 'Theodora Plimpton', 'Evangeline'];
    const record = practice.patients[ruth];
    const user = practice.users.find(({ email }) => email === 'ruth@example.com');
    const [thread] = practice.mailboxes[ruth]?.threads ?? [];
    const [account] = user?.accounts ?? [];
    if (user) user.password = password;
    if (account) user?.accounts.push({ ...account, patientUid: maya, firstName: child });
    Object.assign(record?.addresses?.[0] ?? {}, { address1 });
    Object.assign(record?.emails?.[0] ?? {}, { emailAddress });
    Object.assign(record?.emergencyContact ?? {}, { name: contact, phone });
    Object.assign(thread?.messages.at(-1) ?? {}, { body: `I dreamt of ${dream}.`, snippet: `I dreamt of ${dream}.` });
    const photo = practice.cardPhotos.find(({ id }) => id === 'card-harbor-front')?.picture.toString('base64');
    const words = [address1, phone, dream, emailAddress, contact, newContact, photo?.slice(1000, 1060) ?? ''];

    await page.clock.install();
    await page.goto('/login/login');
    await press(page, 'Use my password');
    await fillIn(page, 'ruth', password);
    await press(page, 'Don’t allow');
    await page.getByRole('button', { name: 'Open: Ruth' }).click();
    await expect(home(page, 'Ruth')).toBeVisible();
    await goTo(page, '/app/pages/messages');
    await expect(page.getByText(dream)).toBeVisible();
    await goTo(page, '/app/pages/my-account');
    await press(page, 'Contact information');
    await expect(page.getByRole('textbox', { name: 'Street 1' }).first()).toHaveValue(address1);
    const emergencyContact = page.getByRole('textbox', { name: 'Emergency contact', exact: true });
    await emergencyContact.fill(newContact);
    await press(page, 'Save');
    await expect(page.getByText('Your changes are saved.')).toBeVisible();
    await press(page, 'Insurance');
    await expect(page.getByRole('button', { name: 'Main insurance, front of card' }).locator('img')).toBeVisible();
    expect(await remembered(page, [password, ...words])).toEqual(words);

    await signOut(page);
    await expect(signInHeading(page)).toBeVisible();
    await page.clock.fastForward(10_000); // by then no double tap is awaited any more
    await expect.poll(() => remembered(page, [password, unsaved, child, ...words]), { timeout: 60_000 }).toEqual([]);
  });
}

test('a session that was left alone without a connection isn’t open for the next person', async ({ page }) => {
  await page.clock.install();
  await signIn(page, 'maya');
  await expect(home(page, 'Maya')).toBeVisible();
  await setOffline(page, true);
  // `fastForward` fails for requests that the connection took along, but moves the clock.
  for (const time of [285_000, 15_000]) await page.clock.fastForward(time).catch(() => undefined);
  await setOffline(page, false);
  await expect(signInHeading(page)).toBeVisible();
  await expect(page.locator('ion-modal')).toHaveCount(0);
});

test('a question that one patient left open saves nothing for the next', async ({ page, practice }) => {
  test.slow();
  const zoe = practice.patients['patient-1014'] ?? {};
  Object.assign(zoe.personalDetails ?? {}, { birthDate: '1990-04-12' }); // known, so she isn't asked for it
  await page.clock.install();
  await signIn(page, 'tom');
  await press(page, 'Start');
  await page.getByLabel('Preferred name').fill('Tommy');
  for (const time of [285_000, 15_000]) await page.clock.fastForward(time);
  await expect(signInHeading(page)).toBeVisible();

  await press(page, 'Use my password');
  await fillIn(page, 'zoe');
  await press(page, 'Don’t allow');
  await press(page, 'Start');
  await expect(page.getByLabel('Preferred name')).toHaveValue('');
  await press(page, 'Next');
  await expect(page).not.toHaveURL(/is-this-you$/);
  expect(zoe.personalDetails).toMatchObject({ firstName: 'Zoe', lastName: 'Abbott' });
  await expect(page).toHaveURL(/gender-identity$/);
});

test('the card processor’s form has ten minutes, and is gone with the session', async ({ page }) => {
  test.slow();
  await page.clock.install();
  await signIn(page, 'maya');
  await expect(home(page, 'Maya')).toBeVisible();
  await goTo(page, '/app/pages/billing');
  await press(page, 'Add a card');
  await press(page, 'Enter card details');
  const form = page.frameLocator('iframe').getByLabel('Card number');
  await form.fill('4000000000001234');
  await page.clock.fastForward(580_000);
  await expect(form).toHaveValue('4000000000001234');
  await expect(page.locator('kpt-idle')).toHaveCount(0);
  await page.clock.fastForward(5000);
  await expect(page.locator('kpt-idle')).toHaveCount(1);
  await page.clock.fastForward(15_000);
  await expect(signInHeading(page)).toBeVisible();
  await expect(page.locator('iframe')).toHaveCount(0);
});

test('a guest’s link opens the visit, and none of the pages behind the sign-in', async ({ page, address }) => {
  const appointment = nextVisitOf(maya);
  if (!appointment) throw new Error('Maya has no video visit to come');
  await page.goto(invitationTo(appointment, address).links.browser);
  await expect(page.getByText('Once your provider has started the visit')).toBeVisible();
  await goTo(page, '/app/pages/messages');
  await expect(page).toHaveURL(/\/login(\/login)?\?returnUrl=%2Fapp%2Fpages%2Fmessages$/);
  await expect(page.locator('ion-toast')).toHaveCount(0);
  await look(page, 'guest-asks-for-messages');

  await page.goto('/login/login?returnUrl=/app/pages/messages');
  await press(page, 'Use my password');
  await fillIn(page, 'maya');
  await press(page, 'Don’t allow');
  await expect(page.getByRole('button', { name: 'Your question about sleep' })).toBeVisible();
});
