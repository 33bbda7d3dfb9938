import { readBlobAsDataUrl } from '../documents/read-blob-as-data-url';

/** A multiple of three bytes: only the last piece ends with a padding. */
const pieceSize = 3 * 2 ** 18;

/** Piece by piece: a phone stands still while it turns several megabytes into text. */
export async function readAsBase64(blob: Blob): Promise<string> {
  let text = '';
  for (let start = 0; start < blob.size; start += pieceSize) {
    const dataUrl = await readBlobAsDataUrl(blob.slice(start, start + pieceSize));
    text += dataUrl.slice(dataUrl.indexOf(',') + 1);
  }
  return text;
}
