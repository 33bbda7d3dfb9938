import type { MessageAttachment } from '../../../api/secure-messaging/message';
import type { PickedFile } from '../../../shared/files/picked-file';

/** A file of a message. What the practice doesn't know of it stays on the phone. */
export interface AttachmentEntry extends MessageAttachment {
  /** The content, until the practice has it. */
  file?: PickedFile;
  /** Counts towards what one sitting may add. */
  addedBytes?: number;
  /** The last upload has failed. */
  hasFailed?: boolean;
  /** Taken out by the patient; the next save tells the practice. */
  willDelete?: boolean;
  /** Where it lies since it was opened. */
  uri?: string;
  /** Why it couldn't be opened. */
  error?: string;
}

export const isPending = (entry: AttachmentEntry): boolean => !!entry.file && !entry.willDelete;
