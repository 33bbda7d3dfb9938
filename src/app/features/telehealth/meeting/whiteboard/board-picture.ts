import type { Layer } from 'konva/lib/Layer';
import { Image } from 'konva/lib/shapes/Image';
import { Rect } from 'konva/lib/shapes/Rect';
import type { Stage } from 'konva/lib/Stage';

const pictureWidth = 1920;
const pictureHeight = 1080;

/** A board as a picture (a PNG data URL), over the shared screen or on white. */
export function drawBoard(stage: Stage, layer: Layer, video: HTMLVideoElement | null): string {
  const { x, y } = stage.scale();
  const place = { width: stage.width() / x, height: stage.height() / y, listening: false, id: 'background' };
  const background = video ? new Image({ ...place, image: drawVideo(video) }) : new Rect({ ...place, fill: '#ffffff' });
  layer.add(background);
  background.moveToBottom();
  try {
    // Enlarges the small board of a phone, so that shared text stays readable.
    return layer.toDataURL({ pixelRatio: Math.max(2, pictureWidth / stage.width()) });
  } finally {
    background.destroy();
  }
}

function drawVideo(video: HTMLVideoElement): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width: pictureWidth, height: pictureHeight });
  canvas.getContext('2d')?.drawImage(video, 0, 0, pictureWidth, pictureHeight);
  return canvas;
}
