import { Injectable } from '@angular/core';
import type { CameraPlugin } from '@capacitor/camera';
import { nativePort } from '../../base/native/native-port';
import type { DeviceAccess } from './device-access';

/** The phone's camera, without the pictures that the phone keeps. */
@Injectable({ providedIn: 'root' })
export class CameraAccess implements DeviceAccess {
  private readonly camera = nativePort('Camera', {} as CameraPlugin);

  async isGranted(): Promise<boolean> {
    return (await this.camera.checkPermissions()).camera === 'granted';
  }

  request(): Promise<unknown> {
    return this.camera.requestPermissions({ permissions: ['camera'] });
  }
}
