import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Overlays } from '../../base/feedback/overlays';
import type { DeviceAccess } from './device-access';
import { PermissionKind } from './permission-kind';

/** Asks for a permission that a screen needs, and says where to allow it if the patient refuses. */
@Injectable({ providedIn: 'root' })
export class PermissionsService {
  private readonly overlays = inject(Overlays);
  private readonly isIOS = Capacitor.getPlatform() === 'ios';

  /** `isOtherGranted` decides whether the notice is about this kind alone or about camera and microphone together. */
  async requestPermission(
    isGranted: () => Promise<boolean>,
    requestGrant: () => Promise<unknown>,
    isOtherGranted: () => Promise<boolean>,
    kind: PermissionKind,
    showCloseBtn = false,
  ): Promise<boolean> {
    if (kind === PermissionKind.Photos && !this.isIOS) return true;
    if (await this.ask({ isGranted, request: requestGrant })) return true;

    const permissionType = (await isOtherGranted()) ? kind : PermissionKind.CameraAndMicrophone;
    await this.overlays.openModal(
      () => import('./popup-permissions-component').then((file) => file.PopupPermissionsComponent),
      { permissionType, isIOS: this.isIOS, showCloseBtn },
      { cssClass: ['permission-modal', 'modal-fullscreen'], backdropDismiss: false, keyboardClose: false },
    );
    return false; // even if the patient has just allowed it in the settings: the next attempt finds out
  }

  /** Shows no notice if the patient refuses. */
  async ask(access: DeviceAccess): Promise<boolean> {
    if (!Capacitor.isNativePlatform()) return true;
    await access.request();
    return access.isGranted();
  }
}
