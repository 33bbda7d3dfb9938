/*
 * Decodes the first picture of a HEIC file and answers with a JPEG blob, or with null if any step
 * fails. Each message is one job.
 */
import createDecoder from 'libheif-js/libheif-wasm/libheif-bundle.mjs';
import { largestScale } from '../documents/largest-scale';
import type { HeicJob } from './heic-converter';

async function toJpeg({ file, quality }: HeicJob): Promise<Blob> {
  const { HeifDecoder } = createDecoder();
  const [picture] = new HeifDecoder().decode(await file.arrayBuffer());
  if (!picture) throw new Error('No picture in the file');

  const [width, height] = [picture.get_width(), picture.get_height()];
  const pixels = await new Promise<ImageData | null>((done) => {
    picture.display(new ImageData(width, height), done);
  });
  if (!pixels) throw new Error('Damaged picture');

  // Shrinks pictures that are too large but never enlarges one.
  const scale = Math.min(1, largestScale(width, height));
  const canvas = new OffscreenCanvas(Math.floor(width * scale), Math.floor(height * scale));
  canvas.getContext('2d')?.drawImage(await createImageBitmap(pixels), 0, 0, canvas.width, canvas.height);
  return canvas.convertToBlob({ type: 'image/jpeg', quality });
}

addEventListener('message', ({ data }: MessageEvent<HeicJob>) => {
  toJpeg(data).then(
    (jpeg) => {
      postMessage(jpeg);
    },
    () => {
      // Answers instead of letting the error escape, so that the converter's promise is settled by
      // a message.
      postMessage(null);
    },
  );
});
