import { Injectable } from '@angular/core';
import type { CameraPlugin } from '@capacitor/camera';
import { nativePort } from '../../base/native/native-port';
import type { DeviceAccess } from './device-access';

/** The permission to use the camera, but not to see the phone's photos. */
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
