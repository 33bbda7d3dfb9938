import { inject, Injectable } from '@angular/core';
import { type DataMessage, DefaultActiveSpeakerPolicy } from 'amazon-chime-sdk-js';
import { filter } from 'rxjs';
import { AppLogger } from '../../../../core/logging/app-logger';
import { AudioSessionService } from '../../devices/audio-session-service';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthStore } from '../../visits/telehealth-store';
import { AttendeeService } from '../attendees/attendee-service';
import { ContentShareObserver } from '../attendees/content-share-observer';
import { DataTopicHandler } from '../attendees/data-topic-handler';
import { MeetingEventObserver } from '../attendees/meeting-event-observer';
import { DeviceChangeObserver } from '../devices/device-change-observer';
import { AttendeePresence } from './attendee-presence';
import { AudioVideoObserver } from './audio-video-observer';
import type { VisitSession } from './create-meeting-session';
import { MeetingMediaService } from './meeting-media-service';
import { VideoDownlinkObserver } from './video-downlink-observer';

/** Everybody who listens to a meeting. */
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
  /** The time of the newest message, now and when the line was last lost. */
  private heardUntil = 0;
  private heardBeforeLoss = 0;

  constructor() {
    this.audioVideoObserver.reconnecting$.pipe(filter(Boolean)).subscribe(() => {
      this.heardBeforeLoss = this.heardUntil;
    });
  }

  add({ audioVideo, configuration, eventController }: VisitSession): void {
    this.heardUntil = this.heardBeforeLoss = 0;
    audioVideo.addObserver(this.audioVideoObserver);
    audioVideo.addDeviceChangeObserver(this.deviceChangeObserver);
    void this.audioSession.register(this.deviceChangeObserver);
    audioVideo.realtimeSubscribeToAttendeeIdPresence(this.presence.report);
    audioVideo.subscribeToActiveSpeakerDetector(new DefaultActiveSpeakerPolicy(), (attendeeIds) => {
      this.store.dispatch(TelehealthActions.ACTIVE_SPEAKERS_CHANGED({ attendeeIds }));
    });
    for (const [topic, handle] of Object.entries(this.topics.topicHandlers))
      audioVideo.realtimeSubscribeToReceiveDataMessage(topic, (message) => {
        this.receive(message, handle);
      });
    audioVideo.addContentShareObserver(this.contentShareObserver);
    eventController?.addObserver(this.meetingEventObserver);
    audioVideo.realtimeSubscribeToMuteAndUnmuteLocalAudio(this.muteUnmuteHandler);
    configuration.videoDownlinkBandwidthPolicy.addObserver?.(this.videoDownlinkObserver);
  }

  /** All but the one that hears how the meeting ends: that goes with the meeting. */
  remove({ audioVideo, configuration, eventController }: VisitSession): void {
    this.presence.stop();
    this.audioVideoObserver.reconnecting$.next(false); // who leaves on a lost line waits for it no longer
    this.audioSession.reset();
    this.deviceChangeObserver.markAudioVideoStopped();
    audioVideo.removeDeviceChangeObserver(this.deviceChangeObserver);
    configuration.videoDownlinkBandwidthPolicy.removeObserver?.(this.videoDownlinkObserver);
    eventController?.removeObserver(this.meetingEventObserver);
    audioVideo.removeContentShareObserver(this.contentShareObserver);
    audioVideo.realtimeUnsubscribeToMuteAndUnmuteLocalAudio(this.muteUnmuteHandler);
  }

  /** An unreadable message would end the meeting if its failure reached the meeting library. */
  private receive(message: DataMessage, handle: (message: DataMessage) => void): void {
    if (message.throttled) return; // our own, come back: there were too many at once
    const { timestampMs } = message;
    // Whoever reconnects gets again what the meeting service has kept for latecomers: an old "unmute", too.
    if (timestampMs <= this.heardBeforeLoss) return;
    if (timestampMs > this.heardUntil) this.heardUntil = timestampMs;
    try {
      handle(message);
    } catch (error) {
      this.logger.error(`Failed to read a message on "${message.topic}"`, error);
    }
  }

  private readonly muteUnmuteHandler = (isMuted: boolean): void => {
    if (this.media.attendeeId) this.attendees.patchParticipant(this.media.attendeeId, { isMuted });
  };
}
