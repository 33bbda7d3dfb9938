import type { MessageDraft } from '../../../api/secure-messaging/message';
import type { MessageAction } from '../message-action';

export const MessageEditorMode = {
  Drafts: 'drafts',
  Compose: 'compose',
  Reply: 'reply',
} as const;
export type MessageEditorMode = (typeof MessageEditorMode)[keyof typeof MessageEditorMode];

/** How the patient left the editor. With the action `None` there are no other fields. */
export interface MessageEditorResult {
  readonly action: MessageAction;
  /** What was typed, with the ids of the chosen recipients. */
  readonly message?: { readonly subject: string; readonly recipients: readonly string[]; readonly body: string };
  readonly recipients?: MessageDraft['to'];
  /** Always empty: the practice has the files already. */
  readonly files?: readonly never[];
}
