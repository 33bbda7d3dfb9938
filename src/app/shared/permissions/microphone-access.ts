import { Injectable } from '@angular/core';
import type { DeviceAccess } from './device-access';

/**
 * The phone's microphone. A web view can't say whether it may be used, so a request opens it for a moment and keeps the answer.
 * A "yes" holds until the app ends: phones stop an app whose permission is taken away.
 */
@Injectable({ providedIn: 'root' })
export class MicrophoneAccess implements DeviceAccess {
  private granted = false;

  isGranted(): Promise<boolean> {
    return Promise.resolve(this.granted);
  }

  async request(): Promise<void> {
    if (this.granted) return; // opening it again would silence a running visit on iOS
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
      for (const track of stream.getTracks()) track.stop();
      this.granted = true;
    } catch (failure) {
      // Any other failure (a phone call has it, none is there) comes after the permission.
      this.granted = (failure as DOMException).name !== 'NotAllowedError';
    }
  }
}
