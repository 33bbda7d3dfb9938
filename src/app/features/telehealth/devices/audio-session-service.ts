/*
 * Defines what a visit may ask of the device's sound, and the token by which it is injected. The
 * observer's methods are optional because each platform reports only some of the events, so an
 * implementation has to call them with `?.`.
 */
import { InjectionToken } from '@angular/core';
import type { AudioSessionPorts, InterruptionTypes, RouteChangeReasons } from '@capgo/capacitor-audio-session';
import type { Subject } from 'rxjs';
import { AudioSessionFactory } from './audio-session-factory';
import type { HeadsetChange } from './headset-changes';

/**
 * The template literal turns the plugin's values into plain strings such as 'headphones'.
 */
export type AudioOutput = `${AudioSessionPorts}`;
export type AudioRouteChangeReason = `${RouteChangeReasons}`;
export type AudioInterruption = `${InterruptionTypes}`;

export interface AudioSessionObserver {
  /** iOS only. */
  audioRouteChanged?(reason: AudioRouteChangeReason): void;
  /** iOS only. */
  audioInterrupted?(type: AudioInterruption): void;
  /** Android only. */
  headphoneConnectionChanged?(change: HeadsetChange): void;
}

/** Reads and sets where the sound of a visit goes. */
export interface AudioSessionService {
  /** For troubleshooting. */
  readonly message$: Subject<string>;
  readonly errorMessage$: Subject<string>;

  config(): Promise<void>;
  register(observer: AudioSessionObserver): Promise<void>;
  reset(): void;
  overrideAudioToSpeaker(): Promise<void>;
  /** Lets the system choose the output again. */
  overrideAudioToDefault(): Promise<void>;
  getCurrentOutputs(): Promise<AudioOutput[]>;
}

/**
 * Shares its name with the interface, so one import serves as type and as token.
 */
export const AudioSessionService = new InjectionToken<AudioSessionService>('AudioSessionService', {
  providedIn: 'root',
  // Runs at the first injection, which is when the platform is read. Later injections in the same
  // injector get the same session.
  factory: () => AudioSessionFactory.create(),
});
