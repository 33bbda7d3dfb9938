import { existsSync } from 'node:fs';
import { control, goIn, leave, picture, watchDevices } from './in-visit.ts';
import { test } from './phone.ts';
import { expect } from './walk.ts';

for (const system of ['android', 'ios'] as const) {
  test.describe(`on ${system}`, () => {
    test.use({ system });

    test('a visit goes on while the patient looks at something else', async ({ page, phone, practice }) => {
      const toggle = { enableForEveryone: true, clientRids: [] };
      practice.featureFlags['TelehealthFeatureFlag'] = { enableRunInBackground: toggle };
      const lookElsewhere = async (isAway: boolean) => {
        await phone.report('App.appStateChange', { isActive: !isAway });
        await page.evaluate((event) => document.dispatchEvent(new Event(event)), isAway ? 'pause' : 'resume');
      };
      await watchDevices(page);
      await goIn(page);
      await control(page, 'Unmute').click();
      await control(page, 'Start Camera').click();
      await expect(control(page, 'Stop Camera')).toBeVisible();

      await lookElsewhere(true);
      await expect(control(page, 'Start Camera')).toBeVisible(); // nobody is seen without knowing it
      await expect(control(page, 'Mute')).toBeVisible();
      await lookElsewhere(false);
      await expect(picture(page)).toBeVisible();
      await expect(control(page, 'Mute')).toBeVisible();

      await leave(page);
      const notices = phone.calls.filter(({ name }) => name.startsWith('ForegroundService.st'));
      if (system === 'ios') expect(notices).toEqual([]);
      else {
        const { smallIcon } = notices[0]?.options as { smallIcon: string };
        expect(existsSync(`android/app/src/main/res/drawable/${smallIcon}.xml`)).toBe(true);
        expect(notices.at(-1)?.name).toBe('ForegroundService.stopForegroundService');
      }
    });
  });
}
