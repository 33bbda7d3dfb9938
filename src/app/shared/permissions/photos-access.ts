import { Injectable } from '@angular/core';
import type { CameraPlugin } from '@capacitor/camera';
import { nativePort } from '../../base/native/native-port';
import type { DeviceAccess } from './device-access';

/** The pictures that the phone keeps. Its owner may open only some of them. */
@Injectable({ providedIn: 'root' })
export class PhotosAccess implements DeviceAccess {
  private readonly camera = nativePort('Camera', {} as CameraPlugin);

  async isGranted(): Promise<boolean> {
    return ['granted', 'limited'].includes((await this.camera.checkPermissions()).photos);
  }

  request(): Promise<unknown> {
    return this.camera.requestPermissions({ permissions: ['photos'] });
  }
}
