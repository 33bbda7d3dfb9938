import { inject, Injectable } from '@angular/core';
import { type Observable, of } from 'rxjs';
import { minutesToMs } from '../../../../base/helpers/date-helpers';
import { DataMessageTopic } from '../../visits/data-message-topic';
import { TelehealthActions } from '../../visits/telehealth-actions';
import type { TelehealthChatMessage } from '../../visits/telehealth-state';
import { TelehealthStore } from '../../visits/telehealth-store';
import { AudioVideoController } from '../devices/audio-video-controller';

/** How long the meeting service keeps a message for people who join later. */
const lifetimeMs = minutesToMs(5);

@Injectable({ providedIn: 'root' })
export class ChatService {
  private readonly store = inject(TelehealthStore);
  private readonly controller = inject(AudioVideoController);

  /** Adds the message to the patient's own list, too, marked `isUnsent` if it was too large to send. */
  sendChatMessage(message: TelehealthChatMessage): Observable<null> {
    const isSent = this.controller.sendDataMessage(DataMessageTopic.chatData, message, lifetimeMs);
    this.store.dispatch(
      TelehealthActions.NEW_CHAT_MESSAGE({ message: isSent ? message : { ...message, isUnsent: true } }),
    );
    return of(null);
  }
}
