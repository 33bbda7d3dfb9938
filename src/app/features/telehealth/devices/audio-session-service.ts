import { InjectionToken } from '@angular/core';
import type { AudioSessionPorts, InterruptionTypes, RouteChangeReasons } from '@capgo/capacitor-audio-session';
import type { Subject } from 'rxjs';
import { AudioSessionFactory } from './audio-session-factory';
import type { HeadsetChange } from './headset-changes';

export type AudioOutput = `${AudioSessionPorts}`;
export type AudioRouteChangeReason = `${RouteChangeReasons}`;
export type AudioInterruption = `${InterruptionTypes}`;

export interface AudioSessionObserver {
  /** iOS */
  audioRouteChanged?(reason: AudioRouteChangeReason): void;
  /** iOS */
  audioInterrupted?(type: AudioInterruption): void;
  /** Android */
  headphoneConnectionChanged?(change: HeadsetChange): void;
}

/** Where the sound of a visit goes, as far as the phone lets an app know or decide. */
export interface AudioSessionService {
  /** What happened, for whoever looks into a problem; others may add to it. */
  readonly message$: Subject<string>;
  readonly errorMessage$: Subject<string>;

  config(): Promise<void>;
  register(observer: AudioSessionObserver): Promise<void>;
  reset(): void;
  overrideAudioToSpeaker(): Promise<void>;
  /** The system decides again. */
  overrideAudioToDefault(): Promise<void>;
  getCurrentOutputs(): Promise<AudioOutput[]>;
}

export const AudioSessionService = new InjectionToken<AudioSessionService>('AudioSessionService', {
  providedIn: 'root',
  factory: () => AudioSessionFactory.create(),
});
