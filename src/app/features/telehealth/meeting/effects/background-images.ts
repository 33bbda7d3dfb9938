/*
 * Builds the list of background pictures that a patient can choose from, and fetches the chosen
 * one. The list is made once, when the module loads, and holds only addresses; nothing is
 * downloaded until `loadBackgroundImages` is called with one of its entries.
 */
import { appEnvironment } from '../../../../core/config/environment';
import { readBlobAsDataUrl } from '../../../../shared/documents/read-blob-as-data-url';
import { defaultMeetingConfiguration } from '../../visits/meeting-configuration';
import type { BackgroundImage } from '../../visits/telehealth-state';

/** Folders of the background images, by height in pixels. */
const folders: Readonly<Record<number, string>> = { 540: '540p', 360: '360p', 240: '240p' };
const thumbs = 'thumbs';
/**
 * Chosen once from the default video height: 540 gives `540p`, while a height without a folder
 * falls back to the small thumbs.
 */
const pictures = folders[defaultMeetingConfiguration().defaultIdealVideoQuality.height] ?? thumbs;

const addressOf = (folder: string, fileName: string) =>
  new URL(`${appEnvironment.STATIC_ASSETS_URL}/telehealth-backgrounds/${folder}/${fileName}`).href;

export const defaultBackgrounds: readonly BackgroundImage[] = [
  'Backyard',
  'Beach',
  'Books',
  'Cubbies',
  'Jungle',
  'Living Room',
  'Loft',
  'Office 1',
  'Office 2',
  'Skyline',
  'Space',
  'Studio',
].map((name) => {
  // Replaces the first space only, so a name may hold one at most: `Living Room` becomes
  // `Living_Room.jpg`.
  const fileName = `${name.replace(' ', '_')}.jpg`;
  return {
    name,
    fileName,
    thumbPath: addressOf(thumbs, fileName),
    path: addressOf(pictures, fileName),
    portraitPath: addressOf(pictures, `portrait/${fileName}`),
  };
});

/** The landscape and the portrait image, as data URLs. Fails unless both load. */
export async function loadBackgroundImages({ path, portraitPath }: BackgroundImage) {
  const [base64, portraitBase64] = await Promise.all([fetchPicture(path), fetchPicture(portraitPath)]);
  return { base64, portraitBase64 };
}

/** Sends no token: the images are public. */
async function fetchPicture(address: string): Promise<string> {
  const answer = await fetch(address);
  // `fetch` resolves even for a 404, whose body would otherwise be kept as a picture.
  if (!answer.ok) throw new Error(`${address} answered ${String(answer.status)}`);
  return readBlobAsDataUrl(await answer.blob());
}
