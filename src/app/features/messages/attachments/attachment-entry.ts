import type { MessageAttachment } from '../../../api/secure-messaging/message';
import type { PickedFile } from '../../../shared/files/picked-file';

/** A file of a message, with fields that only the app knows. */
export interface AttachmentEntry extends MessageAttachment {
  /** The content, until it is uploaded. */
  file?: PickedFile;
  /** Only for files added since the editor was opened; their sum is limited. */
  addedBytes?: number;
  /** The last upload has failed. */
  hasFailed?: boolean;
  /** Removed by the patient; the next save deletes it. */
  willDelete?: boolean;
  /** Where the phone keeps the opened file. */
  uri?: string;
  /** Why it couldn't be opened. */
  error?: string;
}

export const isPending = (entry: AttachmentEntry): boolean => !!entry.file && !entry.willDelete;
