/*
 * Switches the microphone during a visit and keeps the choice that the list shows. A selection is
 * marked first, then passed to the controller, and the sound is restarted; if either step fails,
 * the previous microphone is restored and the caller gets the error. One root instance holds this
 * state, so it outlives the list.
 */
import { inject, Injectable, linkedSignal, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Subject } from 'rxjs';
import type { MediaDevice } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { AudioVideoController } from '../devices/audio-video-controller';
import { DeviceChangeObserver } from '../devices/device-change-observer';

@Injectable({ providedIn: 'root' })
export class AudioInputSelectionService {
  private readonly controller = inject(AudioVideoController);
  private readonly devices = inject(DeviceChangeObserver);
  private readonly selectedAudioDevice = inject(TelehealthStore).selectSignal(TelehealthSelectors.selectedAudioDevice);

  /**
   * requireSync means that the observable must emit at once on subscription; otherwise toSignal
   * throws.
   */
  readonly audioDevices = toSignal(this.devices.audioInputsChanged$, { requireSync: true });
  /**
   * Follows the store, but can also be set here; such a value holds until the store's selected
   * device changes.
   */
  readonly selectedAudioId = linkedSignal(() => this.selectedAudioDevice()?.deviceId ?? null);
  readonly isSwitching = signal(false);
  /** Emits when a switch begins: the list can close. */
  readonly dismiss$ = new Subject<void>();

  initialize(): void {
    this.devices.refreshAudioInputList();
  }

  /** Fails if the microphone doesn't start, after switching back to the previous one. */
  async onAudioInputSelected(device?: MediaDevice): Promise<void> {
    const previousId = this.selectedAudioId();
    // A second choice during a switch is ignored, so two switches can't overlap.
    if (!device || device.deviceId === previousId || this.isSwitching()) return;
    // Set before the wait, so the check mark moves at once.
    this.selectedAudioId.set(device.deviceId);
    this.isSwitching.set(true);
    this.dismiss$.next();
    try {
      await this.controller.switchAudioInputDevice(device);
      await this.controller.restartSound();
    } catch (failure) {
      await this.goBackTo(previousId, failure);
      throw failure;
    } finally {
      // Runs after the way back too, so no new choice is accepted until that has ended.
      this.isSwitching.set(false);
    }
  }

  private async goBackTo(deviceId: string | null, failure: unknown): Promise<void> {
    // Looks in the present list, since the previous microphone may have been unplugged meanwhile.
    // With no previous one, nothing is found either and the microphone is given up.
    const previous = this.audioDevices().find((device) => device.deviceId === deviceId);
    this.selectedAudioId.set(previous?.deviceId ?? null);
    if (!previous) {
      this.controller.giveUpMicrophone(failure);
      return;
    }
    await this.controller.chooseAudioInputDevice(previous);
    await this.controller.restartSound();
  }
}
