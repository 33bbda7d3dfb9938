/*
 * Plays the meeting library in specs. A proxy answers any method name and writes the call down in
 * `calls`, while the callbacks that the app subscribes are kept, so that a spec can report events
 * by calling them. The providers swap the session factory, so the same proxy is both the session's
 * `audioVideo` and the device controller. A spec registers `providers` with the TestBed first and
 * then calls `prepare`, which injects from it.
 */
import { TestBed } from '@angular/core/testing';
import type {
  AudioVideoFacade,
  AudioVideoObserver,
  DataMessage,
  DeviceControllerBasedMediaStreamBroker,
  RealtimeSubscribeToAttendeeIdPresenceCallback,
} from 'amazon-chime-sdk-js';
import { appEnvironment, EnvironmentToken } from '../../../../core/config/environment';
import { AppLogger } from '../../../../core/logging/app-logger';
import type { MediaDevice } from '../../visits/telehealth-state';
import { AudioVideoController } from '../devices/audio-video-controller';
import { createMeetingSession, type VisitSession } from './create-meeting-session';
import { MeetingMediaService } from './meeting-media-service';

const nothing = () => undefined;

type Operation = keyof AudioVideoFacade | 'destroy';

/** Stands for the meeting library in unit specs. */
export class FakeMeeting {
  /**
   * One entry for each call on `library`: the method's name and its string arguments, such as
   * 'startAudioInput phone'.
   */
  readonly calls: string[] = [];
  microphones: MediaDevice[] = [{ kind: 'audioinput', deviceId: 'phone', label: 'Phone' }];
  cameras: MediaDevice[] = [{ kind: 'videoinput', deviceId: 'front', label: 'Front camera' }];
  loudspeakers: MediaDevice[] = [];
  /** What the system does when a device is started. */
  open: (device: unknown) => Promise<unknown> = () => Promise.resolve();
  /** The track of the microphone in use. */
  track = { enabled: true };
  isMuted = false;
  /**
   * Empty until the app calls `addObserver`, so an optional call on it does nothing before that. A
   * later observer replaces the earlier one.
   */
  observer: AudioVideoObserver = {};
  presence: RealtimeSubscribeToAttendeeIdPresenceCallback = () => undefined;
  readonly topics = new Map<string, (message: DataMessage) => void>();
  /** Each runs until its callback is unsubscribed. */
  readonly speakerSearches = new Set<unknown>();

  /**
   * Holds just the methods that need an effect or a result. A call to any other name is still
   * recorded and gives undefined.
   */
  private readonly answers: Partial<Record<Operation, (...input: never[]) => unknown>> = {
    addObserver: (observer: AudioVideoObserver) => (this.observer = observer),
    realtimeSubscribeToAttendeeIdPresence: (callback: RealtimeSubscribeToAttendeeIdPresenceCallback) =>
      (this.presence = callback),
    realtimeSubscribeToReceiveDataMessage: (topic: string, callback: (message: DataMessage) => void) =>
      this.topics.set(topic, callback),
    subscribeToActiveSpeakerDetector: (_: unknown, callback: unknown) => this.speakerSearches.add(callback),
    unsubscribeFromActiveSpeakerDetector: (callback: unknown) => this.speakerSearches.delete(callback),
    realtimeMuteLocalAudio: () => (this.isMuted = true),
    realtimeUnmuteLocalAudio: () => (this.isMuted = false),
    realtimeIsLocalAudioMuted: () => this.isMuted,
    listAudioInputDevices: () => Promise.resolve(this.microphones),
    listVideoInputDevices: () => Promise.resolve(this.cameras),
    listAudioOutputDevices: () => Promise.resolve(this.loudspeakers),
    // Waits for `open`, so a spec can hold or fail the start. Each start makes a new enabled
    // track.
    startAudioInput: async (device: unknown) => {
      await this.open(device);
      this.track = { enabled: true };
      return { getAudioTracks: () => [this.track] };
    },
    startVideoInput: (device: unknown) => this.open(device),
    hasStartedLocalVideoTile: () => false,
    getAllVideoTiles: () => [],
    getAllRemoteVideoTiles: () => [],
  };

  /**
   * Every property read gives a new function, even `then`, so a promise resolved with this proxy
   * would never settle.
   */
  readonly library = new Proxy({} as AudioVideoFacade & DeviceControllerBasedMediaStreamBroker, {
    get:
      (_, operation) =>
      (...input: never[]) => {
        this.calls.push([operation, ...input.filter((one) => typeof one === 'string')].join(' '));
        return this.answers[operation as Operation]?.(...input);
      },
  });

  readonly providers = [
    { provide: EnvironmentToken, useValue: appEnvironment },
    { provide: AppLogger, useValue: { log: nothing, info: nothing, warn: nothing, error: nothing } },
    {
      provide: createMeetingSession,
      useValue: (configuration: VisitSession['configuration']) => ({
        configuration,
        audioVideo: this.library,
        // Leaves no trace in `calls`; a 'destroy' found there was called on `library`.
        destroy: () => Promise.resolve(),
      }),
    },
  ];

  /** Sets up the devices, as `VisitPreparation` does. */
  prepare(): MeetingMediaService {
    const media = TestBed.inject(MeetingMediaService);
    media.init(false);
    // Has to follow `init`, which puts a real device controller in this place.
    TestBed.inject(AudioVideoController).deviceController = this.library;
    return media;
  }
}
