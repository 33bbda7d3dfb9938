import { inject, Injectable } from '@angular/core';
import type { ThreadMessage } from '../../../api/secure-messaging/message';
import type { ThreadSummary } from '../../../api/secure-messaging/thread';
import { Overlays } from '../../../base/feedback/overlays';
import { overlaysOnScreen } from '../../../base/feedback/overlays-on-screen';
import { MessageEditorMode, type MessageEditorResult } from './message-editor-mode';

/** Opens the editor over what is on screen. */
@Injectable({ providedIn: 'root' })
export class MessageEditorService {
  private readonly overlays = inject(Overlays);

  /** Without arguments for a new message. There is no result when the patient swipes or taps the editor away. */
  displayMessageEditor(
    mode: MessageEditorMode = MessageEditorMode.Compose,
    threadSummary?: ThreadSummary,
    message?: ThreadMessage,
  ): Promise<MessageEditorResult | undefined> {
    // A thread that lies over the page must move back with it.
    const thread = overlaysOnScreen('ion-modal').at(-1);
    const presentingElement = thread ?? document.getElementById('main-content') ?? undefined;
    return this.overlays.openModal<MessageEditorResult>(
      () => import('./message-editor-component').then((file) => file.MessageEditorComponent),
      { mode, threadSummary, message },
      { mode: 'ios', ...(presentingElement && { presentingElement }) },
    );
  }
}
