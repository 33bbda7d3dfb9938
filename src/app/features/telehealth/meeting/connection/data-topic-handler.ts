import { inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import type { DataMessage } from 'amazon-chime-sdk-js';
import purifier from 'dompurify';
import { map, merge, Subject } from 'rxjs';
import { emptyGuid } from '../../../../base/helpers/guid';
import { AppLogger } from '../../../../core/logging/app-logger';
import { BackgroundModeService } from '../../devices/background-mode-service';
import { getAttendeeRole, isContentAttendee } from '../../visits/attendee-identity';
import { DataMessageTopic } from '../../visits/data-message-topic';
import { MeetingEventName, meetingEventSubject } from '../../visits/meeting-events';
import { TelehealthActions } from '../../visits/telehealth-actions';
import type { RemotePreferences } from '../../visits/telehealth-constants';
import type { SharingAttribute, TelehealthChatMessage, TelehealthParticipant } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import type { WhiteboardShape } from '../../visits/whiteboard-shape';
import { AttendeeService } from '../attendees/attendee-service';
import { MeetingMediaService } from './meeting-media-service';

interface AboutSomebody {
  readonly attendeeId: string;
}

/** How far apart the taps of one removal may be. Nobody comes back and is removed on purpose so soon. */
const repeatedTapsMs = 3000;

/** Leaves out of HTML what a page loads by itself. */
const fetchesNothing = { FORBID_TAGS: ['img', 'audio', 'video'], FORBID_ATTR: ['background'] };

/** Handles the messages that participants of a meeting send to one another. */
@Injectable({ providedIn: 'root' })
export class DataTopicHandler {
  private readonly store = inject(TelehealthStore);
  private readonly attendees = inject(AttendeeService);
  private readonly media = inject(MeetingMediaService);
  private readonly logger = inject(AppLogger);
  private readonly platform = inject(Platform);
  private readonly backgroundMode = inject(BackgroundModeService);
  private readonly mySessionData = this.store.selectSignal(TelehealthSelectors.mySessionData);
  private readonly menu = this.store.selectSignal(TelehealthSelectors.menu);
  private readonly sharing = this.store.selectSignal(TelehealthSelectors.sharingAttribute);
  /** When the provider last removed the patient: the meeting service repeats that to a patient who is let in again. */
  private removedAtMs = -Infinity;
  /** False while the app is in the background, unless the patient has left the microphone on. */
  private readonly mayBeUnmuted = toSignal(
    merge(
      this.platform.pause.pipe(map(() => this.backgroundMode.enableRunInBackground && !this.menu().muted)),
      this.platform.resume.pipe(map(() => true)),
    ),
    { initialValue: true },
  );

  readonly transcriptionStatusChanged$ = new Subject<{ readonly status: string; readonly consentId: string }>();
  readonly confirmRecordingReceived$ = new Subject<
    AboutSomebody & { readonly accepted: boolean; readonly name: string; readonly consentId: string }
  >();

  readonly topicHandlers: Readonly<Record<DataMessageTopic, (message: DataMessage) => void>> = {
    [DataMessageTopic.audioParticipant]: this.fromProvider(
      ({ attendeeId, isMuted }: AboutSomebody & { isMuted: boolean }) => {
        if (this.isMe(attendeeId)) this.turnMicrophone(isMuted);
      },
    ),
    [DataMessageTopic.audioAllParticipant]: this.fromProvider(
      ({ senderId, isMuted }: { senderId: string; isMuted: boolean }) => {
        if (!this.isMe(senderId)) this.turnMicrophone(isMuted);
      },
    ),
    [DataMessageTopic.removeParticipant]: this.fromProvider(({ attendeeId }: AboutSomebody, { timestampMs }) => {
      if (!this.isMe(attendeeId)) {
        this.store.dispatch(TelehealthActions.REMOVE_PATICIPANT({ attendeeId }));
      } else if (timestampMs > this.removedAtMs + repeatedTapsMs) {
        this.removedAtMs = timestampMs;
        this.store.dispatch(TelehealthActions.KICKED_BY_HOST());
      }
    }),
    [DataMessageTopic.preferencesChanged]: this.fromProvider((preferences: Partial<RemotePreferences>) => {
      this.store.dispatch(TelehealthActions.UPDATE_REMOTE_PREFERENCES({ preferences }));
    }),
    [DataMessageTopic.spotlight]: this.fromProvider((spotlight: AboutSomebody & { isSpotlight: boolean }) => {
      this.store.dispatch(TelehealthActions.SPOTLIGHT_MODIFIED(spotlight));
    }),
    [DataMessageTopic.transcriptionStatusChanged]: this.fromProvider(
      (status: { status: string; consentId: string }) => {
        this.transcriptionStatusChanged$.next(status);
      },
    ),
    [DataMessageTopic.isActiveWhiteboard]: this.fromProvider((sharing: Partial<SharingAttribute>, sent) => {
      if (sharing.isActive === false && this.isScreenOfOthers(sent.senderAttendeeId)) return;
      if (sharing.isActiveShareScreen) this.media.videoPreferenceManager?.showOnly(1, [sent.senderAttendeeId]);
      this.store.dispatch(TelehealthActions.UPDATE_SHARING_ATTRIBUTE(sharing));
    }),

    [DataMessageTopic.sharingResolution]: this.fromAnybody((size: Partial<SharingAttribute> | null) => {
      const { width = 0, height = 0 } = size ?? {};
      if (width > 0 && height > 0) this.store.dispatch(TelehealthActions.UPDATE_SHARING_ATTRIBUTE({ width, height }));
    }),
    [DataMessageTopic.whiteboardData]: this.fromAnybody((data: WhiteboardShape[]) => {
      this.store.dispatch(TelehealthActions.UPDATE_WHITEBOARD_DATA({ data }));
    }),
    [DataMessageTopic.chatData]: this.fromAnybody((message: TelehealthChatMessage, sent) => {
      const { attendeeId } = message.receiver;
      if (attendeeId !== emptyGuid && !this.isMe(attendeeId)) return;
      this.store.dispatch(TelehealthActions.NEW_CHAT_MESSAGE({ message: this.checked(message, sent) }));
    }),
    [DataMessageTopic.deviceInfo]: this.ofSender(({ isPortrait }) => ({ isPortrait })),
    [DataMessageTopic.isAudioValid]: this.ofSender(({ isAudioValid }) => ({ isAudioValid })),
    [DataMessageTopic.audioInputMuteStateExternalChange]: this.ofSender(() => ({ isMuted: true })),
    [DataMessageTopic.attendeeConfirmRecording]: this.fromAnybody(
      (answer: AboutSomebody & { accepted: boolean; name: string; consentId: string }) => {
        this.confirmRecordingReceived$.next(answer);
      },
    ),
    /** Ignored: the visit's record names everybody already. */
    [DataMessageTopic.newAttendee]: () => undefined,
  };

  /** Whether the visit shows the screen of somebody else than this person. */
  private isScreenOfOthers(attendeeId: string): boolean {
    const { isActiveShareScreen, attendeeId: shownId } = this.sharing();
    return isActiveShareScreen && isContentAttendee(shownId) && shownId !== `${attendeeId}#content`;
  }

  private isMe(attendeeId: string): boolean {
    return attendeeId === this.mySessionData().attendeeId;
  }

  private turnMicrophone(isMuted: boolean): void {
    if (!isMuted && !this.mayBeUnmuted()) return;
    meetingEventSubject.next(
      isMuted
        ? { eventName: MeetingEventName.providerMuteLocalAudio, message: 'You have been muted by your provider.' }
        : { eventName: MeetingEventName.providerUnmuteLocalAudio, message: 'The provider has unmuted you.' },
    );
  }

  /**
   * Only a provider's message may say itself who has written it, and bring pictures and sound: fetching them would tell
   * the sender where the patient is. The name of a patient who was added after this one had joined is known only from
   * their message.
   */
  private checked(message: TelehealthChatMessage, sent: DataMessage): TelehealthChatMessage {
    if (isFromProvider(sent)) return message;
    const { sender } = message;
    const name = this.attendees.nameOf(sent.senderExternalUserId) ?? sender.name;
    return {
      ...message,
      content: purifier.sanitize(message.content, fetchesNothing),
      sender: { ...sender, attendeeId: sent.senderAttendeeId, name },
    };
  }

  /** Changes what is known of the sender, whomever the message names. */
  private ofSender(
    read: (told: Required<TelehealthParticipant>) => Partial<TelehealthParticipant>,
  ): (message: DataMessage) => void {
    return this.fromAnybody((told: Required<TelehealthParticipant>, { senderAttendeeId }) => {
      this.attendees.patchParticipant(senderAttendeeId, read(told));
    });
  }

  private fromProvider(handle: (payload: never, sent: DataMessage) => void): (message: DataMessage) => void {
    const read = this.fromAnybody(handle);
    return (message) => {
      if (isFromProvider(message)) read(message);
      else this.logger.warn(`Only a provider may send "${message.topic}"`);
    };
  }

  private fromAnybody(handle: (payload: never, sent: DataMessage) => void): (message: DataMessage) => void {
    return (message) => {
      handle(message.json() as never, message);
    };
  }
}

/** True also without a sender. The meeting service names the sender: a message could lie. */
function isFromProvider({ senderExternalUserId: sender }: DataMessage): boolean {
  return !sender || getAttendeeRole(sender) === 'Provider';
}
