/** As wide as high: a card, and what the practice gets of it. */
export const cardRatio = 27 / 17;
/** Pixels across. The smallest print on a card stays readable. */
export const cardWidth = 1024;

const largestSide = 4000;
const jpegQuality = 0.92;

/** Of a picture, from its top left corner (pixels). */
interface Part {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** The largest part of this shape, or a share of it, around the middle. */
export function middleOf({ width, height }: { width: number; height: number }, ratio: number, share = 1): Part {
  const partWidth = Math.min(width * share, height * ratio);
  const partHeight = partWidth / ratio;
  return { x: (width - partWidth) / 2, y: (height - partHeight) / 2, width: partWidth, height: partHeight };
}

/** In the width asked for, on a white ground. */
export function drawPart(picture: CanvasImageSource, part: Part, width: number): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(width);
  canvas.height = Math.round((width * part.height) / part.width);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('No memory for the picture');
  context.fillStyle = '#ffffff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.imageSmoothingQuality = 'high'; // else small print breaks up
  context.drawImage(picture, part.x, part.y, part.width, part.height, 0, 0, canvas.width, canvas.height);
  return canvas;
}

export function toJpeg(canvas: HTMLCanvasElement): string {
  return canvas.toDataURL('image/jpeg', jpegQuality);
}

export async function readPicture(dataUrl: string): Promise<ImageBitmap> {
  return createImageBitmap(await (await fetch(dataUrl)).blob());
}

/** Small enough for every phone's memory, in its own format; never enlarged. */
export async function shrinkPicture(dataUrl: string): Promise<File> {
  const picture = await readPicture(dataUrl);
  const { width, height } = picture;
  const scale = Math.min(1, largestSide / Math.max(width, height));
  const canvas = drawPart(picture, { x: 0, y: 0, width, height }, width * scale);
  picture.close();
  const type = dataUrl.startsWith('data:image/png') ? 'image/png' : 'image/jpeg';
  const content = await new Promise<Blob | null>((done) => {
    canvas.toBlob(done, type, jpegQuality);
  });
  if (!content) throw new Error('The picture could not be written');
  return new File([content], 'card', { type });
}
