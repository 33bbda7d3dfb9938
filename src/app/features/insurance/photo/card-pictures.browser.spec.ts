/*
 * Checks that drawPart cuts and scales correctly after quarter turns. Each case takes the upper
 * left quarter of the turned picture at double size, so its colour tells which corner ended up
 * there: after -1 turns, the red upper right one.
 */
import { drawPart } from './card-pictures';

const [black, red, green, blue] = ['#000000', '#ff0000', '#00ff00', '#0000ff'];

/** 40 × 20 pixels, each quarter in another colour. */
function drawQuarters(): Promise<ImageBitmap> {
  const canvas = new OffscreenCanvas(40, 20);
  const context = canvas.getContext('2d');
  [black, red, green, blue].forEach((colour, at) => {
    if (context) context.fillStyle = colour;
    context?.fillRect((at % 2) * 20, at < 2 ? 0 : 10, 20, 10);
  });
  return createImageBitmap(canvas);
}

it.each([
  [0, 20, 10, black],
  [-1, 10, 20, red],
  [-2, 20, 10, blue],
  [-3, 10, 20, green],
])('cuts the card out of what is seen after %i quarter turns', async (turns, width, height, colour) => {
  const card = drawPart(await drawQuarters(), { x: 0, y: 0, width, height }, 2 * width, turns);
  expect([card.width, card.height]).toEqual([2 * width, 2 * height]);
  const [r = 0, g = 0, b = 0] = card.getContext('2d')?.getImageData(width, height, 1, 1).data ?? [];
  // Without the padding, black would read #0 and green #ff00.
  expect(`#${((r << 16) | (g << 8) | b).toString(16).padStart(6, '0')}`).toBe(colour);
});
