import type { Page } from '@playwright/test';
import { guestsOf, invitationTo } from '../sandbox/telehealth/guest-links.ts';
import { answerRequest } from '../sandbox/telehealth/provider.ts';
import type { Visit } from '../sandbox/telehealth/telehealth-state.ts';
import { nextVisitOf, startVisit } from '../sandbox/telehealth/visits.ts';
import type { System } from '../tools/native-plugins.ts';
import { home, letIn, maya, message, picture, runningDevices, watchDevices } from './in-visit.ts';
import { linkFor, type Phone, test } from './phone.ts';
import { button, expect, fillIn } from './walk.ts';

interface Patient {
  readonly page: Page;
  /** The app's address, with which all links begin. */
  readonly address: string;
  readonly start: Phone['start'];
  /** Opens a link while the app runs. */
  readonly tap: (url: string) => Promise<void>;
  /** A link that signs this person in, once. */
  readonly linkFor: (name: string) => string;
}

async function join(page: Page): Promise<Visit> {
  await expect(home(page)).toBeVisible();
  const visit = startVisit(maya);
  await button(page, 'Join now').click();
  await letIn(page, visit);
  return visit;
}

const welcome = (page: Page) => page.getByRole('button', { name: 'Sign in', exact: true });

/** Begins on the first page. */
async function signInAndJoin(page: Page): Promise<Visit> {
  await welcome(page).click();
  await page.getByRole('button', { name: 'Use my password' }).click();
  await fillIn(page, 'maya');
  await page.getByRole('button', { name: 'Don’t allow' }).click();
  return join(page);
}

async function joinAsGuest(page: Page): Promise<Visit> {
  const visit = startVisit(maya);
  await button(page, 'Join now').click();
  await button(page, 'Start Camera').click();
  await page.getByRole('textbox', { name: 'Your name' }).fill('Kim');
  await button(page, 'Join').click();
  await letGuestIn(page, visit);
  return visit;
}

async function letGuestIn(page: Page, visit: Visit): Promise<void> {
  await expect(message(page, 'Please wait to be let in.')).toBeVisible();
  const guest = guestsOf(visit).find(({ isAsking }) => isAsking);
  if (guest) answerRequest(visit, guest, true);
  await expect(picture(page)).toBeVisible();
}

function invitation(address: string): string {
  const appointment = nextVisitOf(maya);
  if (!appointment) throw new Error('Maya has no video visit to come');
  return invitationTo(appointment, address).links.phone;
}

/** Which link the phone names when it starts the app again, and how the patient came into the visit. */
const ways: readonly [System, string, (patient: Patient) => Promise<void>][] = [
  [
    'android',
    'the link to the visit',
    async ({ page, address, start }) => {
      await start(`${address}/zuna/juniper/telehealth`);
      await signInAndJoin(page);
    },
  ],
  [
    'android',
    'a guest’s link to an earlier visit',
    async ({ page, address, start }) => {
      await start(invitation(address));
      await page.getByRole('button', { name: 'Back to sign-in' }).click();
      await button(page, 'Yes').click();
      await signInAndJoin(page);
    },
  ],
  [
    'android',
    'the guest’s own link',
    async ({ page, address, start }) => {
      await start(invitation(address));
      await joinAsGuest(page);
    },
  ],
  [
    'android',
    'a refused link, before somebody joined as a guest',
    async ({ page, address, start, tap }) => {
      await start(`${address}/zuna/login/authorize?key=an-old-key`);
      await expect(page.getByText('This link no longer works')).toBeVisible();
      await tap(invitation(address));
      await joinAsGuest(page);
    },
  ],
  [
    'android',
    'the first link that has signed somebody in, though a second one has since',
    async ({ page, start, tap, linkFor }) => {
      await start(linkFor('ruth'));
      await page.getByRole('button', { name: 'Don’t allow' }).click();
      await expect(page.getByRole('heading', { name: 'Welcome, Ruth' })).toBeVisible();
      await tap(linkFor('maya'));
      await page.getByRole('button', { name: 'Don’t allow' }).click();
      await join(page);
    },
  ],
  [
    'ios',
    'the link that has signed the patient in while the app ran',
    async ({ page, tap, linkFor }) => {
      await page.goto('/');
      await expect(welcome(page)).toBeVisible();
      await tap(linkFor('maya'));
      await page.getByRole('button', { name: 'Don’t allow' }).click();
      await join(page);
    },
  ],
  [
    'ios',
    'a link that the patient answered with “No” in the visit',
    async ({ page, tap, linkFor }) => {
      await page.goto('/');
      await signInAndJoin(page);
      await tap(linkFor('ruth'));
      await button(page, 'No').click();
    },
  ],
];

for (const [system, link, comeIntoVisit] of ways)
  test.describe(`on ${system}`, () => {
    test.use({ system });
    test(`closed in a visit, the app asks back in, though the phone names ${link}`, async ({
      page,
      phone,
      practice,
      address,
    }) => {
      await comeIntoVisit({
        page,
        address,
        start: (link) => phone.start(link),
        tap: async (url) => {
          if (system === 'ios') phone.answers['App.getLaunchUrl'] = { url }; // Android names only what started the app
          await phone.report('App.appUrlOpen', { url });
        },
        linkFor: (name) => linkFor(name, practice, address),
      });
      await phone.startAgain();
      await expect(page.getByText('Would you like to rejoin the session?')).toBeVisible();
      const light = phone.calls.filter(({ name }) => name.startsWith('KeepAwake.')).map(({ name }) => name);
      expect(light.slice(-2)).toEqual(['KeepAwake.allowSleep', 'KeepAwake.keepAwake']); // only the visit keeps it on
      if (system === 'ios') expect(phone.count('CameraPreview.stop')).toBeGreaterThan(0);
    });
  });

test('closed in a visit, the app asks back in, though the phone can’t open its database', async ({ page, phone }) => {
  phone.answers['CapacitorSQLite.open'] = () => {
    throw new Error('disk I/O error');
  };
  await page.goto('/');
  await signInAndJoin(page);
  await page.evaluate(() => {
    sessionStorage.clear(); // goes with the app
  });
  await phone.startAgain();
  await expect(page.getByText('Would you like to rejoin the session?')).toBeVisible();
});

test('closed in a visit, the app opens nobody’s record by an old link to a new password', async ({
  page,
  phone,
  address,
}) => {
  await page.goto('/');
  await signInAndJoin(page);
  await phone.start(`${address}/zuna/juniper/reset-password/an-old-key`);
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
});

for (const who of ['patient', 'guest'])
  test(`a ${who} who comes back into the closed app is neither seen nor heard without a tap`, async ({
    page,
    phone,
    address,
  }) => {
    await watchDevices(page);
    await page.clock.install();
    await phone.start(who === 'guest' ? invitation(address) : undefined);
    const visit = await (who === 'guest' ? joinAsGuest(page) : signInAndJoin(page));
    await button(page, 'Unmute').click();
    if (who === 'patient') await button(page, 'Start Camera').click();
    await expect(button(page, 'Stop Camera')).toBeVisible();
    await page.clock.fastForward('30:00'); // the app saves the visit again
    await phone.startAgain();
    await button(page, 'Yes').click();
    await (who === 'guest' ? letGuestIn(page, visit) : letIn(page, visit));
    await expect(button(page, 'Unmute')).toBeEnabled();
    await expect(button(page, 'Start Camera')).toBeVisible();
    expect(await runningDevices(page)).toEqual(['Fake Default Audio Input']);
  });

test('closed in a visit, the app opens for the next person by their own link', async ({
  page,
  phone,
  practice,
  address,
}) => {
  await page.goto('/');
  await signInAndJoin(page);
  await phone.start(linkFor('ruth', practice, address));
  await page.getByRole('button', { name: 'Don’t allow' }).click();
  await expect(page.getByRole('heading', { name: 'Welcome, Ruth' })).toBeVisible();
});
