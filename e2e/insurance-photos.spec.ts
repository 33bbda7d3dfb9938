import type { Page } from '@playwright/test';
import { readFile, writeFile } from 'node:fs/promises';
import type { state } from '../sandbox/state.ts';
import { beginQuestions, button, expect, goTo, look, test } from './walk.ts';

const heading = (page: Page, name: string) => page.getByRole('heading', { name });
const tile = (page: Page, side: string) => page.getByRole('button', { name: `Main insurance, ${side} of card` });
const shutter = (page: Page) => page.locator('.shutter');

declare const tracks: MediaStreamTrack[];
const isCameraOn = (page: Page) => page.evaluate(() => tracks.some(({ readyState }) => readyState === 'live'));

/** Lars begins with the insurance of his daughter Mia. */
async function begin(page: Page): Promise<void> {
  await page.addInitScript(() => {
    Object.assign(globalThis, { tracks: [] });
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = async (constraints) => {
      const stream = await open(constraints);
      tracks.push(...stream.getTracks());
      return stream;
    };
  });
  await beginQuestions(page);
  await page.getByRole('button', { name: 'Insurance company' }).click();
  await page.getByText('Harbor Mutual').click();
  await page.getByLabel('Member ID').fill('HM 204');
}

async function photograph(page: Page): Promise<void> {
  await expect(shutter(page)).toBeEnabled();
  await shutter(page).dblclick();
  await expect(heading(page, 'Use this photo?')).toBeVisible();
}

function drawPicture(page: Page): Promise<Buffer> {
  return page
    .evaluate(() => {
      const [width, height] = [1600, 1200];
      const canvas = Object.assign(document.createElement('canvas'), { width, height });
      const context = canvas.getContext('2d');
      const colors = ['#2e6b60', '#c49a6c', '#f4f8fa', '#8899aa'];
      for (let at = 0; context && at < 4000; at += 1) {
        context.fillStyle = colors[at % 4] ?? '';
        context.fillRect((at * 7919) % width, (at * 104729) % height, width / 20, height / 20);
      }
      return canvas.toDataURL('image/jpeg').split(',')[1] ?? '';
    })
    .then((picture) => Buffer.from(picture, 'base64'));
}

/** Chooses a file for the front of the card; without one, closes the chooser again. */
async function choose(page: Page, content?: Buffer, name = 'card.jpg'): Promise<void> {
  const file = test.info().outputPath(name); // a file, since large contents take seconds to hand over
  if (content) await writeFile(file, content);
  await tile(page, 'Front').click();
  const choosing = page.waitForEvent('filechooser');
  await button(page, 'Upload photo').click();
  const chooser = await choosing;
  if (content) await chooser.setFiles(file);
  else await chooser.element().dispatchEvent('cancel');
}

const photosOfMia = ({ cardPhotos }: typeof state) =>
  cardPhotos.filter(({ patientUid }) => patientUid === 'patient-1012');
const sidesOf = (practice: typeof state) => photosOfMia(practice).map(({ id, side }) => [side, id]);

test.slow();

test('both sides of a card are photographed, and the practice has each on its side', async ({ page, practice }) => {
  await begin(page);
  await tile(page, 'Front').click();
  await look(page, 'card-actions');
  await button(page, 'Take photo').click();
  await photograph(page);
  await button(page, 'Retake').click();
  await photograph(page);
  await look(page, 'card-review');

  await page.route('**/upload', (route) => route.fulfill({ status: 500 }), { times: 1 });
  await button(page, 'Next').click();
  await expect(page.getByText('We couldn’t send the photo')).toBeVisible();
  await button(page, 'Next').dblclick();
  await expect(heading(page, 'Photograph the back of your main card')).toBeVisible();
  await expect(page.locator('ion-toast')).toHaveCount(0);
  await expect(shutter(page)).toBeEnabled();
  await look(page, 'card-camera');
  await photograph(page);
  await button(page, 'Done').dblclick();

  await expect(tile(page, 'Back').locator('img')).toBeVisible();
  await page.goBack();
  await expect(tile(page, 'Back').locator('img')).toBeVisible();
  await expect(page.getByLabel('Member ID')).toHaveValue('HM 204');
  expect(await isCameraOn(page)).toBe(false);
  await button(page, 'Next').click();
  await expect
    .poll(() => practice.patients['patient-1012']?.insurances)
    .toContainEqual(
      expect.objectContaining({
        insuranceMemberId: 'HM 204',
        frontPhotoId: photosOfMia(practice)[0]?.id,
        backPhotoId: photosOfMia(practice)[1]?.id,
      }),
    );
  expect(sidesOf(practice).map(([side]) => side)).toEqual(['Front', 'Back']);
});

test('“My account” keeps photos that were just saved, though the practice hears late of it', async ({
  page,
  practice,
}) => {
  Object.assign(practice.billing, { 'patient-1012': practice.billing['patient-1001'] }); // no question about a card
  Object.assign(practice, { areCopiesLate: true, copyLagsMs: [50_000] });
  await begin(page);
  await tile(page, 'Front').click();
  await button(page, 'Take photo').click();
  for (const next of ['Next', 'Done']) {
    await photograph(page);
    await button(page, next).click();
  }
  await button(page, 'Next').click();
  await expect(page).toHaveURL(/dashboard$/);
  await goTo(page, '/app/pages/my-account');
  await page.getByRole('button', { name: 'Insurance' }).click();
  await expect(page.getByLabel('Member ID')).toHaveValue('HM 204');
  await expect(tile(page, 'Back').locator('img')).toBeVisible();
  expect(sidesOf(practice).map(([side]) => side)).toEqual(['Front', 'Back']);
});

test('a picture that an iPhone took is turned, cropped and sent; it can be looked at and deleted', async ({
  page,
  practice,
}) => {
  await begin(page);
  await page.route(/worker-.*\.js/, (route) => route.fulfill({ status: 404 }), { times: 1 }); // gone with a new release
  await choose(page, await readFile('sandbox/files/card.heic'), 'IMG_0001.HEIC');
  await expect(page.getByText('This part couldn’t be loaded')).toBeVisible();
  await button(page, 'Not now').click();
  await choose(page, await readFile('sandbox/files/card.heic'), 'IMG_0001.HEIC');
  await expect(page.locator('.picture img')).toBeVisible({ timeout: 30_000 }); // a busy machine takes long to decode it
  await look(page, 'card-chosen');
  await button(page, 'Next').click();
  await expect(heading(page, 'Show only the card')).toBeVisible();
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await button(page, 'Rotate').dblclick();
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await look(page, 'card-crop');
  const frame = page.getByRole('group', { name: 'Frame around the card' });
  const before = await frame.boundingBox();
  await frame.press('ArrowDown');
  await expect.poll(async () => (await frame.boundingBox())?.y).toBeGreaterThan(before?.y ?? Infinity);
  await button(page, 'Next').click();
  await expect(heading(page, 'Use this photo?')).toBeVisible();
  await page.route('**/upload', (route) => route.abort(), { times: 1 });
  await button(page, 'Next').click();
  await expect(page.getByText('We couldn’t send the photo')).toBeVisible();
  await button(page, 'Next').dblclick();
  await expect(heading(page, 'Add the back of the card, too?')).toBeVisible();
  await look(page, 'card-other-side');
  await button(page, 'Skip for now').click();
  expect(photosOfMia(practice)).toHaveLength(1);

  await tile(page, 'Front').click();
  await button(page, 'View').click();
  await expect(page.locator('.picture img')).toBeVisible();
  await look(page, 'card-view');
  await button(page, 'Done').click();
  await tile(page, 'Front').click();
  await button(page, 'Delete').click();
  await expect(page.locator('ion-button.ion-color-danger')).toHaveText('Yes');
  await look(page, 'card-delete');
  await button(page, 'Yes').click();
  await expect(tile(page, 'Front')).toHaveAccessibleName(/add photo$/);
  await expect(page.getByLabel('Member ID')).toHaveValue('HM 204');
});

test('a new photo of an insurance that otherwise stays the same is saved only after a question', async ({
  page,
  practice,
}) => {
  practice.featureFlags['PatientPortalFeatureFlag'] = {
    useNewInsurancePhotosSaveLogic: { enableForEveryone: true, clientRids: [] },
  };
  const stored = { insuranceName: 'Harbor Mutual', frontPhotoId: 'front', backPhotoId: 'back' };
  const patient = Object.assign(practice.patients['patient-1012'] ?? {}, { insurances: [stored] });
  await beginQuestions(page);
  await tile(page, 'Front').click();
  await button(page, 'Take photo').click();
  await photograph(page);
  await button(page, 'Done').click();
  await expect(tile(page, 'Front').locator('img')).toBeVisible();

  await button(page, 'Next').click();
  await look(page, 'card-new-photo');
  await button(page, 'Check again').click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  expect(patient.insurances).toEqual([stored]);
  await button(page, 'Next').click();
  await button(page, 'Confirm').click();
  await expect(heading(page, 'Next: a card on file')).toBeVisible();
  expect(patient.insurances).toMatchObject([{ ...stored, frontPhotoId: photosOfMia(practice)[0]?.id }]);
});

test('a photo or camera that can’t be used leads back to the form, which says why', async ({ page }) => {
  await begin(page);
  await choose(page);
  const picture = await drawPicture(page);
  for (const [content, name, words] of [
    [picture, 'card.gif', 'We can’t use this kind of file'],
    [Buffer.alloc(10_240), 'card.jpg', 'This photo is too small'],
    [Buffer.alloc(10_241), 'card.jpg', 'We couldn’t open this photo'],
    [Buffer.alloc(10_485_760), 'card.jpg', 'This photo is too large'],
  ] as const) {
    await choose(page, content, name);
    await expect(page.getByText(words)).toBeVisible();
  }
  await choose(page, Buffer.concat([picture, Buffer.alloc(10_485_759 - picture.length)])); // one byte below the limit
  await expect(page.locator('.picture img')).toBeVisible();
  await button(page, 'Cancel').click();
  await choose(page, picture.subarray(0, picture.length / 2)); // broken: only its upper half shows
  await button(page, 'Next').click();
  await expect(page.getByText('We couldn’t prepare this photo')).toBeVisible();
  await button(page, 'Cancel').click();

  await page.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('', 'NotAllowedError'));
  });
  await tile(page, 'Front').click();
  await button(page, 'Take photo').click();
  await expect(page.getByText('We can’t use your camera')).toBeVisible();
  await button(page, 'Cancel').click();
  await expect(page.getByLabel('Member ID')).toHaveValue('HM 204');
});
