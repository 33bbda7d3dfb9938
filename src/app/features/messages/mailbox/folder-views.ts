/*
 * Describes per folder how a list row reads its thread and how the next page of threads is
 * fetched. MessageListStateService calls `load` with both services and a page number, and each
 * entry picks the service it needs. Inbox and archive share the same readers; sent and drafts read
 * fields of their own, since one thread summary carries separate texts and times for what was
 * received, sent and drafted.
 */
import { createOutline, mailOpenOutline, mailOutline } from 'ionicons/icons';
import { map, type Observable } from 'rxjs';
import type { PagedResult } from '../../../api/portal/paged-result';
import { ThreadAccent, type ThreadSummary } from '../../../api/secure-messaging/thread';
import { type FOLDER_LOCATIONS, MESSAGES_PAGE_SIZE } from '../mailbox-folder';
import type { SecureMessageService } from '../secure-message-service';
import type { SecureMessageV2Service } from './secure-message-v2-service';

/**
 * Taken from the keys of FOLDER_LOCATIONS, so the editor modes `compose` and `reply` stay out, and
 * a new location there won't compile until `folderViews` has an entry for it.
 */
export type ListedFolder = keyof typeof FOLDER_LOCATIONS;

export interface ListedThread extends ThreadSummary {
  /** Only set in the inbox. */
  readonly unRead?: boolean;
}

interface Sources {
  readonly messages: SecureMessageService;
  readonly mailbox: SecureMessageV2Service;
}

/** What a folder shows of its threads, and where it gets them. */
interface FolderView {
  readonly icon: string;
  readonly who: (thread: ListedThread) => string;
  readonly subject: (thread: ListedThread) => string;
  readonly preview: (thread: ListedThread) => string;
  readonly time: (thread: ListedThread) => string | undefined;
  readonly hasFiles: (thread: ListedThread) => boolean;
  /** Dictionary keys of what a thread without a sender, subject or preview shows instead. */
  readonly missing: { readonly who?: string; readonly subject: string; readonly preview?: string };
  readonly emptyText: string;
  /**
   * Pages count from 1.
   */
  readonly load: (from: Sources, page: number) => Observable<PagedResult<ListedThread>>;
}

/**
 * Has no `load`, so whatever spreads it must add one.
 */
const received = {
  icon: mailOpenOutline,
  who: ({ from }) => from,
  subject: ({ subject }) => subject,
  preview: ({ blurb }) => blurb,
  time: ({ received }) => received,
  hasFiles: ({ hasAttachments }) => hasAttachments,
  missing: { subject: 'messages.NO_SUBJECT' },
  emptyText: 'messages.NO_INBOX',
} as const satisfies Partial<FolderView>;

export const folderViews: Readonly<Record<ListedFolder, FolderView>> = {
  inbox: {
    ...received,
    // Copies the answer with its page numbers, which the list needs to go on, and replaces the
    // items alone.
    load: ({ messages }, page) =>
      messages
        .getInboxMessages(page, MESSAGES_PAGE_SIZE)
        .pipe(map((answer) => ({ ...answer, items: answer.items.map(withUnreadFlag) }))),
  },
  archive: {
    ...received,
    load: ({ messages }, page) => messages.getArchivedMessages(page, MESSAGES_PAGE_SIZE),
  },
  sent: {
    icon: mailOutline,
    who: ({ sentTo }) => sentTo,
    subject: ({ subject }) => subject,
    preview: ({ sentBlurb }) => sentBlurb,
    time: ({ sent }) => sent,
    hasFiles: ({ hasAttachments }) => hasAttachments,
    missing: { subject: 'messages.NO_SUBJECT' },
    emptyText: 'messages.NO_SENT',
    // Takes no page size, since the mailbox service cuts the pages itself. It waits until the
    // mailbox is loaded and sends no request of its own.
    load: ({ mailbox }, page) => mailbox.getSentPage(page),
  },
  drafts: {
    icon: createOutline,
    who: () => '',
    subject: ({ draftSubject }) => draftSubject,
    preview: ({ draftBlurb }) => draftBlurb,
    time: ({ drafted }) => drafted,
    hasFiles: ({ draftHasAttachments }) => draftHasAttachments,
    missing: { who: 'messages.DRAFT', subject: 'messages.NO_SUBJECT', preview: 'messages.NO_CONTENT' },
    emptyText: 'messages.NO_DRAFT',
    load: ({ messages }, page) => messages.getDraftMessages(page, MESSAGES_PAGE_SIZE),
  },
};

function withUnreadFlag(thread: ThreadSummary): ListedThread {
  // A thread may come without accents: `['Unread']` gives true, a missing list gives false rather
  // than undefined.
  return { ...thread, unRead: thread.accents?.includes(ThreadAccent.Unread) ?? false };
}
