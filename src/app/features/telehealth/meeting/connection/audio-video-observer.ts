/*
 * Turns the meeting library's callbacks about connection, metrics and pictures into store actions,
 * meeting events, event log entries and observables. An attempt to connect begins with
 * audioVideoDidStartConnecting and ends in audioVideoDidStart or audioVideoDidStop. In between,
 * reconnecting$ tells whether a lost connection is being restored: it ends the countdown of that
 * attempt, and decides whether a removed tile leaves the store. Tiles that stay in the store
 * because of it are cleared when the list of remote sources changes. Metrics pass through
 * availableIncomingBitrate$, whose throttled subscription feeds the log and the video preference
 * manager.
 */
import { inject, Injectable } from '@angular/core';
import {
  type AudioVideoObserver as MeetingObserver,
  type ClientMetricReport,
  type ConnectionHealthData,
  type MeetingSessionStatus,
  MeetingSessionStatusCode,
  type MeetingSessionVideoAvailability,
  type VideoSource,
  type VideoTileState,
} from 'amazon-chime-sdk-js';
import { BehaviorSubject, filter, Subject, type Subscription, takeUntil, throttleTime, timer } from 'rxjs';
import { EnvironmentToken } from '../../../../core/config/environment';
import { AppLogger } from '../../../../core/logging/app-logger';
import { isContentAttendee } from '../../visits/attendee-identity';
import { defaultMeetingConfiguration } from '../../visits/meeting-configuration';
import { MeetingEventName, meetingEventSubject } from '../../visits/meeting-events';
import { isSessionEndedStatusCode, summarizeSessionStatus } from '../../visits/meeting-status';
import { SignalStrengthMonitoringService } from '../../visits/signal-strength-monitoring-service';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { AttendeeService } from '../attendees/attendee-service';
import { AudioVideoController } from '../devices/audio-video-controller';
import { DeviceChangeObserver } from '../devices/device-change-observer';
import { TelehealthEventLog } from '../event-log/telehealth-event-log';
import { MeetingMediaService } from './meeting-media-service';
import type { VideoMetrics } from './video-stats-overlay';

/**
 * The literal names give MediaMetrics its keys, and metricsDidReceive copies just these out of a
 * report, so a name added here reaches both.
 */
const observedMetrics = [
  'availableOutgoingBitrate',
  'availableIncomingBitrate',
  'audioSpeakerDelayMs',
  'videoPacketSentPerSecond',
  'videoUpstreamBitrate',
  'audioDecoderLoss',
  'audioDownstreamJitterMs',
  'audioPacketLossPercent',
  'audioPacketsReceived',
  'audioPacketsReceivedFractionLoss',
  'audioPacketsSent',
  'audioUpstreamJitterMs',
  'audioUpstreamRoundTripTimeMs',
  'currentRoundTripTimeMs',
  'nackCountReceivedPerSecond',
] as const;
/**
 * A metric that a report lacks is stored as a key with the value undefined: check the value, not
 * whether the key exists.
 */
export type MediaMetrics = Partial<Record<(typeof observedMetrics)[number], number>>;

/** Tells the visit what the meeting library reports about connection and pictures. */
@Injectable({ providedIn: 'root' })
export class AudioVideoObserver implements MeetingObserver {
  private readonly store = inject(TelehealthStore);
  private readonly media = inject(MeetingMediaService);
  private readonly controller = inject(AudioVideoController);
  private readonly attendees = inject(AttendeeService);
  private readonly devices = inject(DeviceChangeObserver);
  private readonly signalStrength = inject(SignalStrengthMonitoringService);
  private readonly eventLog = inject(TelehealthEventLog);
  private readonly logger = inject(AppLogger);
  /**
   * Read once, when the service is created.
   */
  private readonly isDebugging = inject(EnvironmentToken).featureFlags.TELEHEALTH_IN_APP_DEBUGGER;
  /**
   * These are signals: calling one inside a callback gives the store's value of that moment, not
   * the value at creation.
   */
  private readonly activeSession = this.store.selectSignal(TelehealthSelectors.activeSession);
  private readonly mySessionData = this.store.selectSignal(TelehealthSelectors.mySessionData);
  private readonly videoTileStates = this.store.selectSignal(TelehealthSelectors.videoTileStates);
  private readonly defaultConfig = defaultMeetingConfiguration();
  /**
   * The countdown of the latest reconnect, kept so that the next attempt can cancel it.
   */
  private reconnectTimeout: Subscription | undefined;

  /**
   * True from the start of a reconnect until the meeting starts or stops. New subscribers get the
   * current value at once, which the countdown relies on.
   */
  readonly reconnecting$ = new BehaviorSubject(false);
  /** Emits each time sound and picture are connected. */
  readonly meetingConnected$ = new Subject<true>();
  /**
   * Emits last in audioVideoDidStop, after the store actions have been dispatched.
   */
  readonly meetingStopped$ = new Subject<MeetingSessionStatusCode>();
  /**
   * Holds all observed metrics, not only the incoming bitrate, and null until the first report.
   */
  readonly availableIncomingBitrate$ = new BehaviorSubject<MediaMetrics | null>(null);
  /** Only for the debugger. */
  readonly webRTCStats$ = new Subject<VideoMetrics>();

  constructor() {
    // The initial null is dropped before the throttle, so it can't use up the first window. The
    // throttle lets the first report through and drops those of the next 5 seconds: with reports
    // at 0, 2, 4 and 6 seconds, those at 0 and 6 are handled.
    this.availableIncomingBitrate$
      .pipe(
        filter((metrics) => metrics !== null),
        throttleTime(5000),
      )
      .subscribe((metrics) => {
        this.record('metricsDidReceive', metrics);
        const { availableIncomingBitrate } = metrics;
        // A bitrate of 0 is a measurement and is passed on; only a missing one is skipped.
        if (availableIncomingBitrate !== undefined)
          this.media.videoPreferenceManager?.adjustPreferenceOnBandwidthUpdate(availableIncomingBitrate);
      });
  }

  // ---------- connection ----------

  audioVideoDidStartConnecting(reconnecting: boolean): void {
    // Each attempt starts its own countdown. Without this, the timer of an earlier attempt could
    // fire during a later one, as reconnecting$ stays true between them.
    this.reconnectTimeout?.unsubscribe();
    this.record('audioVideoDidStartConnecting', { reconnecting });
    if (reconnecting) {
      this.logger.warn('ChimeService | audioVideoDidStartConnecting | reconnecting');
      // Must come before the countdown starts: takeUntil gets the current value on subscribing,
      // and a false would end the timer at once.
      this.reconnecting$.next(true);
      this.media.keepLastPictures();
      this.reconnectTimeout = this.leaveDroppedSessionAfterReconnectTimeout$();
      this.publish(MeetingEventName.audioVideoReconnecting);
    }
    // From here on, a first connection and a reconnect are treated alike.
    this.controller.markConnecting();
    this.controller.restartAudioInput();
  }

  /**
   * Doesn't leave by itself: if reconnecting$ hasn't turned false when the configured time is
   * over, it logs and publishes reconnectTimeout.
   */
  leaveDroppedSessionAfterReconnectTimeout$(): Subscription {
    return timer(this.defaultConfig.reconnectTimeoutMs)
      .pipe(takeUntil(this.reconnecting$.pipe(filter((isReconnecting) => !isReconnecting))))
      .subscribe(() => {
        const name = MeetingEventName.reconnectTimeout;
        this.eventLog.addTelehealthEventLogs(name, this.eventLog.defaultChimeEventAttributes());
        this.publish(name);
      });
  }

  audioVideoDidStart(): void {
    // Ends the countdown, and lets removed tiles leave the store again.
    this.reconnecting$.next(false);
    // Not awaited: the steps below run without waiting for the controller to finish.
    void this.controller.markConnected();
    this.devices.markAudioVideoStarted();
    this.publish(MeetingEventName.connectedToAudioDevice);
    this.record('audioVideoDidStart');
    this.store.dispatch(TelehealthActions.UPDATE_SESSION_READY({ ready: true }));
    // Comes last, so that subscribers run after the session has been marked ready.
    this.meetingConnected$.next(true);
  }

  audioVideoDidStop(sessionStatus: MeetingSessionStatus): void {
    const { sessionStatusCode: chimeStatusCode, ...description } = summarizeSessionStatus(sessionStatus);
    this.record('audioVideoDidStop', { chimeStatusCode, ...description });
    this.publish(MeetingEventName.audioVideoDidStop, { chimeStatusCode, ...description });
    this.leave(chimeStatusCode);
    // Also ends a running countdown, so that no reconnectTimeout follows a meeting that has
    // already stopped.
    this.reconnecting$.next(false);
    this.store.dispatch(TelehealthActions.CHIME_STATUS_RECEIVED({ status: chimeStatusCode }));
    this.meetingStopped$.next(chimeStatusCode);
  }

  connectionHealthDidChange(health: ConnectionHealthData): void {
    this.signalStrength.updateFromConnectionHealth(health);
  }

  connectionDidBecomeGood(): void {
    this.record('connectionDidBecomeGood');
    this.publish(MeetingEventName.connectionDidBecomeGood);
    this.signalStrength.reset();
  }

  connectionDidBecomePoor(): void {
    this.publish(MeetingEventName.connectionDidBecomePoor);
    this.logger.info('ChimeService | connectionDidBecomePoor');
    this.record('connectionDidBecomePoor');
  }

  /**
   * Only passes the suggestion on; the patient's video isn't stopped here.
   */
  connectionDidSuggestStopVideo(): void {
    this.record('connectionDidSuggestStopVideo');
    this.publish(MeetingEventName.connectionDidSuggestStopVideo);
  }

  metricsDidReceive(report: ClientMetricReport): void {
    const all = report.getObservableMetrics();
    // Every report is emitted here. The slowing down belongs to the constructor's subscription, so
    // other subscribers must expect the full rate.
    this.availableIncomingBitrate$.next(Object.fromEntries(observedMetrics.map((name) => [name, all[name]])));
    if (this.isDebugging) this.webRTCStats$.next(report.getObservableVideoMetrics());
  }

  // ---------- pictures ----------

  videoTileDidUpdate(tile: VideoTileState): void {
    this.logger.log('ChimeService | videoTileDidUpdate', tile);
    const { tileId, boundAttendeeId, boundExternalUserId, active, paused } = tile;
    this.record('videoTileDidUpdate', { tileId, boundAttendeeId, active, paused });
    // Compared with null, because a plain truth test would also drop an id of 0.
    if (tileId === null) return;
    // Stored before the check of the attendee, so the patient's own tile id is known even while
    // nobody is bound to the tile.
    if (tile.localTile) this.store.dispatch(TelehealthActions.MY_SESSION_MODIFIED({ tileId }));
    if (!boundAttendeeId || !boundExternalUserId) {
      this.logger.warn(
        'ChimeService | videoTileDidUpdate | boundAttendeeId or oundExternalUserId is missed or null.',
        tile,
      );
      return;
    }
    if (boundAttendeeId === `${this.mySessionData().attendeeId}#content`) return; // the patient's own shared screen
    // Dispatched for each such update, not just the first: changes of active and paused reach the
    // store the same way.
    this.store.dispatch(
      TelehealthActions.ADD_VIDEO_STATE({ tileId, boundAttendeeId, boundExternalUserId, active, paused }),
    );
    // A late update mustn't bring back somebody who has left, and a shared screen isn't a
    // participant of its own.
    if (!tile.isContent && !this.attendees.hasLeft(boundAttendeeId))
      this.attendees.addAttendee(boundAttendeeId, boundExternalUserId, this.activeSession());
  }

  videoTileWasRemoved(tileId: number): void {
    this.logger.log('ChimeService | videoTileWasRemoved | tileId', tileId);
    this.record('videoTileWasRemoved', tileId);
    // While the connection is lost, the last picture stays until a new one comes.
    if (!this.reconnecting$.value) this.store.dispatch(TelehealthActions.REMOVE_VIDEO_STATE({ tileId }));
    // Published even if the picture was kept, so the event doesn't prove that the tile has left
    // the store.
    this.publish(MeetingEventName.videoTileWasRemoved, { tileId });
  }

  remoteVideoSourcesDidChange(sources: VideoSource[]): void {
    this.media.videoPreferenceManager?.setVideoSource(sources).ensureOptimalPreferences();
    this.forgetLostPictures(sources);
    // Only the first shared screen counts. If there is none, the sharing attribute stays as it
    // was.
    const shared = sources.find(({ attendee }) => isContentAttendee(attendee.attendeeId));
    if (shared)
      this.store.dispatch(TelehealthActions.UPDATE_SHARING_ATTRIBUTE({ attendeeId: shared.attendee.attendeeId }));
  }

  videoAvailabilityDidChange(availability: MeetingSessionVideoAvailability): void {
    this.logger.info('ChimeService | videoAvailabilityDidChange | availability', availability);
    this.record('videoAvailabilityDidChange', availability);
  }

  videoSendDidBecomeUnavailable(): void {
    this.record('videoSendDidBecomeUnavailable');
    this.publish(MeetingEventName.videoSendDidBecomeUnavailable);
  }

  encodingSimulcastLayersDidChange(layers: unknown): void {
    this.logger.info('encodingSimulcastLayersDidChange', layers);
  }

  /** Removes pictures that others stopped sending while the connection was lost. */
  private forgetLostPictures(sources: readonly VideoSource[]): void {
    // Catches up on what videoTileWasRemoved skips during a reconnect. If A and B are sending and
    // the store has tiles of the patient, A and C, only C's is removed.
    const senders = new Set(sources.map(({ attendee }) => attendee.attendeeId));
    // The library lists only remote sources, so without this line the patient's own picture would
    // be removed.
    senders.add(this.mySessionData().attendeeId);
    for (const { tileId, boundAttendeeId } of this.videoTileStates().data)
      if (!senders.has(boundAttendeeId)) this.store.dispatch(TelehealthActions.REMOVE_VIDEO_STATE({ tileId }));
  }

  private leave(code: MeetingSessionStatusCode): void {
    // A provider who hangs up in the same moment ends nothing more: the next visit may have begun.
    const hasLeft = code === MeetingSessionStatusCode.Left || !this.controller.audioVideo;
    // Tested before the code's other meanings: if the controller has no audioVideo any more, even
    // a code for an ended session only closes the media and dispatches no leaving action.
    if (hasLeft) {
      this.logger.info('ChimeService | audioVideoDidStop | You left the session');
      void this.media.closeSession();
    } else if (isSessionEndedStatusCode(code)) {
      // The meeting is over for everybody, so the code goes along with a forced leave.
      this.store.dispatch(TelehealthActions.FORCED_LEAVE_MEETING({ chimeStatusCode: code }));
    } else if (code === MeetingSessionStatusCode.AudioAttendeeRemoved) {
      // The same action that a provider's message to remove this patient leads to.
      this.store.dispatch(TelehealthActions.KICKED_BY_HOST());
    } else {
      // Takes whatever code the branches above don't name, and passes it on with the action.
      this.store.dispatch(TelehealthActions.LEAVE_MEETING({ chimeStatusCode: code }));
    }
  }

  /**
   * The name is spread in last, so a field called eventName can't replace it.
   */
  private publish(eventName: MeetingEventName, fields: object = {}): void {
    meetingEventSubject.next({ ...fields, eventName });
  }

  private record(operation: string, ...values: unknown[]): void {
    this.eventLog.record('AudioVideoObserver', operation, ...values);
  }
}
