import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { CameraAccess } from '../../../shared/permissions/camera-access';
import { MicrophoneAccess } from '../../../shared/permissions/microphone-access';
import { PermissionKind } from '../../../shared/permissions/permission-kind';
import { PermissionsService } from '../../../shared/permissions/permissions-service';
import { TelehealthActions } from '../visits/telehealth-actions';
import { TelehealthStore } from '../visits/telehealth-store';
import { BackgroundModeService } from './background-mode-service';

export interface DevicePermissions {
  readonly hasMicrophonePermission: boolean;
  readonly hasCameraPermission: boolean;
}

/** Asks for the permissions that a video visit needs. */
@Injectable({ providedIn: 'root' })
export class DevicePermissionService {
  private readonly permissions = inject(PermissionsService);
  private readonly microphone = inject(MicrophoneAccess);
  private readonly camera = inject(CameraAccess);
  private readonly backgroundMode = inject(BackgroundModeService);
  private readonly store = inject(TelehealthStore);

  /** One after the other: a phone shows one question at a time. */
  async requestAllPermissions(): Promise<DevicePermissions> {
    const hasMicrophonePermission = await this.requestMicrophonePermissionIfNeeded();
    // No second explanation after a refusal: the one for the microphone covers the camera, too.
    const hasCameraPermission = hasMicrophonePermission
      ? await this.requestCameraPermissionIfNeeded()
      : await this.checkCamera();
    return { hasMicrophonePermission, hasCameraPermission };
  }

  /** Asks without explaining a refusal: the patient has read the explanation before. */
  async checkAllPermissions(): Promise<DevicePermissions> {
    const hasMicrophonePermission = await this.permissions.ask(this.microphone);
    this.store.dispatch(TelehealthActions.UPDATE_AUDIO_STATUS({ audioValid: hasMicrophonePermission }));
    return { hasMicrophonePermission, hasCameraPermission: await this.checkCamera() };
  }

  async requestMicrophonePermissionIfNeeded(): Promise<boolean> {
    const audioValid = await this.permissions.requestPermission(
      () => this.microphone.isGranted(),
      () => this.microphone.request(),
      () => this.camera.isGranted(),
      PermissionKind.Microphone,
    );
    this.store.dispatch(TelehealthActions.UPDATE_AUDIO_STATUS({ audioValid }));
    return audioValid;
  }

  async requestCameraPermissionIfNeeded(): Promise<boolean> {
    const videoValid = await this.permissions.requestPermission(
      () => this.camera.isGranted(),
      () => this.camera.request(),
      () => this.microphone.isGranted(),
      PermissionKind.Camera,
    );
    this.store.dispatch(TelehealthActions.UPDATE_VIDEO_STATUS({ videoValid }));
    return videoValid;
  }

  /** True also if none is needed: only a visit that may run in the background on Android shows a notification. */
  async requestNotificationPermissionIfNeeded(): Promise<boolean> {
    const { enableRunInBackground, notifications } = this.backgroundMode;
    if (!enableRunInBackground || Capacitor.getPlatform() !== 'android') return true;
    return this.permissions.requestPermission(
      () => notifications.isGranted(),
      () => notifications.request(),
      () => Promise.resolve(true),
      PermissionKind.Notifications,
    );
  }

  private async checkCamera(): Promise<boolean> {
    const videoValid = await this.permissions.ask(this.camera);
    this.store.dispatch(TelehealthActions.UPDATE_VIDEO_STATUS({ videoValid }));
    return videoValid;
  }
}
