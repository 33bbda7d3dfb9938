import { inject, Injectable } from '@angular/core';
import {
  ConsoleLogger,
  DefaultVideoTransformDevice,
  LogLevel,
  type VideoFxConfig,
  VideoFxProcessor,
  type VideoTransformDevice,
} from 'amazon-chime-sdk-js';
import { BehaviorSubject, filter, firstValueFrom } from 'rxjs';
import { AppLogger } from '../../../../core/logging/app-logger';
import {
  defaultBackgroundFilterConfig as blurred,
  defaultMeetingConfiguration,
} from '../../visits/meeting-configuration';

/** How much of the time effects may use. */
const processingBudgetPercent = 50;

/** Blurs or replaces what is behind the patient. One processor serves all cameras and visits. */
@Injectable({ providedIn: 'root' })
export class VideoFilterService {
  private readonly logger = inject(AppLogger);
  private readonly effectLogger = new ConsoleLogger('Chime Logs', LogLevel.OFF);
  private readonly answer$ = new BehaviorSubject<boolean | null>(null);
  private isLoading = false;
  private processor: VideoFxProcessor | null = null;
  private device: DefaultVideoTransformDevice | null = null;

  /** Whether this phone can change backgrounds. Known once their code has loaded, on some networks never. */
  readonly isSupportVideoFilter$ = this.answer$.pipe(filter((answer) => answer !== null));

  /** Called for each visit, to load again what failed to load before. */
  async initialize(): Promise<void> {
    if (this.processor || this.isLoading) return;
    this.isLoading = true;
    this.answer$.next(null);
    this.processor = await this.createProcessor();
    this.isLoading = false;
    this.answer$.next(this.processor !== null);
  }

  /** The device to start in place of the camera, or null if this phone can't blur. */
  blurFilterDevice(deviceId: string): Promise<VideoTransformDevice | null> {
    const strength = defaultMeetingConfiguration()
      .backgroundBlurStrength as VideoFxConfig['backgroundBlur']['strength'];
    return this.filterDevice(deviceId, { ...blurred, backgroundBlur: { isEnabled: true, strength } });
  }

  /** Like `blurFilterDevice`, but with an image (a data URL) as the background. */
  imageFilterDevice(deviceId: string, picture: string): Promise<VideoTransformDevice | null> {
    return this.filterDevice(deviceId, {
      backgroundBlur: { ...blurred.backgroundBlur, isEnabled: false },
      backgroundReplacement: { isEnabled: true, backgroundImageURL: picture, defaultColor: undefined },
    });
  }

  private async filterDevice(deviceId: string, config: VideoFxConfig): Promise<VideoTransformDevice | null> {
    const isSupported = await firstValueFrom(this.isSupportVideoFilter$);
    if (!isSupported || !this.processor) return null;
    await this.processor.setEffectConfig(config); // before the camera starts, which would show the room
    return this.choseVideoTransformDevice(deviceId, this.processor);
  }

  private choseVideoTransformDevice(deviceId: string, processor: VideoFxProcessor): VideoTransformDevice {
    this.device =
      this.device?.chooseNewInnerDevice(deviceId) ??
      new DefaultVideoTransformDevice(this.effectLogger, deviceId, [processor]);
    return this.device;
  }

  private async createProcessor(): Promise<VideoFxProcessor | null> {
    try {
      // `false` skips a trial that would load everything a second time.
      if (!(await VideoFxProcessor.isSupported(this.effectLogger, false))) return null;
      return await VideoFxProcessor.create(this.effectLogger, blurred, processingBudgetPercent);
    } catch (error) {
      this.logger.warn('Backgrounds can’t be used', error);
      return null;
    }
  }
}
