import type { MessageParticipant } from './participant';

export interface ThreadMessage extends MessageDraft {
  id: string;
}

/**
 * A message on its way to the service; a new one has no id yet. Answers have the same fields: `SecureMessageService`
 * fills in the lists that came as null.
 */
export interface MessageDraft {
  id?: string | undefined;
  subject: string;
  /** HTML from outside: sanitise it before it is shown. */
  content?: string | undefined;
  /** The beginning of `content` as plain text. */
  snippet?: string | undefined;
  /** Null, or left out, once the sender has left the practice. */
  from: MessageParticipant | null;
  to: (MessageParticipant | null)[];
  cc?: (MessageParticipant | null)[] | null;
  attachments: MessageAttachment[];
  draft: boolean;
  sent?: string;
  modified?: string;
}

export interface MessageAttachment {
  /** Absent until the file is uploaded. */
  id?: string;
  fileName: string;
  fileSize: number;
  fileMimeType: string;
}

export interface AttachmentUpload {
  name: string;
  type: string;
  /** The file in base64, without line breaks. */
  image: string;
}

export interface AttachmentContent {
  name: string;
  type: string;
  /** The file in base64. */
  image: string;
}
