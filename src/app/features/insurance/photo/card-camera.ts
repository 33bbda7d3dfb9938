import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { defer, firstValueFrom, timeout } from 'rxjs';
import { nativePort } from '../../../base/native/native-port';
import { AppLogger } from '../../../core/logging/app-logger';
import { browserCamera, type CameraPort } from './browser-camera';
import { cardRatio, cardWidth, drawPart, middleOf, readPicture, toJpeg } from './card-pictures';

/** How much of the preview's width the frame takes, as in `insurance-photo-component.css`. */
const frameShare = 0.9;

/** The plugin's error when the camera is still on after a reload of the page, as iOS does to free memory. */
const leftOn = 'camera already started';

/** How long the camera may take for a picture. On Android none comes if the app is left right after the tap. */
const timeoutMs = 5000;

/** The camera behind the page. Its steps run one after another: `stop` works even while it starts. */
@Injectable({ providedIn: 'root' })
export class CardCamera {
  private readonly logger = inject(AppLogger);
  private readonly camera = nativePort<CameraPort>('CameraPreview', browserCamera);
  private readonly insets = nativePort<{ getAppliedMargins(): Promise<{ top: number }> } | null>('AndroidInsets', null);
  private last: Promise<unknown> = Promise.resolve();

  /** Shows the camera in the place of this element. */
  start(area: HTMLElement): Promise<void> {
    return this.next(async () => {
      const { left, top, width, height } = area.getBoundingClientRect();
      // On iOS the plugin divides `x` and `y` by the screen's scale, but not `width` and `height`.
      const scale = Capacitor.getPlatform() === 'ios' ? devicePixelRatio : 1;
      const options = {
        parent: area.id,
        position: 'rear' as const,
        toBack: true,
        disableAudio: true,
        rotateWhenOrientationChanged: false,
        x: Math.round(left * scale),
        y: Math.floor(top * scale) + (await this.topMargin()),
        width: Math.ceil(width),
        height: Math.ceil(height) + 2,
      };
      try {
        await this.camera.start(options);
      } catch (failure) {
        if ((failure as Error).message !== leftOn) throw failure;
        await this.camera.stop();
        await this.camera.start(options);
      }
    });
  }

  /** What the frame around the card shows, as a data URL. */
  takePicture(): Promise<string> {
    return this.next(async () => {
      const sample$ = defer(() => this.camera.captureSample({ quality: 92 })).pipe(timeout(timeoutMs));
      const { value } = await firstValueFrom(sample$);
      const picture = await readPicture(`data:image/jpeg;base64,${value}`);
      return toJpeg(drawPart(picture, middleOf(picture, cardRatio, frameShare), cardWidth));
    });
  }

  stop(): Promise<void> {
    return this.next(() => this.camera.stop()).catch(() => undefined); // fails if the camera never started
  }

  private next<T>(act: () => Promise<T>): Promise<T> {
    const result = this.last.then(act);
    this.last = result.catch(() => undefined);
    return result;
  }

  /** How far Android has moved the page down. */
  private async topMargin(): Promise<number> {
    if (Capacitor.getPlatform() !== 'android') return 0;
    try {
      return (await this.insets?.getAppliedMargins())?.top ?? 0;
    } catch (failure) {
      this.logger.warn('Error reading applied margins', failure);
      return 0;
    }
  }
}
