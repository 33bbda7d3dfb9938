import type { MessageAttachment, ThreadMessage } from '../../../api/secure-messaging/message';
import type { MessageParticipant } from '../../../api/secure-messaging/participant';
import { htmlToPlainText } from '../message-text';

export interface MessageView {
  readonly id: string;
  readonly subject: string;
  readonly date: string | undefined;
  readonly from: string;
  readonly to: string;
  readonly cc: string;
  /** HTML that others wrote. */
  readonly content: string;
  readonly snippet: string;
  readonly expanded: boolean;
  readonly hasAttachments: boolean;
  readonly attachments: MessageAttachment[];
}

/** The messages without drafts, the newest first and unfolded. */
export function toMessageViews(
  messages: readonly (ThreadMessage | null)[],
  mailboxId: string | null,
  me: string,
): MessageView[] {
  const nameOf = ({ participantId, name }: MessageParticipant) => (participantId === mailboxId ? me : name);
  const namesOf = (people: ThreadMessage['cc']) =>
    (people ?? [])
      .filter((person) => !!person)
      .map(nameOf)
      .join(', ');
  return messages
    .filter((message) => message !== null)
    .filter(({ draft }) => !draft)
    .reverse()
    .map((message, index) => ({
      id: message.id,
      subject: message.subject,
      date: message.modified,
      from: namesOf([message.from]),
      to: namesOf(message.to),
      cc: namesOf(message.cc),
      content: message.content ?? '',
      snippet: htmlToPlainText(message.snippet ?? ''),
      expanded: index === 0,
      hasAttachments: message.attachments.length > 0,
      attachments: message.attachments,
    }));
}
