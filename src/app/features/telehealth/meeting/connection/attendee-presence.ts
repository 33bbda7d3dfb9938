import { inject, Injectable } from '@angular/core';
import { defer, of } from 'rxjs';
import type { JoinSessionResponse } from '../../../../api/telehealth/join';
import { AppLogger } from '../../../../core/logging/app-logger';
import { TaskQueueService } from '../../../../core/requests/task-queue-service';
import {
  getAttendeeExternalId,
  getAttendeeRole,
  isContentAttendee,
  isNewAttendee,
} from '../../visits/attendee-identity';
import { DataMessageTopic } from '../../visits/data-message-topic';
import { defaultMeetingConfiguration } from '../../visits/meeting-configuration';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { AttendeeService } from '../attendees/attendee-service';
import { AudioVideoController } from '../devices/audio-video-controller';
import { TelehealthEventLog } from '../event-log/telehealth-event-log';
import { MeetingMediaService } from './meeting-media-service';

/** Follows who joins the meeting, drops out of it and leaves it. */
@Injectable({ providedIn: 'root' })
export class AttendeePresence {
  private readonly store = inject(TelehealthStore);
  private readonly attendees = inject(AttendeeService);
  private readonly media = inject(MeetingMediaService);
  private readonly controller = inject(AudioVideoController);
  private readonly eventLog = inject(TelehealthEventLog);
  private readonly logger = inject(AppLogger);
  private readonly state = this.store.selectSignal(TelehealthSelectors.state);
  private readonly defaultConfig = defaultMeetingConfiguration();
  private readonly attendeePresenceQueue = new TaskQueueService();
  private readonly disconnectHandlers = new Map<string, ReturnType<typeof setTimeout>>();

  private session: JoinSessionResponse | undefined;
  private isWaitingRoom = false;

  start(session: JoinSessionResponse, isWaitingRoom: boolean): void {
    this.session = session;
    this.isWaitingRoom = isWaitingRoom;
    this.attendeePresenceQueue.initialize();
    this.attendeePresenceQueue.onErrorSubscribe((error) => {
      this.logger.error('Failed to handle the presence of an attendee', error);
    });
  }

  /** Clears the timers, too, which would act in the next visit. */
  stop(): void {
    this.attendeePresenceQueue.cleanup();
    for (const timer of this.disconnectHandlers.values()) clearTimeout(timer);
    this.disconnectHandlers.clear();
  }

  /** Called by the meeting library, which ends the meeting if this throws: the queue catches all failures. */
  readonly report = (attendeeId: string, isPresent: boolean, externalUserId = '', isDropped = false): void => {
    this.attendeePresenceQueue.enqueue(() =>
      defer(() => {
        this.handle(attendeeId, isPresent, externalUserId, isDropped);
        return of(undefined);
      }),
    );
  };

  private handle(attendeeId: string, isPresent: boolean, externalUserId: string, isDropped: boolean): void {
    const isLocal = attendeeId.replace('#content', '') === this.state().mySessionData.attendeeId;
    if (isLocal) this.handleLocalPresence(isPresent, externalUserId);
    else if (isPresent) this.handleRemoteAttendeeJoined(attendeeId, externalUserId);
    // Waits for people only: a shared screen shows again when it is back.
    else if (isDropped && !isContentAttendee(attendeeId)) this.handleConnectionDropped(attendeeId, externalUserId);
    else this.handleAttendeeLeft(attendeeId, externalUserId);
  }

  private handleLocalPresence(isPresent: boolean, externalUserId: string): void {
    const { mySessionData, menu } = this.state();
    const { attendeeId } = mySessionData;
    if (isPresent) {
      this.sendNewAttendeeInfo(externalUserId);
      this.store.dispatch(TelehealthActions.MY_SESSION_MODIFIED({ ...mySessionData, initPresence: false }));
    }
    this.controller.sendDataMessage(DataMessageTopic.isAudioValid, { attendeeId, isAudioValid: menu.audioValid });
  }

  private sendNewAttendeeInfo(externalUserId: string): void {
    const id = getAttendeeExternalId(externalUserId);
    const me = this.session?.telehealthPatients?.find(({ patientRid }) => String(patientRid) === id);
    if (me) this.controller.sendDataMessage(DataMessageTopic.newAttendee, me);
  }

  private handleRemoteAttendeeJoined(attendeeId: string, externalUserId: string): void {
    this.resetReconnectStatus(attendeeId);
    const { participants, mySessionData, spotlight } = this.state();
    if (isNewAttendee(attendeeId, externalUserId, participants) && this.session)
      this.attendees.addAttendee(attendeeId, externalUserId, this.session);
    else if (isContentAttendee(attendeeId)) this.handleContentShareJoined(attendeeId);
    if (mySessionData.isHost && spotlight.isSpotlight)
      this.controller.sendDataMessage(DataMessageTopic.spotlight, spotlight);
  }

  private resetReconnectStatus(attendeeId: string): void {
    this.attendees.patchParticipant(attendeeId, { isReconnecting: false });
    clearTimeout(this.disconnectHandlers.get(attendeeId));
  }

  private handleContentShareJoined(attendeeId: string): void {
    const sharing = { isActive: true, isActiveShareScreen: true, attendeeId };
    this.store.dispatch(TelehealthActions.UPDATE_SHARING_ATTRIBUTE(sharing));
    this.media.videoPreferenceManager?.showOnly(1, [attendeeId]);
  }

  /** Shows what somebody else still shares. */
  private handleContentShareLeft(attendeeId: string): void {
    const screens = this.state()
      .videoTileStates.data.map((tile) => tile.boundAttendeeId)
      .filter(isContentAttendee);
    const other = screens.find((id) => id !== attendeeId);
    if (other) {
      this.handleContentShareJoined(other);
      return;
    }
    const sharing = { isActive: false, isActiveShareScreen: false, attendeeId };
    this.store.dispatch(TelehealthActions.UPDATE_SHARING_ATTRIBUTE(sharing));
  }

  private handleConnectionDropped(attendeeId: string, externalUserId: string): void {
    clearTimeout(this.disconnectHandlers.get(attendeeId));
    this.attendees.patchParticipant(attendeeId, { isReconnecting: true });
    const timer = setTimeout(() => {
      this.handleAttendeeLeft(attendeeId, externalUserId);
    }, this.defaultConfig.attendeeReconnectTimeoutMs);
    this.disconnectHandlers.set(attendeeId, timer);
    this.eventLog.addTelehealthEventLogs(
      'RealtimeSubscribeToAttendeeIdPresence',
      this.eventLog.defaultChimeEventAttributes(),
      { attendeeId, dropped: true },
    );
  }

  private handleAttendeeLeft(attendeeId: string, externalUserId: string): void {
    const { spotlight, sharingAttribute } = this.state();
    if (isContentAttendee(attendeeId) || attendeeId === sharingAttribute.attendeeId)
      this.handleContentShareLeft(attendeeId);
    if (isContentAttendee(attendeeId)) return;
    // The visit ends when its last provider leaves. In the waiting room the hub reports that.
    if (!this.isWaitingRoom && this.isLastProvider(attendeeId, externalUserId))
      this.store.dispatch(TelehealthActions.FORCED_LEAVE_MEETING());
    this.attendees.removeAttendee(attendeeId);
    if (spotlight.attendeeId === attendeeId)
      this.store.dispatch(TelehealthActions.SPOTLIGHT_MODIFIED({ isSpotlight: false, attendeeId }));
  }

  /** False while another provider is there, or has only dropped out. */
  private isLastProvider(attendeeId: string, externalUserId: string): boolean {
    if (getAttendeeRole(externalUserId) !== 'Provider') return false;
    const personId = getAttendeeExternalId(externalUserId);
    return (
      this.state()
        .participants.data.filter((one) => one.attendeeId !== attendeeId && one.type === 'Provider')
        // Somebody who has loaded the page again is in the list twice for a while.
        .every(({ externalId, isReconnecting }) => externalId === personId && isReconnecting)
    );
  }
}
