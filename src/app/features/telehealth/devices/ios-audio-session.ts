/*
 * Sets up the web view's audio session for calls and passes the native plugin's events on to an
 * observer. Setup goes through navigator, while route changes, interruptions and overrides go
 * through the plugin. What happens is reported as text on two subjects, and apart from register
 * the methods turn failures into such messages instead of rejecting. Listeners collect in one list
 * from register until reset removes them.
 */
import type { PluginListenerHandle } from '@capacitor/core';
import type { OutputOverrideType, OverrideResult } from '@capgo/capacitor-audio-session';
import { Subject } from 'rxjs';
import { nativePort } from '../../../base/native/native-port';
import type {
  AudioInterruption,
  AudioOutput,
  AudioRouteChangeReason,
  AudioSessionObserver,
  AudioSessionService,
} from './audio-session-service';

/** The plugin's real types: its own declarations leave out the objects around the values. */
interface AudioSessionPort {
  /**
   * An output can be null here; getCurrentOutputs drops those entries.
   */
  currentOutputs(): Promise<{ outputs: readonly (AudioOutput | null)[] }>;
  overrideOutput(options: { type: OutputOverrideType }): Promise<OverrideResult>;
  addListener(
    event: 'routeChanged',
    listener: (change: { reason: AudioRouteChangeReason }) => void,
  ): Promise<PluginListenerHandle>;
  addListener(
    event: 'interruption',
    listener: (interruption: { type: AudioInterruption }) => void,
  ): Promise<PluginListenerHandle>;
}

/** The web view's own session, from iOS 16.4 on. */
interface NavigatorWithAudioSession {
  readonly audioSession: { type: 'auto' | 'play-and-record' };
}

export class IosAudioSession implements AudioSessionService {
  readonly message$ = new Subject<string>();
  readonly errorMessage$ = new Subject<string>();
  private readonly plugin = nativePort('AudioSession', {} as AudioSessionPort);
  private listeners: Promise<PluginListenerHandle>[] = [];
  private isConfigured = false;

  /** Sets the sound up as for a call: iOS then moves it to Bluetooth or headphones once they are connected. */
  config(): Promise<void> {
    if (this.isConfigured) return Promise.resolve();
    try {
      // Throws where the web view has no audioSession, since the property is then undefined; the
      // catch turns that into a message.
      (navigator as unknown as NavigatorWithAudioSession).audioSession.type = 'play-and-record';
      // Set only after the assignment has worked, so a later call tries again after a failure.
      this.isConfigured = true;
    } catch (error) {
      this.errorMessage$.next(`Failed to configure audio session: ${String(error)}`);
    }
    return Promise.resolve();
  }

  async register(observer: AudioSessionObserver): Promise<void> {
    const listeners = [
      this.plugin.addListener('routeChanged', ({ reason }) => {
        this.message$.next(`Audio session route changed: ${reason}`);
        observer.audioRouteChanged?.(reason);
      }),
      this.plugin.addListener('interruption', ({ type }) => {
        this.errorMessage$.next(`Audio session interrupted: ${type}`);
        observer.audioInterrupted?.(type);
      }),
    ];
    // Stored as promises before the wait, so that a reset in the meantime still finds listeners
    // whose handles haven't arrived yet.
    this.listeners.push(...listeners);
    await Promise.all(listeners);
  }

  reset(): void {
    // Each handle is removed once it is there; reset itself doesn't wait for that.
    for (const listener of this.listeners) void listener.then((handle) => handle.remove());
    this.listeners = [];
  }

  /** @uncalled */
  overrideAudioToSpeaker(): Promise<void> {
    return this.override('speaker');
  }

  /** @uncalled */
  overrideAudioToDefault(): Promise<void> {
    return this.override('default');
  }

  /** @uncalled */
  async getCurrentOutputs(): Promise<AudioOutput[]> {
    try {
      const { outputs } = await this.plugin.currentOutputs();
      const known = outputs.filter((output) => output !== null);
      // For outputs of [null], known is empty, join gives an empty text and the message says None.
      this.message$.next(`Current audio outputs: ${known.join(', ') || 'None'}`);
      return known;
    } catch (error) {
      this.errorMessage$.next(`Failed to get current audio outputs: ${String(error)}`);
      return [];
    }
  }

  /**
   * Resolves in any case. A call that the plugin answers with success false is reported on
   * message$; only a rejected one goes to errorMessage$.
   */
  private async override(type: OutputOverrideType): Promise<void> {
    try {
      const { success, message } = await this.plugin.overrideOutput({ type });
      this.message$.next(`Override audio to ${type}: ${String(success)} - ${message}`);
    } catch (error) {
      this.errorMessage$.next(`Failed to override audio to ${type}: ${String(error)}`);
    }
  }
}
