import { Injectable } from '@angular/core';
import type { DeviceAccess } from './device-access';

/**
 * A web view can't tell whether the microphone is allowed, so `request` opens it for a moment and remembers the answer.
 * A "yes" stays true: phones stop an app that loses a permission.
 */
@Injectable({ providedIn: 'root' })
export class MicrophoneAccess implements DeviceAccess {
  private granted = false;

  isGranted(): Promise<boolean> {
    return Promise.resolve(this.granted);
  }

  async request(): Promise<void> {
    if (this.granted) return; // on iOS, opening the microphone again would silence a running visit
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
      for (const track of stream.getTracks()) track.stop();
      this.granted = true;
    } catch (failure) {
      // Any other failure means that the permission is granted: a phone call uses the microphone, or there is none.
      this.granted = (failure as DOMException).name !== 'NotAllowedError';
    }
  }
}
