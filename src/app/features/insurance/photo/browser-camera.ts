import type { CameraPreviewPlugin } from '@capacitor-community/camera-preview';
import { drawPart, middleOf, toJpeg } from './card-pictures';

export type CameraPort = Pick<CameraPreviewPlugin, 'start' | 'captureSample' | 'stop'>;

let video: HTMLVideoElement | undefined;

/** Stands in for the camera plugin in browsers: its own web version mirrors cards and shrinks them too much. */
export const browserCamera: CameraPort = {
  async start({ parent = '' }) {
    const stream = await navigator.mediaDevices.getUserMedia({
      video: { facingMode: 'environment', width: { ideal: 1920 }, height: { ideal: 1440 } },
    });
    video = Object.assign(document.createElement('video'), { srcObject: stream, muted: true, playsInline: true });
    document.getElementById(parent)?.prepend(video);
    await video.play();
  },

  /** Takes only the part of the picture that the page shows. */
  async captureSample() {
    if (!video?.videoWidth) throw new Error('The camera shows nothing');
    const { clientWidth, clientHeight } = video;
    const picture = await createImageBitmap(video);
    const part = middleOf(picture, clientWidth / clientHeight);
    const [, value = ''] = toJpeg(drawPart(picture, part, part.width)).split(',');
    return { value };
  },

  stop() {
    const stream = video?.srcObject as MediaStream | undefined;
    for (const track of stream?.getTracks() ?? []) track.stop();
    video?.remove();
    video = undefined;
    return Promise.resolve();
  },
};
