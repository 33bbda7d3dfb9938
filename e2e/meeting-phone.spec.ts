/*
 * Checks on Android and iOS what becomes of a patient's microphone, camera and sound when the
 * phone interferes: the app is left, a call comes in, a headset goes, a permission is refused.
 * `phone` plays the native side; it reports events to the page and keeps the calls and questions
 * that reach it. Tests that look at the running devices or use `window.devices` call
 * `watchDevices` before the visit opens. The outcome is read from the buttons the patient sees,
 * from the devices that run in the page, and from what the sandbox meeting knows or hears of the
 * patient.
 */
import { existsSync } from 'node:fs';
import { peopleIn } from '../sandbox/meeting/meeting.ts';
import { mute, write } from '../sandbox/telehealth/provider.ts';
import {
  askToJoin,
  changeWhileConnecting,
  goIn,
  hearPatient,
  leave,
  letIn,
  message,
  ownPicture,
  picture,
  runningDevices,
  seeMove,
  watchDevices,
} from './in-visit.ts';
import { test } from './phone.ts';
import { button, expect } from './walk.ts';

const turnedOn = 'Your provider turned your microphone on.';

for (const system of ['android', 'ios'] as const) {
  test.describe(`on ${system}`, () => {
    test.use({ system });

    test('a visit goes on while the patient looks at something else', async ({ page, phone, practice }) => {
      const toggle = { enableForEveryone: true, clientRids: [] };
      // With this flag the microphone stays on when the app is left. The test further down that
      // doesn't set it expects the meeting to see the patient muted instead.
      practice.featureFlags['TelehealthFeatureFlag'] = { enableRunInBackground: toggle };
      await watchDevices(page);
      const visit = await goIn(page);
      const me = visit.participants[1]?.attendeeId ?? '';
      await button(page, 'Unmute').click();
      await button(page, 'Start Camera').click();
      await expect(button(page, 'Stop Camera')).toBeVisible();

      await phone.leaveApp();
      // The camera went off: nobody is seen without knowing it.
      await expect(button(page, 'Start Camera')).toBeVisible();
      await expect(button(page, 'Mute')).toBeVisible();
      mute(visit, me, true);
      await expect(button(page, 'Unmute')).toBeVisible();
      mute(visit, me, false); // the provider may do this, as the patient has left the microphone on
      await expect(button(page, 'Mute')).toBeVisible();
      await phone.returnToApp();
      await expect(picture(page)).toBeVisible();
      await expect(button(page, 'Mute')).toBeVisible();

      await leave(page);
      // The prefix matches both the start and the stop of the service, but not calls such as
      // `checkPermissions`.
      const notices = phone.calls.filter(({ name }) => name.startsWith('ForegroundService.st'));
      if (system === 'ios') expect(notices).toEqual([]);
      else {
        // The icon is handed over as a mere name, which no type check ties to a file, so the test
        // looks for the drawable itself. Without any notice the destructuring throws, and the test
        // fails as well.
        const { smallIcon } = notices[0]?.options as { smallIcon: string };
        expect(existsSync(`android/app/src/main/res/drawable/${smallIcon}.xml`)).toBe(true);
        expect(notices.at(-1)?.name).toBe('ForegroundService.stopForegroundService');
      }
    });

    test('the microphone stays on even if the practice’s settings come late, without a question in the visit', async ({
      page,
      phone,
      practice,
    }) => {
      const toggle = { enableForEveryone: true, clientRids: [] };
      practice.featureFlags['TelehealthFeatureFlag'] = { enableRunInBackground: toggle };
      // Holds back the answer with the practice's settings until the test calls `answer`, which it
      // does after the patient has asked to join and before they are let in.
      const { promise: isAnswered, resolve: answer } = Promise.withResolvers<unknown>();
      await page.route('**/TelehealthFeatureFlag', async (route) => {
        await isAnswered;
        await route.continue();
      });
      // Listens before the request can be made. The timeout is off because the response depends on
      // `answer`, further down.
      const arrival = page.waitForResponse('**/TelehealthFeatureFlag', { timeout: 0 });
      const visit = await askToJoin(page);
      answer(undefined);
      await arrival;
      await letIn(page, visit);
      await button(page, 'Unmute').click();
      await button(page, 'Start Camera').click();
      await expect(button(page, 'Stop Camera')).toBeVisible();
      if (system === 'android')
        await expect.poll(() => phone.count('ForegroundService.startForegroundService')).toBe(1);
      expect(phone.count('ForegroundService.checkPermissions')).toBe(0);

      await phone.leaveApp();
      await expect(button(page, 'Start Camera')).toBeVisible();
      await expect(button(page, 'Mute')).toBeVisible();
    });

    test('nobody can open the microphone of a phone that is put away', async ({ page, phone }) => {
      const visit = await goIn(page);
      const me = visit.participants[1]?.attendeeId ?? '';
      // Asks the sandbox anew at each call. It gives undefined when the patient isn't in the
      // meeting, so neither the check for true nor the one for false can pass because somebody is
      // missing.
      const isMuted = () => peopleIn(visit.id).find(({ attendeeId }) => attendeeId === me)?.muted;
      await button(page, 'Unmute').click();
      await expect.poll(isMuted).toBe(false);

      await phone.leaveApp();
      await expect.poll(isMuted).toBe(true);
      mute(visit, me, false);
      write(visit, 'Where are you?');
      // The message was sent after `mute`, so that has arrived, too.
      await expect(button(page, 'Chat New messages')).toBeVisible();
      // `isVisible` answers at once instead of waiting, so this proves something only because the
      // chat message has already shown that the earlier `mute` arrived.
      expect(await message(page, turnedOn).isVisible()).toBe(false);
      await phone.returnToApp();
      await expect(button(page, 'Unmute')).toBeVisible();
      expect(isMuted()).toBe(true);

      // The same call as before, now with the app in front: this time it opens the microphone, and
      // the patient is told.
      mute(visit, me, false);
      await expect(message(page, turnedOn)).toBeVisible();
      await expect.poll(isMuted).toBe(false);
    });
  });
}

test.describe('on an iPhone', () => {
  test.use({ system: 'ios' });

  test('the others go on hearing a patient who takes off a headset, however fast the phone lists the rest', async ({
    page,
    phone,
  }) => {
    await watchDevices(page);
    // Runs before the page's own scripts, so the app meets only the replacement. The first list is
    // kept and handed out again at each later call, which makes the answer immediate and leaves it
    // unchanged after the headset has gone.
    await page.addInitScript(() => {
      const list = navigator.mediaDevices.enumerateDevices.bind(navigator.mediaDevices);
      let known: MediaDeviceInfo[] | undefined;
      navigator.mediaDevices.enumerateDevices = async () => (known ??= await list());
    });
    await goIn(page);
    await button(page, 'Unmute').click();
    await phone.report('AudioSession.routeChanged', { reason: 'old-device-unavailable' });
    await page.waitForTimeout(2000); // the microphone that starts first may be replaced by silence
    // The whole list is compared: a second microphone left running would fail the test just as
    // silence would.
    expect(await runningDevices(page)).toEqual(['Fake Default Audio Input']);
  });

  test('the others hear a patient whose sound takes another route while the visit connects, and connects again', async ({
    page,
    phone,
  }) => {
    await watchDevices(page);
    await changeWhileConnecting(page, async () => {
      await phone.report('AudioSession.routeChanged', { reason: 'route-config-change' });
      await page.waitForTimeout(2000); // by then the phone has opened the microphone again
    });
  });

  test('the others hear and see the patient again after a phone call', async ({ page, phone }) => {
    await watchDevices(page);
    await goIn(page);
    await button(page, 'Unmute').click();
    await button(page, 'Start Camera').click();
    await seeMove(ownPicture(page));
    await phone.report('AudioSession.interruption', { type: 'began' });
    // The devices are lost between the two reports, as in a call, so the app has to open both
    // again once the interruption ends.
    await page.evaluate(() => {
      window.devices.take();
    });
    await phone.report('AudioSession.interruption', { type: 'ended' });
    await expect.poll(() => runningDevices(page)).toEqual(['Fake Default Audio Input', 'fake_device_0']);
    await seeMove(ownPicture(page));
    await expect(button(page, 'Mute')).toBeVisible();
    await leave(page);
  });

  test('the others soon hear the patient after a phone call in which the sound has taken another route', async ({
    page,
    phone,
  }) => {
    await watchDevices(page);
    const visit = await goIn(page);
    await button(page, 'Unmute').click();
    await hearPatient(visit);
    const opened = () => page.evaluate(() => window.devices.count());
    const setCall = async (isOn: boolean) => {
      // The function runs in the page and can't see the test's variables, so the value is passed
      // in. The page's devices change before the phone reports it, and an app that reacts at once
      // already finds the new state.
      await page.evaluate((isOn) => {
        window.devices.setCall(isOn);
      }, isOn);
      await phone.report('AudioSession.interruption', { type: isOn ? 'began' : 'ended' });
    };
    const before = await opened();
    await setCall(true);
    await page.waitForTimeout(5000);
    await phone.report('AudioSession.routeChanged', { reason: 'old-device-unavailable' });
    await page.waitForTimeout(5000);
    // Over the ten seconds of the call, with a change of route in the middle, the count may grow
    // by exactly one. An app that kept trying to open the microphone would exceed that.
    expect(await opened()).toBe(before + 1);
    await setCall(false);
    await hearPatient(visit, { timeout: 5000 });
  });

  // The number is also the switch: 2000 means a call that rings for two seconds between 'began'
  // and 'ended', while 0 leaves both reports out, so that only the lost device and the change of
  // route remain.
  for (const [losses, ringsMs] of [
    ['declined calls', 2000],
    ['lost headsets', 0],
  ] as const)
    test(`the others soon hear the patient again after each of five ${losses}`, async ({ page, phone }) => {
      await watchDevices(page);
      const visit = await goIn(page);
      await button(page, 'Unmute').click();
      await hearPatient(visit);
      for (let times = 1; times <= 5; times++) {
        if (ringsMs) await phone.report('AudioSession.interruption', { type: 'began' });
        await page.evaluate(() => {
          window.devices.take();
        });
        await page.waitForTimeout(ringsMs);
        if (ringsMs) await phone.report('AudioSession.interruption', { type: 'ended' });
        await phone.report('AudioSession.routeChanged', { reason: 'old-device-unavailable' });
        // Takes one or two seconds, on a busy machine more.
        await Promise.all([hearPatient(visit, { timeout: 5000 }), page.waitForTimeout(3000)]);
      }
    });
});

test('a patient who refuses the camera and allows it later is heard all along, and asked no more than needed', async ({
  page,
  phone,
}) => {
  await watchDevices(page);
  phone.refused.add('camera');
  // The click waits alongside `goIn`, so the hint about the refused camera can be answered
  // whenever it appears on the way in.
  const [visit] = await Promise.all([goIn(page), button(page, 'Open settings').click()]);
  await button(page, 'Unmute').click();
  await hearPatient(visit);
  for (const headset of ['Fake Audio Input 2', undefined]) {
    await page.evaluate((label) => {
      window.devices.unplug(label);
    }, headset);
    await page.waitForTimeout(3000); // Android's changes are noticed each second
    await hearPatient(visit);
  }
  // The visit finds out once more what is allowed.
  expect(phone.questions).toEqual(['microphone', 'camera', 'camera']);

  phone.refused.delete('camera');
  await button(page, 'Start Camera').click();
  await seeMove(ownPicture(page));
  await expect(button(page, 'Mute')).toBeVisible();
  await hearPatient(visit);
  // Turning the camera on adds one question to the three before. The changes of headset have added
  // none.
  expect(phone.questions).toHaveLength(4);
});

test('a chat message opens other sites outside the app, but no file that lies on the phone', async ({
  page,
  address,
}) => {
  const other = 'https://www.example.com/';
  // The first link lies under the path by which Capacitor serves the device's files, at the app's
  // own address. It is clicked first, so a tab opened by it would stand in `opened` ahead of the
  // other site.
  const links = [`${address}/_capacitor_file_/data/ZUNA/Form.html`, other];
  // Set on the context because a new tab is a page of its own, which a route on `page` wouldn't
  // cover. The empty answer keeps the test off the network.
  await page.context().route(other, (route) => route.fulfill());
  const opened: string[] = [];
  page.on('popup', (tab) => opened.push(tab.url()));
  const visit = await goIn(page);
  write(visit, links.map((link) => `<a href="${link}">${link}</a>`).join('<br>'));
  await button(page, 'Chat New messages').click();
  for (const link of links) await page.getByRole('log').getByRole('link', { name: link, exact: true }).click();
  await expect.poll(() => opened).toEqual([other]);
});
