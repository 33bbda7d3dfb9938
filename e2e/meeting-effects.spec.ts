/*
 * Judges the patient's background effect by the colour of their own picture. The first test
 * answers requests to the vendor with the small scripts in `effects`, so that a single pixel tells
 * whether the room is hidden, and switches between blur and background. The second leaves those
 * requests hanging and expects the visit to go on with a notice. Both store the choice before the
 * visit starts, since it has to count from the first picture on.
 */
import type { Page } from '@playwright/test';
import { startVisit } from '../sandbox/telehealth/visits.ts';
import { leave, letIn, maya, runningDevices, swipe, watchDevices } from './in-visit.ts';
import { button, expect, look, signIn, test } from './walk.ts';

const vendor = 'https://static.sdkassets.chime.aws/**';

/** Stands in for the vendor's scripts: a blur paints everything blue, a new background covers the whole picture. */
const effects = {
  'worker.js': `onmessage = ({ data: { msg, payload } }) =>
    postMessage({ msg: msg.replace('Request', 'Response'), payload: msg.startsWith('Build') ? 2 : { output: payload } });`,
  'fxlib.js': `globalThis.constructRenderer = (width, height, config, canvas) => {
    const context = canvas.getContext('2d');
    let isBlurred, picture;
    return {
      configure: (width, height, config) => {
        Object.assign(canvas, { width, height });
        isBlurred = config.backgroundBlur.isEnabled;
      },
      setBackgroundReplacementCanvas: (background) => (picture = background),
      render: () => {
        context.fillStyle = 'blue';
        if (isBlurred) context.fillRect(0, 0, canvas.width, canvas.height);
        else context.drawImage(picture, 0, 0, canvas.width, canvas.height);
      },
    };
  };`,
};

async function answerForVendor(page: Page): Promise<void> {
  // The name is the last part of the path, without the query: `/a/b/worker.js?x=1` gives
  // `worker.js`. A file without an entry in `effects` is aborted, so no request gets through to
  // the vendor.
  await page.route(vendor, (route) => {
    const name = new URL(route.request().url()).pathname.split('/').at(-1) ?? '';
    const body = effects[name as keyof typeof effects];
    // The page loads these files from another origin and may read them only with this header.
    const headers = { 'Access-Control-Allow-Origin': '*' };
    return body ? route.fulfill({ body, headers, contentType: 'text/javascript' }) : route.abort();
  });
}

/**
 * Storage belongs to an origin, so the app's page must be open already; both tests wait for the
 * welcome first. The key contains a user's number and therefore sets the choice for Maya alone.
 */
async function chooseBefore(page: Page, backgroundEffect: object): Promise<void> {
  await page.evaluate((value) => {
    localStorage.setItem('tarnel/tarnel_db/user_1001_background-effect', value);
  }, JSON.stringify(backgroundEffect));
}

/**
 * Red, green, blue and alpha of an opaque blue pixel, joined the way `ownColor` does it.
 */
const blurred = '0,0,255,255';
/** The colour in the middle of the patient's own picture. */
const ownColor = (page: Page) =>
  page.locator('kpt-single-view.self video').evaluate((video) => {
    const canvas = new OffscreenCanvas(1, 1).getContext('2d');
    // Shrinks the whole picture to one pixel. A picture that is blue all over stays exactly blue.
    canvas?.drawImage(video as HTMLVideoElement, 0, 0, 1, 1);
    return [...(canvas?.getImageData(0, 0, 1, 1).data ?? [])].join();
  });

test('hides the room from the first picture on', async ({ page }) => {
  await watchDevices(page);
  await answerForVendor(page);
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
  await chooseBefore(page, { effectType: 'Blur' });
  const visit = startVisit(maya);
  await button(page, 'Join now').click();
  await letIn(page, visit);
  await button(page, 'Start Camera').click();
  await expect(page.locator('kpt-single-view.self video')).toBeVisible();
  await expect.poll(() => ownColor(page)).toBe(blurred);

  await button(page, 'More options').click();
  await page.getByRole('button', { name: 'Your background' }).click();
  await button(page, 'Beach').click();
  await expect.poll(() => ownColor(page)).not.toBe(blurred);
  await look(page, 'visit-background');
  await button(page, 'Studio').scrollIntoViewIfNeeded();
  await swipe(page, ...[450, 500, 550, 600, 650, 700, 750, 800].map((y) => ({ x: 100, y }))); // scrolls back up
  await button(page, 'Blur').click();
  await expect.poll(() => ownColor(page)).toBe(blurred);
  await page.touchscreen.tap(20, 20); // closes the sheet
  await expect(button(page, 'Blur')).toBeHidden();
  await button(page, 'Stop Camera').click();
  // Only the microphone is left: the camera behind the painted picture has to be closed as well.
  await expect.poll(() => runningDevices(page)).toHaveLength(1);
  await leave(page);
});

test('waits for no vendor, and says when the room shows', async ({ page, practice }) => {
  // Noise suppression is on as well, so that sound and picture both have to do without the vendor.
  practice.featureFlags['TelehealthFeatureFlag'] = { useNoiseSuppression: { enableForEveryone: true, clientRids: [] } };
  await watchDevices(page);
  // This promise never settles, so the requests neither succeed nor fail. An app that waited for
  // them would wait forever.
  await page.route(vendor, () => new Promise(() => undefined));
  await signIn(page, 'maya');
  await expect(page.getByRole('heading', { name: 'Welcome, Maya' })).toBeVisible();
  await chooseBefore(page, { effectType: 'Blur' });
  const visit = startVisit(maya);
  await button(page, 'Join now').click();
  await letIn(page, visit);
  await button(page, 'Unmute').click();
  expect(await runningDevices(page)).toHaveLength(1);
  await button(page, 'Start Camera').click();
  await expect(page.getByText('Others can see your room.')).toBeVisible();
  await expect(page.locator('kpt-single-view.self video')).toBeVisible();
  // Leaves time for a second notice to turn up; there must still be just one.
  await page.waitForTimeout(1000);
  await expect(page.locator('ion-toast')).toHaveCount(1);
  await look(page, 'visit-room-shows');
  await leave(page);
});
