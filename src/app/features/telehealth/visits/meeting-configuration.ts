import type { ConnectionHealthPolicyConfiguration, VideoFxConfig } from 'amazon-chime-sdk-js';

export interface VideoQuality {
  readonly width: number;
  readonly height: number;
  readonly frameRate: number;
  readonly minimumBitrateKbps: number;
}

const quality = (width: number, height: number, minimumBitrateKbps: number): VideoQuality => ({
  width,
  height,
  frameRate: 24,
  minimumBitrateKbps,
});

export const videoQualityPresets = {
  '720p': quality(1280, 720, 900),
  '540p': quality(960, 540, 500),
  '480p': quality(854, 480, 400),
  '360p': quality(640, 360, 250),
  '240p': quality(426, 240, 100),
  '180p': quality(320, 180, 50),
};

/** The settings that replace the meeting library's own, new for each meeting. */
export function defaultMeetingConfiguration() {
  const reconnectTimeoutMs = 30_000;
  return {
    reconnectTimeoutMs,
    reconnectLongBackOffMs: 2000,
    reconnectShortBackOffMs: 500,
    reconnectFixedWaitMs: 0,
    attendeePresenceTimeoutMs: 0,
    enableSimulcastForUnifiedPlanChromiumBasedBrowsers: true,
    keepLastFrameWhenPaused: true,
    /** The library's record has more fields: set these in it, one by one. */
    connectionHealthPolicyConfiguration: {
      connectionUnhealthyThreshold: 25,
      connectionWaitTimeMs: 10_000,
      maximumAudioDelayMs: 60_000,
      maximumAudioDelayDataPoints: 10,
      missedPongsUpperThreshold: 4,
    } satisfies Partial<ConnectionHealthPolicyConfiguration>,
    /** How long an attendee with a lost connection still counts as present. */
    attendeeReconnectTimeoutMs: reconnectTimeoutMs + 5000,
    contentShareFrameRate: 25,
    messagePerSecond: 100,
    messageBurstSize: 200,
    messageResentTimeoutMs: 1000,
    messageMaxSizeInBytes: 2048,
    defaultIdealVideoQuality: videoQualityPresets['540p'],
    backgroundBlurStrength: 'low',
  };
}

/** The size of a received video, by the meeting library's `TargetDisplaySize`: low, medium, high, maximum. */
export const sizeLadder = [
  videoQualityPresets['240p'],
  videoQualityPresets['360p'],
  videoQualityPresets['540p'],
  videoQualityPresets['720p'],
] as const;

/** The height at which the patient's own video is sent, by the number of people who send one. */
export function videoHeightForSourceCount(count: number): number {
  return qualityForSourceCount(count).height;
}

export function bitrateKbpsForSourceCount(count: number): number {
  return qualityForSourceCount(count).minimumBitrateKbps;
}

function qualityForSourceCount(count: number): VideoQuality {
  if (count <= 4) return videoQualityPresets['540p'];
  return videoQualityPresets[count <= 8 ? '360p' : '240p'];
}

/** The multiples are counted from the offset. */
export function roundUpToMultiple(value: number, step: number, offset = 0): number {
  return Math.ceil((value - offset) / step) * step + offset;
}

/** Smaller numbers come first. */
export const videoPriority = { low: 10, medium: 5, high: 1 } as const;

/** @uncalled */
export const defaultBackgroundFilterConfig = {
  backgroundBlur: { isEnabled: true, strength: 'low' },
  backgroundReplacement: { isEnabled: false, backgroundImageURL: undefined, defaultColor: undefined },
} satisfies VideoFxConfig;
