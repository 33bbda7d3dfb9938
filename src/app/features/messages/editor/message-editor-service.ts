import { inject, Injectable } from '@angular/core';
import type { ThreadMessage } from '../../../api/secure-messaging/message';
import type { ThreadSummary } from '../../../api/secure-messaging/thread';
import { Overlays } from '../../../base/feedback/overlays';
import { overlaysOnScreen } from '../../../base/feedback/overlays-on-screen';
import { MessageEditorMode, type MessageEditorResult } from './message-editor-mode';

@Injectable({ providedIn: 'root' })
export class MessageEditorService {
  private readonly overlays = inject(Overlays);

  /** Without arguments, opens a new message. Answers undefined if the patient swipes the editor away. */
  displayMessageEditor(
    mode: MessageEditorMode = MessageEditorMode.Compose,
    threadSummary?: ThreadSummary,
    message?: ThreadMessage,
  ): Promise<MessageEditorResult | undefined> {
    // What moves back behind the editor: an open thread, or else the page.
    const thread = overlaysOnScreen('ion-modal').at(-1);
    const presentingElement = thread ?? document.getElementById('main-content') ?? undefined;
    return this.overlays.openModal<MessageEditorResult>(
      () => import('./message-editor-component').then((file) => file.MessageEditorComponent),
      { mode, threadSummary, message },
      { mode: 'ios', ...(presentingElement && { presentingElement }) },
    );
  }
}
