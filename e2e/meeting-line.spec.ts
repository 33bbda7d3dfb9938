import { setReachable } from '../sandbox/meeting/meeting.ts';
import { control, goIn, home, message, picture } from './in-visit.ts';
import { expect, look, test } from './walk.ts';

const reconnecting = 'We’re getting you back to your provider.';

test('the practice’s services break, the line drops for ten seconds, and the picture comes back', async ({
  page,
  practice,
}) => {
  await goIn(page);
  practice.maintenance = { message: '', windowStart: '', windowEnd: '' };
  await page.waitForResponse((response) => response.status() === 503); // nobody took the visit's log
  practice.maintenance = null;
  setReachable(false);
  await expect(message(page, reconnecting)).toBeVisible();
  await expect(control(page, 'Unmute')).toBeDisabled();
  await look(page, 'visit-reconnecting');
  await page.waitForTimeout(10_000);
  setReachable(true);
  await expect(message(page, reconnecting)).toBeHidden();
  await expect(control(page, 'Unmute')).toBeEnabled();
  const played = () => picture(page).evaluate((video: HTMLVideoElement) => video.currentTime);
  const before = await played();
  await expect.poll(played).toBeGreaterThan(before);
  await control(page, 'Unmute').click(); // nothing lies over it
});

test('the line drops for good: the patient is out, and still signed in', async ({ page }) => {
  await page.clock.install();
  await goIn(page);
  setReachable(false);
  await expect(message(page, reconnecting)).toBeVisible();
  await page.clock.fastForward('00:40'); // the meeting is given up after half a minute
  await expect(message(page, 'We lost the connection')).toBeVisible();
  await look(page, 'visit-connection-lost');
  await expect(home(page)).toBeVisible();
});
