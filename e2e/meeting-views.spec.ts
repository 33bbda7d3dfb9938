/*
 * Checks what a patient sees and can operate in a visit: the views with their pages, the
 * provider's control over devices and spotlight, the choice of a microphone, the row of controls
 * and the sheets. Most tests act either through the buttons or as the provider in the sandbox,
 * then compare the screen with the meeting's own record from `peopleIn` or with the devices that
 * run in the page. Those states follow with a delay, so they are mostly polled.
 */
import type { Page } from '@playwright/test';
import { peopleIn, speak } from '../sandbox/meeting/meeting.ts';
import { allow, bringGuests, putIntoSpotlight, sendGuestHome } from '../sandbox/telehealth/provider.ts';
import { goIn, leave, runningDevices, watchDevices } from './in-visit.ts';
import { button, expect, goTo, look, test } from './walk.ts';

async function chooseView(page: Page, name: string): Promise<void> {
  await button(page, 'Change the view').click();
  await page.getByRole('button', { name }).click();
}

async function closeSheet(page: Page): Promise<void> {
  await page.touchscreen.tap(20, 20); // above the sheet
  // Waits until the sheet has gone, since it would otherwise still cover the buttons that the test
  // clicks next.
  await expect(page.locator('ion-modal.show-modal')).toHaveCount(0);
}

test('sees eight people on two pages, and receives only the pictures on the screen', async ({ page }) => {
  const visit = await goIn(page);
  const [provider, me] = visit.participants.map(({ attendeeId }) => attendeeId);
  const names = (at: number) => page.locator('.gallery > div').nth(at).locator('.cut').allTextContents();
  // Lists whose pictures the meeting sends to the patient, with ids turned into the names on the
  // tiles: 'guest-Jo' becomes 'Jo'. Sorting makes the comparison independent of the order in which
  // the app subscribes.
  const received = () => {
    const watched = peopleIn(visit.id).find(({ attendeeId }) => attendeeId === me)?.watched ?? [];
    return watched.map((id) => (id === provider ? 'Dr. Elena Ruiz' : id.replace('guest-', ''))).sort();
  };
  const swipeTo = (at: number) =>
    page.locator('.gallery').evaluate((gallery, to) => {
      gallery.scrollTo({ left: to * gallery.clientWidth });
    }, at);

  /** How many people stand side by side on a phone held sideways. */
  const countColumns = async () => {
    const upright = page.viewportSize() ?? { width: 390, height: 844 };
    await page.setViewportSize({ width: upright.height, height: upright.width });
    const tiles = page.locator('.gallery > div').first().locator('.tile');
    const edges = await tiles.evaluateAll((all) => all.map((tile) => tile.getBoundingClientRect().left));
    await page.setViewportSize(upright);
    // Tiles in the same column share a left edge, so the number of distinct edges is the number of
    // columns: six tiles in two rows give three.
    return new Set(edges).size;
  };

  await chooseView(page, 'Gallery view');
  await expect.poll(() => names(0)).toEqual(['Maya', 'Dr. Elena Ruiz']);
  expect(await countColumns()).toBe(2);
  bringGuests(visit);
  await expect.poll(() => names(0)).toEqual(['Maya', 'Dr. Elena Ruiz', 'Amira', 'Jo', 'Lee', 'Peter']);
  expect(await names(1)).toEqual(['Noor', 'Ines']);
  // Five names for six tiles: the patient's own tile needs nothing from the service. Noor and Ines
  // are on the second page, so they are not received until it is shown.
  await expect.poll(received).toEqual(['Amira', 'Dr. Elena Ruiz', 'Jo', 'Lee', 'Peter']);
  await expect(page.locator('.gallery video')).toHaveCount(5);
  await look(page, 'visit-gallery');
  expect(await countColumns()).toBe(3);

  await swipeTo(1);
  await expect(page.getByRole('img', { name: 'Page 2 of 2' })).toBeVisible();
  await expect.poll(received).toEqual(['Ines', 'Noor']);
  await swipeTo(0);

  await chooseView(page, 'Hide self view');
  // Only the gap is filled, from the end, so the others keep their places: Ines, the last of page
  // two, takes Maya's tile. When Amira leaves, Noor takes hers in the same way, and with six
  // people left the page indicator goes.
  await expect.poll(() => names(0)).toEqual(['Ines', 'Dr. Elena Ruiz', 'Amira', 'Jo', 'Lee', 'Peter']);
  await expect.poll(received).toEqual(['Amira', 'Dr. Elena Ruiz', 'Ines', 'Jo', 'Lee', 'Peter']);
  sendGuestHome(visit, 'Amira');
  await expect.poll(() => names(0)).toEqual(['Ines', 'Dr. Elena Ruiz', 'Noor', 'Jo', 'Lee', 'Peter']);
  await expect(page.getByRole('img', { name: /^Page/ })).toBeHidden();
  await expect.poll(received).toEqual(['Dr. Elena Ruiz', 'Ines', 'Jo', 'Lee', 'Noor', 'Peter']);
  await expect(page.locator('.gallery video')).toHaveCount(6);
  speak(visit.id, 'guest-Noor');
  await expect(page.locator('.tile.speaking')).toContainText('Noor');
  await chooseView(page, 'Unhide self view');
  // Maya returns to the front and the rest move on by one, which pushes Peter, the seventh, off
  // this page.
  await expect.poll(() => names(0)).toEqual(['Maya', 'Ines', 'Dr. Elena Ruiz', 'Noor', 'Jo', 'Lee']);
});

test('the provider takes microphone and camera, gives them back, and puts the patient into the spotlight', async ({
  page,
}) => {
  await watchDevices(page);
  const visit = await goIn(page);
  const me = visit.participants[1]?.attendeeId ?? '';
  // The patient as the meeting records them, which shows what the others get, whatever the
  // patient's own buttons say.
  const others = () => peopleIn(visit.id).find(({ attendeeId }) => attendeeId === me);
  await button(page, 'Unmute').click();
  await button(page, 'Start Camera').click();
  await expect.poll(() => others()?.video).toBeTruthy();

  allow(visit, { 'Start Camera': false, 'Unmute Themselves': false });
  await expect(button(page, 'Unmute')).toBeDisabled();
  await expect(button(page, 'Start Camera')).toBeDisabled();
  await expect.poll(() => others()?.muted).toBe(true);
  await expect.poll(() => others()?.video).toBeFalsy();
  // It isn't enough that the picture is no longer sent: the camera itself has to stop.
  await expect.poll(() => runningDevices(page)).not.toContain('fake_device_0');
  await look(page, 'visit-withdrawn');

  // Getting the permission back turns nothing on. The buttons still read 'Unmute' and 'Start
  // Camera', and the patient has to press them.
  allow(visit, { 'Start Camera': true, 'Unmute Themselves': true });
  await button(page, 'Unmute').click();
  await button(page, 'Start Camera').click();
  await expect.poll(() => others()?.video).toBeTruthy();
  expect(others()?.muted).toBe(false);

  putIntoSpotlight(visit, me);
  await expect(page.getByText('You’re in the spotlight')).toBeVisible();
  await expect(page.locator('kpt-spotlight-mode video')).toBeVisible();
  await look(page, 'visit-spotlight');
  putIntoSpotlight(visit, visit.participants[0].attendeeId);
  await expect(page.getByText('Your provider shows everyone the same picture.')).toBeVisible();
  // Without an id the spotlight ends, and the patient is back in the speaker view.
  putIntoSpotlight(visit);
  await expect(page.getByText('Your provider shows everyone the same picture.')).toBeHidden();
  await expect(page.locator('kpt-speaker-mode video')).toBeVisible();

  await button(page, 'More options').click();
  await button(page, 'Participants').click();
  await expect(page.getByText('Maya (you)')).toBeVisible();
  await look(page, 'visit-participants');
  await closeSheet(page);
  await leave(page);
});

test('chooses another microphone; one that doesn’t start leaves the old one in use', async ({ page, practice }) => {
  const isOn = { enableForEveryone: true, clientRids: [] };
  practice.featureFlags['TelehealthFeatureFlag'] = { enableChatButtonRelocation: isOn, enableAudioButton: isOn };
  await watchDevices(page);
  await goIn(page);
  await button(page, 'Unmute').click();
  const choose = async (name: string) => {
    await button(page, 'Audio').click();
    await page.getByRole('button', { name }).click();
    await expect(page.getByRole('heading', { name: 'Choose a microphone' })).toBeHidden();
  };
  const notice = page.locator('kpt-microphone-notice');
  await expect(notice).toHaveText('');

  await choose('Fake Audio Input 1');
  await expect(notice).toContainText('Fake Audio Input 1');
  await look(page, 'visit-microphone-notice');
  await expect.poll(() => runningDevices(page)).toEqual(['Fake Audio Input 1']);
  // The notice empties by itself, without a tap. This also makes sure that the text expected after
  // the next choice is a new one.
  await expect(notice).toHaveText('');

  await page.evaluate(() => {
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = () => {
      // Puts the real function back before failing, so just one attempt is refused. The app's next
      // call, with which it can return to the old microphone, works again.
      mediaDevices.getUserMedia = open;
      return Promise.reject(new DOMException('', 'NotReadableError'));
    };
  });
  await choose('Fake Audio Input 2');
  // The notice names the microphone in use, not the one just chosen: 'Fake Audio Input 2' failed,
  // so it says 1 again.
  await expect(notice).toContainText('Fake Audio Input 1');
  await expect.poll(() => runningDevices(page)).toEqual(['Fake Audio Input 1']);
  await expect(button(page, 'Mute')).toBeVisible();
  await button(page, 'Audio').click();
  await expect(page.getByRole('button', { name: 'Fake Audio Input 1 In use' })).toBeVisible();
  await look(page, 'visit-microphones');
  await closeSheet(page);
  await leave(page);
});

test('on a narrow phone no control’s word runs into the next', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 568 });
  await goIn(page);
  const words = page.locator('ion-footer .control');
  await expect(words).toHaveText(['Leave', 'Unmute', 'Camera', 'Chat', 'More']);
  // Content wider than its box has a `scrollWidth` above its `clientWidth`. The check of the five
  // words before it makes sure that there is something to measure.
  const tooWide = await words.evaluateAll((all) => all.filter((one) => one.scrollWidth > one.clientWidth).length);
  expect(tooWide).toBe(0);
});

test('a sheet keeps its look until it is gone, even where the visit’s page goes first', async ({ page }) => {
  // With motion allowed the sheet can take some frames to go, and those are the frames the test
  // wants to see.
  await page.emulateMedia({ reducedMotion: 'no-preference' });
  await goIn(page);
  await button(page, 'More options').click();
  await expect(button(page, 'Participants')).toBeVisible();
  // A handle stays with this very element, even while it is being removed. A locator would search
  // the page again each time.
  const sheet = await page.waitForSelector('ion-modal.show-modal');
  // Not awaited here, so it goes on watching in the page while the test leaves the visit. It notes
  // the background once per frame until the element is out of the document; the set keeps each
  // color once, so a single entry at the end means that it never changed.
  const colors = sheet.evaluate(async (element) => {
    const seen = new Set<string>();
    while (element.isConnected) {
      seen.add(getComputedStyle(element).getPropertyValue('--background'));
      await new Promise(requestAnimationFrame);
    }
    return [...seen];
  });
  await goTo(page, '/app/pages/billing');
  await button(page, 'Yes').click();
  expect(await colors).toEqual(['#222e3a']);
});
