import { readBlobAsDataUrl } from '../documents/read-blob-as-data-url';

/** In bytes: a multiple of three, so that base 64 adds padding only to the last piece. */
const pieceSize = 3 * 2 ** 18;

/** Reads piece by piece: turning megabytes into text at once would freeze the app. */
export async function readAsBase64(blob: Blob): Promise<string> {
  let text = '';
  for (let start = 0; start < blob.size; start += pieceSize) {
    const dataUrl = await readBlobAsDataUrl(blob.slice(start, start + pieceSize));
    text += dataUrl.slice(dataUrl.indexOf(',') + 1);
  }
  return text;
}
