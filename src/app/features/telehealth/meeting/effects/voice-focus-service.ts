import { inject, Injectable } from '@angular/core';
import {
  type AudioInputDevice,
  type AudioVideoFacade,
  VoiceFocusDeviceTransformer,
  type VoiceFocusTransformDevice,
} from 'amazon-chime-sdk-js';
import { wait } from '../../../../base/helpers/wait';
import { AppLogger } from '../../../../core/logging/app-logger';

/** How long a microphone waits for noise suppression. */
const timeoutMs = 2000;

const voiceFocusSpec = { name: 'default', variant: 'auto' } as const;
const echoReductionSpec = { name: 'ns_es', variant: 'auto' } as const;
const available = 'AVAILABLE';

/** Takes the noise around the patient out of what the others hear. Its code comes from the vendor's network. */
@Injectable({ providedIn: 'root' })
export class VoiceFocusService {
  private readonly logger = inject(AppLogger);
  private enableNoiseSuppressionFeature = false;
  private enableEchoReduction = false;
  /** A new one for each connection; null without noise suppression. */
  private transformer: Promise<VoiceFocusDeviceTransformer | null> = Promise.resolve(null);
  private device: VoiceFocusTransformDevice | undefined;

  initialize(enableNoiseSuppressionFeature: boolean, enableEchoReduction: boolean): void {
    this.enableNoiseSuppressionFeature = enableNoiseSuppressionFeature;
    this.enableEchoReduction = enableEchoReduction;
  }

  /** Called for each connection. `echoReduction`: whether the meeting can reduce echoes. */
  setupConfiguration(echoReduction = ''): void {
    if (this.enableNoiseSuppressionFeature) this.transformer = this.createTransformer(echoReduction);
  }

  /** The device to start in place of the microphone, or the microphone itself while there is no noise suppression. */
  async transformToVoiceFocusDevice(deviceId: string, audioVideo: AudioVideoFacade): Promise<AudioInputDevice> {
    if (!this.enableNoiseSuppressionFeature) return deviceId;
    const device = this.wrap(deviceId, audioVideo).catch((error: unknown) => {
      this.logger.error('Error creating Voice Focus transformer device', error);
      return undefined;
    });
    return (await Promise.race([device, wait(timeoutMs)])) ?? deviceId;
  }

  /** Doesn't wait for code that is still loading, but frees it once it is there. */
  async stopIfExists(): Promise<void> {
    const { transformer, device } = this;
    this.transformer = Promise.resolve(null);
    this.device = undefined;
    void transformer.then((loaded) => loaded && VoiceFocusDeviceTransformer.destroyVoiceFocus(loaded));
    await device?.stop();
  }

  private async createTransformer(echoReduction: string): Promise<VoiceFocusDeviceTransformer | null> {
    try {
      this.logger.info('Initializing Voice Focus configuration');
      const spec = this.enableEchoReduction && echoReduction === available ? echoReductionSpec : voiceFocusSpec;
      if (!(await VoiceFocusDeviceTransformer.isSupported())) return null;
      const joinInfo = { Meeting: { MeetingFeatures: { Audio: { EchoReduction: echoReduction } } } };
      return await VoiceFocusDeviceTransformer.create(spec, { preload: true }, undefined, joinInfo);
    } catch (error) {
      this.logger.error('Error setting up Voice Focus configuration', error);
      return null;
    }
  }

  private async wrap(deviceId: string, audioVideo: AudioVideoFacade): Promise<VoiceFocusTransformDevice | undefined> {
    const { transformer } = this;
    const loaded = await transformer;
    if (!loaded?.isSupported() || transformer !== this.transformer) return undefined;
    this.device = await (this.device?.chooseNewInnerDevice(deviceId) ?? loaded.createTransformDevice(deviceId));
    await this.device?.observeMeetingAudio(audioVideo);
    return this.device;
  }
}
