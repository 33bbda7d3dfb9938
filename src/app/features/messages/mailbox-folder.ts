import { MessageLocation } from '../../api/secure-messaging/thread';

/** The folders of the mailbox, and two modes of the editor. */
export const MailboxFolder = {
  Inbox: 'inbox',
  Sent: 'sent',
  Drafts: 'drafts',
  Compose: 'compose',
  Archive: 'archive',
  Reply: 'reply',
} as const;
export type MailboxFolder = (typeof MailboxFolder)[keyof typeof MailboxFolder];

/** The service's name for each folder. */
export const FOLDER_LOCATIONS = {
  inbox: MessageLocation.Received,
  sent: MessageLocation.Sent,
  drafts: MessageLocation.Draft,
  archive: MessageLocation.Archived,
} as const satisfies Partial<Record<MailboxFolder, MessageLocation>>;

export const MESSAGES_PAGE_SIZE = 10;
/** The number of pages until the first one is loaded. */
export const TOTAL_PAGES_UNKNOWN = -1;
