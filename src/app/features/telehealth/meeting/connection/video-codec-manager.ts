/*
 * Applies one switch, `useVP9`, to a session and its configuration. While it is false, both
 * methods return early and the library's codec choice stays as it is, so `initialize` has to run
 * before the room is joined for VP9 to be used.
 */
import { Injectable } from '@angular/core';
import {
  type ContentShareControllerFacade,
  type Logger,
  type MeetingSession,
  type MeetingSessionConfiguration,
  VideoCodecCapability,
} from 'amazon-chime-sdk-js';
import { CustomUplinkBandwidthPolicy } from './custom-uplink-bandwidth-policy';

/** Chooses how pictures are encoded: with VP9 where the practice wants it. */
@Injectable({ providedIn: 'root' })
export class VideoCodecManager {
  /** The best first; the meeting takes the first that everybody can show. */
  private readonly videoCodecPreferences = [
    VideoCodecCapability.vp9(),
    VideoCodecCapability.vp8(),
    VideoCodecCapability.h264(),
  ];
  private useVP9 = false;

  initialize(useVP9: boolean): void {
    this.useVP9 = useVP9;
  }

  setVideoCodecPreferences(
    { audioVideo }: Pick<MeetingSession, 'audioVideo'>,
    contentShare?: Pick<ContentShareControllerFacade, 'setContentShareVideoCodecPreferences'>,
  ): void {
    if (!this.useVP9) return;
    // The optional call skips an audio-video object that lacks this method.
    audioVideo.setVideoCodecSendPreferences?.(this.videoCodecPreferences);
    contentShare?.setContentShareVideoCodecPreferences?.(this.videoCodecPreferences);
  }

  setupConfiguration(configuration: MeetingSessionConfiguration, attendeeId: string, logger: Logger): void {
    if (!this.useVP9) return;
    // Changes the caller's object in place and replaces the uplink policy from
    // `createSessionConfiguration`.
    Object.assign(configuration, {
      enableSimulcastForUnifiedPlanChromiumBasedBrowsers: false,
      videoUplinkBandwidthPolicy: new CustomUplinkBandwidthPolicy(attendeeId, logger),
    });
  }
}
