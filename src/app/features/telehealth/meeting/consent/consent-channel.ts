/*
 * Defines what the consent service needs from a meeting and wires it to the connection's observers
 * and controller. Status changes and answers come in as streams, and an answer goes out through
 * `broadcast`. The service depends only on the token, so it can be given another channel.
 */
import { inject, InjectionToken } from '@angular/core';
import { first, type Observable } from 'rxjs';
import { DataMessageTopic } from '../../visits/data-message-topic';
import { AudioVideoObserver } from '../connection/audio-video-observer';
import { DataTopicHandler } from '../connection/data-topic-handler';
import { type LocalAttendee, RoomConnectionService } from '../connection/room-connection-service';
import { AudioVideoController } from '../devices/audio-video-controller';

/**
 * Goes to the other participants whole; from a received answer, only `accepted` and `consentId`
 * are passed on.
 */
export interface ConsentAnswer {
  readonly accepted: boolean;
  readonly attendeeId: string;
  readonly name: string | null;
  /** The provider's request that this answers. */
  readonly consentId: string;
}

/** What participants send one another about the visit's transcription. */
export interface ConsentChannel {
  readonly localParticipantAdded$: Observable<LocalAttendee>;
  readonly statusChanged$: Observable<{ readonly status: string; readonly consentId: string }>;
  readonly answerReceived$: Observable<Pick<ConsentAnswer, 'accepted' | 'consentId'>>;
  /** Emits once, as soon as the connection can carry an answer. */
  readonly isOpen$: Observable<unknown>;
  /**
   * Sends at once and doesn't wait for a connection; the consent service calls it after `isOpen$`
   * has emitted.
   */
  readonly broadcast: (answer: ConsentAnswer) => void;
}

/** Sends and receives through the meeting's data messages. */
export const ConsentChannel = new InjectionToken<ConsentChannel>('ConsentChannel', {
  providedIn: 'root',
  factory: () => {
    // `inject` works only while the factory runs, so the controller is fetched here and not inside
    // `broadcast`.
    const topics = inject(DataTopicHandler);
    const controller = inject(AudioVideoController);
    // `isOpen$` skips reports of `true`: after true, true, false it emits at the third and
    // completes.
    const { reconnecting$ } = inject(AudioVideoObserver);
    return {
      localParticipantAdded$: inject(RoomConnectionService).localAttendeeAdded$,
      statusChanged$: topics.transcriptionStatusChanged$,
      answerReceived$: topics.confirmRecordingReceived$,
      isOpen$: reconnecting$.pipe(first((isReconnecting) => !isReconnecting)),
      broadcast: (answer) => {
        controller.sendDataMessage(DataMessageTopic.attendeeConfirmRecording, answer);
      },
    };
  },
});
