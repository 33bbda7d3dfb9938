/*
 * Connects a meeting session to the parts of the app that listen to it, and disconnects them when
 * the visit is left. `add` and `remove` are a pair and must get the same session. What the library
 * reports goes straight to the observers, or through the two handlers at the end to the store and
 * the attendee list. Data messages first pass `receive`, which uses two time marks to drop those
 * already heard before a lost connection.
 */
import { inject, Injectable } from '@angular/core';
import { type DataMessage, DefaultActiveSpeakerPolicy } from 'amazon-chime-sdk-js';
import { filter } from 'rxjs';
import { AppLogger } from '../../../../core/logging/app-logger';
import { AudioSessionService } from '../../devices/audio-session-service';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthStore } from '../../visits/telehealth-store';
import { AttendeeService } from '../attendees/attendee-service';
import { ContentShareObserver } from '../attendees/content-share-observer';
import { MeetingEventObserver } from '../attendees/meeting-event-observer';
import { DeviceChangeObserver } from '../devices/device-change-observer';
import { AttendeePresence } from './attendee-presence';
import { AudioVideoObserver } from './audio-video-observer';
import type { VisitSession } from './create-meeting-session';
import { DataTopicHandler } from './data-topic-handler';
import { MeetingMediaService } from './meeting-media-service';
import { VideoDownlinkObserver } from './video-downlink-observer';

@Injectable({ providedIn: 'root' })
export class MeetingObservers {
  private readonly audioVideoObserver = inject(AudioVideoObserver);
  private readonly deviceChangeObserver = inject(DeviceChangeObserver);
  private readonly videoDownlinkObserver = inject(VideoDownlinkObserver);
  private readonly contentShareObserver = inject(ContentShareObserver);
  private readonly meetingEventObserver = inject(MeetingEventObserver);
  private readonly presence = inject(AttendeePresence);
  private readonly topics = inject(DataTopicHandler);
  private readonly attendees = inject(AttendeeService);
  private readonly media = inject(MeetingMediaService);
  private readonly audioSession = inject(AudioSessionService);
  private readonly store = inject(TelehealthStore);
  private readonly logger = inject(AppLogger);
  /** When the newest message was sent, now and before the connection was last lost. */
  private heardUntil = 0;
  private heardBeforeLoss = 0;

  constructor() {
    // Copies the mark each time a reconnection begins; `false` is filtered out, so the end of one
    // leaves the mark alone. The subscription is made once and serves all sessions.
    this.audioVideoObserver.reconnecting$.pipe(filter(Boolean)).subscribe(() => {
      this.heardBeforeLoss = this.heardUntil;
    });
  }

  add({ audioVideo, configuration, eventController }: VisitSession): void {
    // Both marks start again for each session, so a patient who comes back also reads messages
    // that were sent during the earlier visit.
    this.heardUntil = this.heardBeforeLoss = 0;
    audioVideo.addObserver(this.audioVideoObserver);
    audioVideo.addDeviceChangeObserver(this.deviceChangeObserver);
    void this.audioSession.register(this.deviceChangeObserver);
    audioVideo.realtimeSubscribeToAttendeeIdPresence(this.presence.report);
    audioVideo.subscribeToActiveSpeakerDetector(new DefaultActiveSpeakerPolicy(), this.speakersHandler);
    // Wraps each topic's handler, so that no message reaches it without the checks in `receive`.
    for (const [topic, handle] of Object.entries(this.topics.topicHandlers))
      audioVideo.realtimeSubscribeToReceiveDataMessage(topic, (message) => {
        this.receive(message, handle);
      });
    audioVideo.addContentShareObserver(this.contentShareObserver);
    // A session may come without an event controller.
    eventController?.addObserver(this.meetingEventObserver);
    audioVideo.realtimeSubscribeToMuteAndUnmuteLocalAudio(this.muteUnmuteHandler);
    // The method is optional, as not every bandwidth policy takes observers.
    configuration.videoDownlinkBandwidthPolicy.addObserver?.(this.videoDownlinkObserver);
  }

  /** Keeps `audioVideoObserver`, which still has to report how the meeting ends. */
  remove({ audioVideo, configuration, eventController }: VisitSession): void {
    this.presence.stop();
    this.audioVideoObserver.reconnecting$.next(false); // ends the wait for a lost connection
    this.audioSession.reset();
    this.deviceChangeObserver.markAudioVideoStopped();
    // Must be the function that `add` passed, since the library finds the subscription by it.
    audioVideo.unsubscribeFromActiveSpeakerDetector(this.speakersHandler);
    audioVideo.removeDeviceChangeObserver(this.deviceChangeObserver);
    configuration.videoDownlinkBandwidthPolicy.removeObserver?.(this.videoDownlinkObserver);
    eventController?.removeObserver(this.meetingEventObserver);
    audioVideo.removeContentShareObserver(this.contentShareObserver);
    audioVideo.realtimeUnsubscribeToMuteAndUnmuteLocalAudio(this.muteUnmuteHandler);
  }

  /** Catches all failures: in the meeting library they would end the meeting. */
  private receive(message: DataMessage, handle: (message: DataMessage) => void): void {
    if (message.throttled) return; // our own message, sent back since there were too many
    // If messages sent at 1, 2 and 2 were heard before the loss, the mark is 2: repeats of all
    // three are dropped, and one sent at 3 passes.
    const { timestampMs } = message;
    // Skips old messages, which the meeting service repeats after a lost connection.
    if (timestampMs <= this.heardBeforeLoss) return;
    // The mark only rises, so a late message with an older time doesn't pull it back. It is set
    // before the handler runs, so a message that fails counts as heard too.
    if (timestampMs > this.heardUntil) this.heardUntil = timestampMs;
    try {
      handle(message);
    } catch (error) {
      this.logger.error(`Failed to read a message on "${message.topic}"`, error);
    }
  }

  /**
   * An arrow function in a field keeps `this` when the library calls it, and gives `add` and
   * `remove` one and the same reference.
   */
  private readonly speakersHandler = (attendeeIds: string[]): void => {
    this.store.dispatch(TelehealthActions.ACTIVE_SPEAKERS_CHANGED({ attendeeIds }));
  };

  private readonly muteUnmuteHandler = (isMuted: boolean): void => {
    // Without a session there is no attendee id, and so no participant to mark.
    if (this.media.attendeeId) this.attendees.patchParticipant(this.media.attendeeId, { isMuted });
  };
}
