/*
 * Joins a telehealth meeting in a fixed order: saved attendees are cleared, a session is built on
 * the existing device controller, the local attendee is announced, audio devices are chosen, and
 * only then does the meeting start. The session and video elements live in `MeetingMediaService`,
 * so `disconnect` can also clean up a join that is half done. An `AbortController` for each
 * attempt links the two paths: leaving aborts it, and the pending join rejects with that reason.
 */
import { inject, Injectable } from '@angular/core';
import {
  AudioProfile,
  type AudioVideoFacade,
  DefaultBrowserBehavior,
  type MeetingSessionConfiguration,
} from 'amazon-chime-sdk-js';
import { firstValueFrom, fromEvent, map, merge, startWith, Subject, Subscription, throttleTime } from 'rxjs';
import type { JoinSessionResponse, MeetingRoom } from '../../../../api/telehealth/join';
import { wait } from '../../../../base/helpers/wait';
import { EnvironmentToken } from '../../../../core/config/environment';
import { AppLogger } from '../../../../core/logging/app-logger';
import { readyInTime } from '../../devices/ready-in-time';
import { getParticipantDisplayName } from '../../visits/attendee-identity';
import { getBrowserCapabilities } from '../../visits/browser-capabilities';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { AttendeeService } from '../attendees/attendee-service';
import { VideoPreferenceManager } from '../attendees/video-preference-manager';
import { AudioVideoController } from '../devices/audio-video-controller';
import { VoiceFocusService } from '../effects/voice-focus-service';
import { TelehealthEventLog } from '../event-log/telehealth-event-log';
import { AttendeePresence } from './attendee-presence';
import { AudioVideoObserver } from './audio-video-observer';
import { createMeetingSession, type VisitSession } from './create-meeting-session';
import { MeetingLogger } from './meeting-logger';
import { MeetingMediaService } from './meeting-media-service';
import { MeetingObservers } from './meeting-observers';
import { createSessionConfiguration } from './session-configuration';
import { VideoCodecManager } from './video-codec-manager';
import { VideoStatsOverlay } from './video-stats-overlay';

/**
 * Identifies the patient within one connection. The consent service keeps the latest value and
 * sends an empty string to the practice where `appointmentUid` is undefined.
 */
export interface LocalAttendee {
  readonly attendee: { readonly attendeeId: string; readonly name: string | null };
  readonly sessionId: string;
  readonly appointmentUid: string | undefined;
}

/** Takes the patient into a meeting, and out of it again with everything switched off. */
@Injectable({ providedIn: 'root' })
export class RoomConnectionService {
  private readonly store = inject(TelehealthStore);
  private readonly createSession = inject(createMeetingSession);
  private readonly chimeService = inject(MeetingMediaService);
  private readonly videoCodecManager = inject(VideoCodecManager);
  private readonly voiceFocus = inject(VoiceFocusService);
  private readonly controller = inject(AudioVideoController);
  private readonly attendees = inject(AttendeeService);
  private readonly presence = inject(AttendeePresence);
  private readonly observers = inject(MeetingObservers);
  private readonly audioVideoObserver = inject(AudioVideoObserver);
  private readonly videoStatsOverlay = inject(VideoStatsOverlay);
  private readonly isDebugging = inject(EnvironmentToken).featureFlags.TELEHEALTH_IN_APP_DEBUGGER;
  private readonly eventLog = inject(TelehealthEventLog);
  private readonly meetingLogger = inject(MeetingLogger);
  private readonly logger = inject(AppLogger);
  private readonly state = this.store.selectSignal(TelehealthSelectors.state);

  /** Subscriptions that end with the meeting. */
  private subscriptions = Subscription.EMPTY;
  /** Aborted when the patient leaves while joining. */
  private joining = new AbortController();

  /** Emits once for each connection. */
  readonly localAttendeeAdded$ = new Subject<LocalAttendee>();

  /** @uncalled */
  get attendeeId(): string | null {
    return this.chimeService.attendeeId;
  }

  /** Resolves when sound and picture are connected. Fails after half a minute without a connection. */
  async connectToRoom(session: JoinSessionResponse, outsideWaitingRoom = false): Promise<void> {
    this.meetingLogger.info(`ChimeService | connectToRoom | session ${session.sessionId}`);
    // An aborted controller stays aborted, so each attempt needs a new one. The local `signal`
    // belongs to this attempt even if the field is replaced later.
    const { signal } = (this.joining = new AbortController());
    this.forgetSavedAttendees();
    const meeting = this.initializeMeetingSession(session.room);
    const { audioVideo } = meeting;
    this.connectAttendees(session, !outsideWaitingRoom);
    await this.connectAudioVideo(audioVideo, outsideWaitingRoom);
    // Catches a patient who left while the devices were being chosen. `untilConnected` only hears
    // abort events still to come, so without this check the meeting would start after the patient
    // had gone.
    signal.throwIfAborted();

    // Called before `start()` and awaited after it: the async method subscribes synchronously, so
    // a connection or stop reported early isn't missed.
    const connected = this.untilConnected(signal);
    audioVideo.start();
    this.observers.add(meeting);
    await connected;

    // The menu is read only now, so a camera switched on or off while joining counts. Not awaited:
    // a slow camera doesn't hold up the join.
    if (this.state().menu.camera) void this.controller.startCamera();
    // Must be a new subscription before anything is added: `Subscription.EMPTY` is already closed
    // and would end whatever is added to it at once.
    this.subscriptions = this.followTurns();
    if (this.isDebugging) this.subscriptions.add(this.enableRealtimeDebugger(audioVideo));
  }

  /** Never fails: whatever goes wrong on the way, camera and microphone are off afterwards. */
  async disconnect(): Promise<void> {
    // Comes before the meeting is stopped, so a join still waiting rejects with this reason and
    // not with a stop code. Once connected, nothing listens to the signal any more and the abort
    // has no effect.
    this.joining.abort(new Error('The patient has left'));
    this.subscriptions.unsubscribe();
    this.chimeService.videoElements.clear();
    try {
      // There is no session yet if the patient leaves before one was created. An error in `leave`
      // is caught here so that `switchOff` still runs.
      if (this.chimeService.chimeSession) this.leave(this.chimeService.chimeSession);
    } catch (error) {
      this.logger.error('RoomConnectionService.disconnect error', error);
    }
    await this.switchOff();
  }

  /** Empties the lists that a resumed visit has kept: some people have left since. */
  private forgetSavedAttendees(): void {
    const { participants, videoTileStates } = this.state();
    for (const { attendeeId } of participants.data)
      this.store.dispatch(TelehealthActions.REMOVE_PATICIPANT({ attendeeId }));
    for (const { tileId } of videoTileStates.data)
      this.store.dispatch(TelehealthActions.REMOVE_VIDEO_STATE({ tileId }));
  }

  private initializeMeetingSession(room: MeetingRoom): VisitSession {
    const { deviceController } = this.chimeService;
    // The device controller has to exist before joining, because the session is built on it.
    if (!deviceController) throw new Error('The visit has no devices yet');
    const { configuration, downlinkPolicy } = createSessionConfiguration(room, this.meetingLogger);
    // Gets the same policy object that the configuration holds, so the manager and the session
    // share one downlink policy.
    this.chimeService.videoPreferenceManager = new VideoPreferenceManager(this.meetingLogger, downlinkPolicy);

    const session = this.createSession(configuration, this.meetingLogger, deviceController);
    this.chimeService.chimeSession = session;
    session.audioVideo.setAudioProfile(AudioProfile.fullbandSpeechMono());
    session.audioVideo.setContentAudioProfile(AudioProfile.fullbandSpeechMono());
    this.videoCodecManager.setVideoCodecPreferences(session);
    this.videoCodecManager.setupConfiguration(configuration, room.attendee.attendeeId, this.meetingLogger);
    this.voiceFocus.setupConfiguration(room.meeting.meetingFeatures?.audio?.echoReduction?.value);
    void this.logConnection(room, configuration);
    return session;
  }

  /** Not awaited: a visit doesn't wait for its log. */
  private async logConnection(room: MeetingRoom, configuration: MeetingSessionConfiguration): Promise<void> {
    // The caller drops this promise, so an error has to be caught here or it would become an
    // unhandled rejection.
    try {
      await this.eventLog.setDefaultChimeEventAttributes(room, configuration);
      const attributes = this.eventLog.defaultChimeEventAttributes();
      const navigator = await getBrowserCapabilities(new DefaultBrowserBehavior());
      this.eventLog.addTelehealthEventLogs('ConnectToRoom', attributes, { navigator });
    } catch (error) {
      this.logger.error('Failed to log the connection', error);
    }
  }

  private connectAttendees(session: JoinSessionResponse, isWaitingRoom: boolean): void {
    const { sessionId, appointmentUid, room } = session;
    const { attendeeId, externalUserId, joinToken } = room.attendee;
    this.store.dispatch(TelehealthActions.MY_SESSION_MODIFIED({ attendeeId, externalUserId, joinToken }));
    this.attendees.addAttendee(attendeeId, externalUserId, session, true);
    const name = getParticipantDisplayName(externalUserId, session);
    // Announced before the meeting starts, so the consent service knows who is answering. A plain
    // `Subject` replays nothing: a later subscriber misses this connection.
    this.localAttendeeAdded$.next({ attendee: { attendeeId, name }, sessionId, appointmentUid });
    this.presence.start(session, isWaitingRoom);
  }

  private async connectAudioVideo(audioVideo: AudioVideoFacade, outsideWaitingRoom: boolean): Promise<void> {
    this.controller.init(audioVideo);
    await readyInTime(this.chooseAudioDevices());
    // In the waiting room no audio element is bound here, and the devices are chosen all the same.
    if (outsideWaitingRoom) await this.controller.bindAudioElement();
    if (this.state().menu.muted) audioVideo.realtimeMuteLocalAudio();
    else this.controller.unmuteLocalAudio();
  }

  private async chooseAudioDevices(): Promise<void> {
    // One after the other: if choosing the output fails, the input isn't tried.
    await this.controller.chooseAudioOutput();
    await this.controller.chooseAudioInputDevice();
  }

  private async untilConnected(signal: AbortSignal): Promise<void> {
    // Both ways of ending are turned into `Error` values, so that one `firstValueFrom` can race
    // them against the connection. A stop with code 6 arrives as the error "The meeting stopped
    // with 6", differs from `true` and is thrown. If `true` comes first the method returns, and
    // `firstValueFrom` drops all three sources.
    const ended$ = merge(
      this.audioVideoObserver.meetingStopped$.pipe(
        map((code) => new Error(`The meeting stopped with ${String(code)}`)),
      ),
      fromEvent(signal, 'abort').pipe(map(() => signal.reason as Error)),
    );
    const failure = await firstValueFrom(merge(this.audioVideoObserver.meetingConnected$, ended$));
    if (failure !== true) throw failure;
  }

  private followTurns(): Subscription {
    // `startWith` makes the first sync happen at once; later ones follow each resize of the
    // window, which turning a phone also causes.
    return fromEvent(window, 'resize')
      .pipe(startWith(null))
      .subscribe(() => {
        this.chimeService.syncDeviceInfo();
      });
  }

  private enableRealtimeDebugger(audioVideo: AudioVideoFacade): Subscription {
    // Lets the first measurement through and drops the rest of that second: of measurements at 0,
    // 400 and 1100 ms, the overlay gets those at 0 and 1100.
    const metrics$ = this.audioVideoObserver.webRTCStats$.pipe(throttleTime(1000));
    const { videoPreferenceManager } = this.chimeService;
    if (!videoPreferenceManager) return Subscription.EMPTY;
    return this.videoStatsOverlay.show(this.meetingLogger, audioVideo, metrics$, videoPreferenceManager);
  }

  /**
   * Runs inside the `try` of `disconnect`: a step that throws skips the ones after it here, but
   * not `switchOff`.
   */
  private leave(meeting: VisitSession): void {
    this.observers.remove(meeting);
    this.controller.unbindAudioElement();
    meeting.audioVideo.stopLocalVideoTile();
    meeting.audioVideo.stop();
  }

  private async switchOff(): Promise<void> {
    this.controller.muteLocalAudio();
    this.chimeService.unbindAllVideoTiles();
    // Waits three seconds at most, since the system may still be asking about the camera.
    const devices = [this.voiceFocus.stopIfExists(), this.controller.stopCamera(), this.controller.release()];
    // `allSettled` keeps one failing device from ending the wait for the others. If the camera
    // takes five seconds to stop, this returns after three and the stopping goes on in the
    // background.
    await Promise.race([Promise.allSettled(devices), wait(3000)]);
  }
}
