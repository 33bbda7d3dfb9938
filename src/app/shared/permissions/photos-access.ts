import { Injectable } from '@angular/core';
import type { CameraPlugin } from '@capacitor/camera';
import { nativePort } from '../../base/native/native-port';
import type { DeviceAccess } from './device-access';

/** The permission to see the phone's photos: all, or only some that the patient has chosen. */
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
