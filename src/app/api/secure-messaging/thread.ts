import type { ThreadMessage } from './message';

/** The service's folders; their names are also part of its addresses. */
export const MessageLocation = {
  Received: 'Received',
  Sent: 'Sent',
  Draft: 'Draft',
  Archived: 'Archived',
  Trash: 'Trash',
} as const;
export type MessageLocation = (typeof MessageLocation)[keyof typeof MessageLocation];

export const ThreadAccent = {
  Unread: 'Unread',
  Locked: 'Locked',
} as const;
export type ThreadAccent = (typeof ThreadAccent)[keyof typeof ThreadAccent];

/** Every thread of a mailbox by its id; null if there is none. */
export interface MailboxThreads {
  threads: Record<string, ThreadSummary> | null;
}

/** One page of a folder; the first is page 1. */
export interface ThreadSummaryPage {
  items: ThreadSummary[];
  currentPage: number;
  totalPages: number;
}

/** A row of a thread list: each folder shows its own subject, preview and time. */
export interface ThreadSummary {
  id: string;
  accents?: ThreadAccent[] | null;
  locations?: MessageLocation[] | null;
  subject: string;
  draftSubject: string;
  blurb: string;
  sentBlurb: string;
  draftBlurb: string;
  from: string;
  sentTo: string;
  sent?: string;
  received?: string;
  drafted?: string;
  hasDraft: boolean;
  hasAttachments: boolean;
  draftHasAttachments: boolean;
  draftMessageId: string;
}

export interface MessageThread {
  id: string;
  /** Oldest first. */
  messageList: { messages: (ThreadMessage | null)[] };
}
