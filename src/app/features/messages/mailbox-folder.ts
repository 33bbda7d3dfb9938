import { MessageLocation } from '../../api/secure-messaging/thread';

/** What the mailbox can show, and what a list of threads is for. */
export const MailboxFolder = {
  Inbox: 'inbox',
  Sent: 'sent',
  Drafts: 'drafts',
  Compose: 'compose',
  Archive: 'archive',
  Reply: 'reply',
} as const;
export type MailboxFolder = (typeof MailboxFolder)[keyof typeof MailboxFolder];

/** Where the service keeps the threads of a folder. */
export const FOLDER_LOCATIONS = {
  inbox: MessageLocation.Received,
  sent: MessageLocation.Sent,
  drafts: MessageLocation.Draft,
  archive: MessageLocation.Archived,
} as const satisfies Partial<Record<MailboxFolder, MessageLocation>>;

export const MESSAGES_PAGE_SIZE = 10;
/** Before the first page has arrived. */
export const TOTAL_PAGES_UNKNOWN = -1;
