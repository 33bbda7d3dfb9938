import { inject, Injectable } from '@angular/core';
import { type Observable, of } from 'rxjs';
import { minutesToMs } from '../../../../base/helpers/date-helpers';
import { DataMessageTopic } from '../../visits/data-message-topic';
import { TelehealthActions } from '../../visits/telehealth-actions';
import type { TelehealthChatMessage } from '../../visits/telehealth-state';
import { TelehealthStore } from '../../visits/telehealth-store';
import { AudioVideoController } from '../devices/audio-video-controller';

/** The meeting service gives a message to who comes into the meeting this much later. */
const lifetimeMs = minutesToMs(5);

@Injectable({ providedIn: 'root' })
export class ChatService {
  private readonly store = inject(TelehealthStore);
  private readonly controller = inject(AudioVideoController);

  /** The message is in the patient's own list in any case; one that is too large says there that nobody got it. */
  sendChatMessage(message: TelehealthChatMessage): Observable<null> {
    const isSent = this.controller.sendDataMessage(DataMessageTopic.chatData, message, lifetimeMs);
    this.store.dispatch(
      TelehealthActions.NEW_CHAT_MESSAGE({ message: isSent ? message : { ...message, isUnsent: true } }),
    );
    return of(null);
  }
}
