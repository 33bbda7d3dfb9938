import { inject, Injectable, linkedSignal, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Subject } from 'rxjs';
import type { MediaDevice } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { AudioVideoController } from '../devices/audio-video-controller';
import { DeviceChangeObserver } from '../devices/device-change-observer';

/** The microphones that a patient can choose from in a visit. */
@Injectable({ providedIn: 'root' })
export class AudioInputSelectionService {
  private readonly controller = inject(AudioVideoController);
  private readonly devices = inject(DeviceChangeObserver);
  private readonly selectedAudioDevice = inject(TelehealthStore).selectSignal(TelehealthSelectors.selectedAudioDevice);

  readonly audioDevices = toSignal(this.devices.audioInputsChanged$, { requireSync: true });
  readonly selectedAudioId = linkedSignal(() => this.selectedAudioDevice()?.deviceId ?? null);
  readonly isSwitching = signal(false);
  /** Once for each switch, at its start. */
  readonly dismiss$ = new Subject<void>();

  initialize(): void {
    this.devices.refreshAudioInputList();
  }

  /** Fails when the microphone doesn't start; the one before is back then. */
  async onAudioInputSelected(device?: MediaDevice): Promise<void> {
    const previousId = this.selectedAudioId();
    if (!device || device.deviceId === previousId || this.isSwitching()) return;
    this.selectedAudioId.set(device.deviceId);
    this.isSwitching.set(true);
    this.dismiss$.next();
    try {
      await this.controller.switchAudioInputDevice(device);
      await this.hearOthersAgain();
    } catch (failure) {
      await this.goBackTo(previousId, failure);
      throw failure;
    } finally {
      this.isSwitching.set(false);
    }
  }

  private async goBackTo(deviceId: string | null, failure: unknown): Promise<void> {
    const previous = this.audioDevices().find((device) => device.deviceId === deviceId);
    this.selectedAudioId.set(previous?.deviceId ?? null);
    if (!previous) {
      this.controller.giveUpMicrophone(failure);
      return;
    }
    await this.controller.chooseAudioInputDevice(previous);
    await this.hearOthersAgain();
  }

  /** On some phones the sound of the others stops with the microphone. */
  private async hearOthersAgain(): Promise<void> {
    if (this.controller.isAudioElementBound) await this.controller.bindAudioElement();
  }
}
