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

/** For one frame. */
const processingBudgetMs = 50;

/** Puts something else behind the patient. One processor serves every camera and every visit. */
@Injectable({ providedIn: 'root' })
export class VideoFilterService {
  private readonly logger = inject(AppLogger);
  private readonly effectLogger = new ConsoleLogger('Chime Logs', LogLevel.OFF);
  private readonly answer$ = new BehaviorSubject<boolean | null>(null);
  private isLoading = false;
  private processor: VideoFxProcessor | null = null;
  private device: DefaultVideoTransformDevice | null = null;

  /** Whether this phone can do it. The answer takes as long as the effects' code, and never comes on some networks. */
  readonly isSupportVideoFilter$ = this.answer$.pipe(filter((answer) => answer !== null));

  /** For each visit: what couldn't be loaded for the last one is tried again. */
  async initialize(): Promise<void> {
    if (this.processor || this.isLoading) return;
    this.isLoading = true;
    this.answer$.next(null);
    this.processor = await this.createProcessor();
    this.isLoading = false;
    this.answer$.next(this.processor !== null);
  }

  /** Gives what to start in place of the camera, or null when this phone can't do it. */
  blurFilterDevice(deviceId: string): Promise<VideoTransformDevice | null> {
    const strength = defaultMeetingConfiguration()
      .backgroundBlurStrength as VideoFxConfig['backgroundBlur']['strength'];
    return this.filterDevice(deviceId, { ...blurred, backgroundBlur: { isEnabled: true, strength } });
  }

  /** The same with a picture, which is a data URL. */
  imageFilterDevice(deviceId: string, picture: string): Promise<VideoTransformDevice | null> {
    return this.filterDevice(deviceId, {
      backgroundBlur: { ...blurred.backgroundBlur, isEnabled: false },
      backgroundReplacement: { isEnabled: true, backgroundImageURL: picture, defaultColor: undefined },
    });
  }

  private async filterDevice(deviceId: string, config: VideoFxConfig): Promise<VideoTransformDevice | null> {
    const isSupported = await firstValueFrom(this.isSupportVideoFilter$);
    if (!isSupported || !this.processor) return null;
    await this.processor.setEffectConfig(config); // first, so that nobody sees the room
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
      // Its own trial would load everything a second time.
      if (!(await VideoFxProcessor.isSupported(this.effectLogger, false))) return null;
      return await VideoFxProcessor.create(this.effectLogger, blurred, processingBudgetMs);
    } catch (error) {
      this.logger.warn('Backgrounds can’t be used', error);
      return null;
    }
  }
}
