/** Width divided by height, of a card and of the picture that the practice gets. */
export const cardRatio = 27 / 17;
/** In pixels: enough to read the smallest print on a card. */
export const cardWidth = 1024;

const largestSideOnScreen = 1200;
const jpegQuality = 0.92;

/** A part of a picture, in pixels from its top left corner. */
interface Part {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** The largest part with this `ratio` in the middle of a picture, at most `share` of its width. */
export function middleOf({ width, height }: { width: number; height: number }, ratio: number, share = 1): Part {
  const partWidth = Math.min(width * share, height * ratio);
  const partHeight = partWidth / ratio;
  return { x: (width - partWidth) / 2, y: (height - partHeight) / 2, width: partWidth, height: partHeight };
}

/** Draws a part of a picture on white. `part` is measured after the quarter turns. */
export function drawPart(picture: ImageBitmap, part: Part, width: number, quarterTurns = 0): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(width);
  canvas.height = Math.round((width * part.height) / part.width);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('No memory for the picture');
  context.fillStyle = '#ffffff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.imageSmoothingQuality = 'high'; // keeps small print readable
  const middle = [picture.width / 2, picture.height / 2] as const;
  const [x, y] = quarterTurns % 2 ? [middle[1], middle[0]] : middle;
  context.scale(canvas.width / part.width, canvas.height / part.height);
  context.translate(x - part.x, y - part.y);
  context.rotate((quarterTurns * Math.PI) / 2);
  context.drawImage(picture, -middle[0], -middle[1]);
  return canvas;
}

export function toJpeg(canvas: HTMLCanvasElement): string {
  return canvas.toDataURL('image/jpeg', jpegQuality);
}

/** The whole picture, shrunk to what a screen can show. */
export async function shrinkPicture(picture: ImageBitmap): Promise<File> {
  const { width, height } = picture;
  const scale = Math.min(1, largestSideOnScreen / Math.max(width, height));
  const canvas = drawPart(picture, { x: 0, y: 0, width, height }, width * scale);
  const type = 'image/jpeg';
  const content = await new Promise<Blob | null>((done) => {
    canvas.toBlob(done, type, jpegQuality);
  });
  if (!content) throw new Error('The picture could not be written');
  return new File([content], 'card', { type });
}

export async function readPicture(dataUrl: string): Promise<ImageBitmap> {
  return createImageBitmap(await (await fetch(dataUrl)).blob());
}
