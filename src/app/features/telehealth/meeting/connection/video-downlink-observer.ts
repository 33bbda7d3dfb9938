/*
 * Passes both callbacks of the downlink policy, pausing and resuming, through `tell`, which
 * records the event first and then publishes it on the shared `meetingEventSubject`.
 */
import { inject, Injectable } from '@angular/core';
import type { VideoDownlinkObserver as MeetingDownlinkObserver } from 'amazon-chime-sdk-js';
import { MeetingEventName, meetingEventSubject } from '../../visits/meeting-events';
import { TelehealthEventLog } from '../event-log/telehealth-event-log';

/** Reports when the meeting library pauses a picture for lack of bandwidth. */
@Injectable({ providedIn: 'root' })
export class VideoDownlinkObserver implements MeetingDownlinkObserver {
  private readonly eventLog = inject(TelehealthEventLog);

  tileWillBePausedByDownlinkPolicy(tileId: number): void {
    this.tell(MeetingEventName.tileWillBePausedByDownlinkPolicy, tileId);
  }

  tileWillBeUnpausedByDownlinkPolicy(tileId: number): void {
    this.tell(MeetingEventName.tileWillBeUnpausedByDownlinkPolicy, tileId);
  }

  private tell(eventName: MeetingEventName, tileId: number): void {
    // The entry is recorded under `AudioVideoObserver`, so search the log for that name and not
    // for this class.
    this.eventLog.record('AudioVideoObserver', eventName, tileId);
    meetingEventSubject.next({ eventName, tileId });
  }
}
