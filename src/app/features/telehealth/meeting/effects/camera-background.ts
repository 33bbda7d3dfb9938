import { inject, Injectable } from '@angular/core';
import type { ScreenOrientationPlugin } from '@capacitor/screen-orientation';
import type { VideoTransformDevice } from 'amazon-chime-sdk-js';
import { defer, firstValueFrom, timeout } from 'rxjs';
import { ToastService } from '../../../../base/feedback/toast-service';
import { secondsToMs } from '../../../../base/helpers/date-helpers';
import { nativePort } from '../../../../base/native/native-port';
import { AppLogger } from '../../../../core/logging/app-logger';
import { StorageHelper } from '../../../../core/storage/storage-helper';
import type { BackgroundImage } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { loadBackgroundImages } from './background-images';
import { VideoFilterService } from './video-filter-service';

/** How long the camera waits for its background: without one the others see the room. */
const timeoutMs = secondsToMs(10);
/** For this long after a toast no second one opens: the preview and the meeting start the same camera. */
const toastMs = secondsToMs(5);

/** Gives the camera the background that the patient has chosen. */
@Injectable({ providedIn: 'root' })
export class CameraBackground {
  private readonly filters = inject(VideoFilterService);
  private readonly storage = inject(StorageHelper);
  private readonly toasts = inject(ToastService);
  private readonly logger = inject(AppLogger);
  private readonly effect = inject(TelehealthStore).selectSignal(TelehealthSelectors.backgroundEffect);
  private readonly screen = nativePort<Pick<ScreenOrientationPlugin, 'orientation'>>('ScreenOrientation', {
    orientation: () => Promise.resolve(screen.orientation),
  });
  private toldAt = -Infinity;

  /** The device to start in place of the camera; null for the camera itself. Tells the patient if the room shows. */
  async handleBackgroundEffect(deviceId: string): Promise<VideoTransformDevice | null> {
    const { effectType, background } = this.effect();
    if (effectType === 'None') return null;
    const device$ = defer(() => this.createDevice(deviceId)).pipe(timeout(timeoutMs));
    const device = await firstValueFrom(device$).catch((error: unknown) => {
      this.logger.error('Error creating video processor:', String(error));
      return null;
    });
    const now = this.effect();
    // The patient has chosen another background while this one was loading.
    if (now.effectType !== effectType || now.background?.name !== background?.name)
      return this.handleBackgroundEffect(deviceId);
    if (!device) this.tellRoomShows();
    return device;
  }

  private async createDevice(deviceId: string): Promise<VideoTransformDevice | null> {
    const { background } = this.effect();
    return background
      ? this.filters.imageFilterDevice(deviceId, await this.getBase64Image(background))
      : this.filters.blurFilterDevice(deviceId);
  }

  /** Fetches each image once, and keeps it on the phone. */
  private async getBase64Image(background: BackgroundImage): Promise<string> {
    const { path, portraitPath } = background;
    const { type } = await this.screen.orientation();
    const wanted = type.startsWith('portrait') ? portraitPath : path;
    await this.storage.loadPictures();
    const known = this.storage.read(StorageHelper.BackgroundsKey) ?? {};
    if (known[wanted]) return known[wanted];
    const { base64, portraitBase64 } = await loadBackgroundImages(background);
    const pictures = { ...known, [path]: base64, [portraitPath]: portraitBase64 };
    this.storage.write(StorageHelper.BackgroundsKey, pictures);
    return wanted === path ? base64 : portraitBase64;
  }

  private tellRoomShows(): void {
    if (Date.now() - this.toldAt < toastMs) return;
    this.toldAt = Date.now();
    void this.toasts.warn('telehealth.backgrounds.FAILED');
  }
}
