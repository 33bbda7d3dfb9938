/*
 * Chooses the audio session by the platform that Capacitor reports: iOS and Android have their
 * own, and anything else, such as the web, gets the no-op one. Each call creates a new object.
 */
import { Capacitor } from '@capacitor/core';
import { AndroidAudioSession } from './android-audio-session';
import type { AudioSessionService } from './audio-session-service';
import { IosAudioSession } from './ios-audio-session';
import { NoopAudioSession } from './noop-audio-session';

export const AudioSessionFactory = {
  create(): AudioSessionService {
    switch (Capacitor.getPlatform()) {
      case 'ios':
        return new IosAudioSession();
      case 'android':
        return new AndroidAudioSession();
      default:
        return new NoopAudioSession();
    }
  },
};
