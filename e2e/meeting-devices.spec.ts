/*
 * Plays through what can happen to a camera and a microphone around a visit: refused, in use,
 * missing, plugged in, pulled out, or still waiting for permission. `watchDevices` prepares the
 * page before the visit, and the tests then use `window.devices` to make devices fail or
 * disappear. `runningDevices` reads back what is open, so a device that was left on, or taken
 * twice, shows up in the count.
 */
import { chromium } from '@playwright/test';
import { limits } from '../sandbox/meeting/meeting.ts';
import {
  changeWhileConnecting,
  goIn,
  hearPatient,
  home,
  ownPicture,
  picture,
  runningDevices,
  seeMove,
  watchDevices,
} from './in-visit.ts';
import { button, expect, look, test } from './walk.ts';

test.beforeEach(({ page }) => watchDevices(page));

test('the camera is refused, then used by another app, then free, and can be tested in a tab of its own', async ({
  page,
}) => {
  await goIn(page);
  for (const [failure, advice] of [
    ['NotAllowedError', 'Allow the app to use it in your phone’s settings'],
    ['NotReadableError', 'Close other apps that may be using it'],
  ] as const) {
    await page.evaluate((name) => {
      window.devices.fail('video', name);
    }, failure);
    await button(page, 'Start Camera').click();
    await expect(page.getByText(advice)).toBeVisible();
    // The next round and the start that finally works tap this same button, so a failure mustn't
    // leave it disabled.
    await expect(button(page, 'Start Camera')).toBeEnabled();
  }
  await look(page, 'visit-camera-in-use');
  await expect(picture(page)).toBeVisible();

  // Without the name of an error, the camera works again.
  await page.evaluate(() => {
    window.devices.fail('video');
  });
  await button(page, 'Start Camera').click();
  await expect(button(page, 'Stop Camera')).toBeVisible();
  // One microphone and one camera: the two failed attempts must have left nothing else open.
  await expect.poll(() => runningDevices(page)).toHaveLength(2);

  // Starts to listen before the tap that opens the tab, or the event could go by unheard.
  const tab = page.context().waitForEvent('page');
  await button(page, 'More options').click();
  await button(page, 'Test microphone and camera').click();
  await expect((await tab).getByText('Both work.')).toBeVisible();
});

for (const [asked, hasCamera] of [
  ['microphone and camera', true],
  ['the microphone of a computer without a camera', false],
] as const)
  test(`gets in while the browser still asks about ${asked}, and takes part once it has its answer`, async ({
    page,
  }) => {
    // The browser names no device before that.
    await page.addInitScript((hasCamera) => {
      // Keeps the browser's own functions, bound to their object, because both are replaced below
      // and can't be called without it.
      const { mediaDevices } = navigator;
      const open = mediaDevices.getUserMedia.bind(mediaDevices);
      const list = mediaDevices.enumerateDevices.bind(mediaDevices);
      let isAllowed = false;
      // One promise serves every opening: those made before the `allow` event wait for it, later
      // ones go through at once.
      const answer = new Promise((resolve) => {
        document.addEventListener('allow', resolve);
      });
      mediaDevices.getUserMedia = async (constraints) => {
        // A missing camera is reported without waiting for the answer, and also when sound is
        // wanted along with it. Only a request for the microphone alone can succeed then.
        if (constraints?.video && !hasCamera) throw new DOMException('', 'NotFoundError');
        await answer;
        isAllowed = true;
        return open(constraints);
      };
      mediaDevices.enumerateDevices = async () =>
        (await list()).map((device) => {
          const { kind, groupId } = device;
          return isAllowed ? device : { kind, groupId, deviceId: '', label: '', toJSON: () => null };
        });
    }, hasCamera);
    const visit = await goIn(page);
    // `goIn` has returned by now, so the patient was in the visit before the browser had its
    // answer.
    await page.evaluate(() => document.dispatchEvent(new Event('allow')));
    await button(page, 'Unmute').click();
    await hearPatient(visit);
    if (!hasCamera) return;
    await button(page, 'Start Camera').click();
    await seeMove(ownPicture(page));
  });

test('is silent and sees their own picture move, as before two quick taps on each button', async ({ page }) => {
  await goIn(page);
  await button(page, 'Unmute').tap();
  await button(page, 'Mute').tap();
  await expect(button(page, 'Unmute')).toBeVisible();
  await button(page, 'Start Camera').click();
  await seeMove(ownPicture(page));
  // The pattern fits both labels, as the first of the two clicks may already change the button.
  // Two clicks end where they began, with the camera on.
  await page.getByRole('button', { name: /^(Stop|Start) Camera$/ }).dblclick();
  await expect(button(page, 'Stop Camera')).toBeVisible();
  await seeMove(ownPicture(page));

  await button(page, 'Stop Camera').click();
  await expect.poll(() => runningDevices(page)).toHaveLength(1);
  limits.cameras = 1; // the provider's
  const opened = () => page.evaluate(() => window.devices.count());
  const before = await opened();
  await button(page, 'Start Camera').click();
  // One device was running and the button read "Start Camera" before the tap, too. Only the higher
  // count of openings shows that the camera was tried, so that the checks below mean it was given
  // back.
  await expect.poll(opened).toBeGreaterThan(before);
  await expect(button(page, 'Start Camera')).toBeVisible();
  await expect.poll(() => runningDevices(page)).toHaveLength(1);
});

test('without a microphone the others are heard and seen; one that is plugged in is taken', async ({ page }) => {
  await page.addInitScript(() => {
    window.devices.unplug('Input');
  });
  await goIn(page);
  await expect(page.getByText('Nobody can hear you yet')).toBeVisible();
  await look(page, 'visit-no-microphone');
  await page.evaluate(() => {
    window.devices.unplug();
  });
  await button(page, 'Unmute').click();
  await expect(button(page, 'Mute')).toBeVisible();
  await expect.poll(() => runningDevices(page)).toEqual(['Fake Default Audio Input']);
});

test('hears the provider from the first tap on, where a browser plays nothing before it', async ({
  address,
  launchOptions,
  viewport,
}) => {
  // Keeps Safari's rule, of which the last argument counts: the project for visits has lifted it.
  const args = [...(launchOptions.args ?? []), '--autoplay-policy=user-gesture-required'];
  const browser = await chromium.launch({ ...launchOptions, args });
  const page = await browser.newPage({ baseURL: address, viewport });
  // The hook above prepares only the fixture's page; this one belongs to a browser of its own,
  // because the rule for playing sound is set at launch.
  await watchDevices(page);
  await page.addInitScript(() => {
    window.devices.fail('audio', 'NotAllowedError');
  });
  await goIn(page);
  const playedSeconds = () => page.locator('audio').evaluate((sound: HTMLAudioElement) => sound.currentTime);
  // Gives the sound time to start by mistake; an immediate look would find 0 in any case.
  await page.waitForTimeout(1000);
  expect(await playedSeconds()).toBe(0);
  await picture(page).click();
  await expect.poll(playedSeconds).toBeGreaterThan(0.5);
  await browser.close();
});

test('a headset is plugged in and pulled out while the patient speaks', async ({ page }) => {
  const headset = 'Fake Audio Input 2';
  const microphones = () => runningDevices(page);
  const unplug = (text?: string) =>
    page.evaluate((label) => {
      window.devices.unplug(label);
    }, text);
  await page.addInitScript((label) => {
    window.devices.unplug(label);
  }, headset);
  await goIn(page);
  await button(page, 'Unmute').click();
  await expect.poll(microphones).toEqual(['Fake Default Audio Input']);
  // Without a label nothing is left out any more, so this plugs the headset in. The call with the
  // label pulls it out again.
  await unplug();
  await expect.poll(microphones).toEqual([headset]);
  await unplug(headset);
  await expect.poll(microphones).toEqual(['Fake Default Audio Input']);
  await expect(button(page, 'Mute')).toBeVisible();

  await button(page, 'Leave').click();
  await button(page, 'Yes').click();
  await expect(home(page)).toBeVisible();
  expect(await microphones()).toEqual([]);
});

test('is heard though the microphone is pulled out while the visit connects, and while it connects again', async ({
  page,
}) => {
  // Returns a function, so that `changeWhileConnecting` decides when each change happens. A change
  // is over only when the next microphone runs, and runs alone.
  const replace = (microphone: string, next: string) => async () => {
    await page.evaluate((label) => {
      window.devices.unplug(label);
    }, microphone);
    await expect.poll(() => runningDevices(page)).toEqual([next]);
  };
  const [one, other] = ['Fake Default Audio Input', 'Fake Audio Input 1'];
  // The second change pulls out `other` and expects `one` back: a new label takes the place of the
  // former one instead of adding to it.
  await changeWhileConnecting(page, replace(one, other), replace(other, one));
});
