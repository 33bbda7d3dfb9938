import { MessageLocation, ThreadAccent, type ThreadSummary } from './thread';

/** A thread with its marks and folders as flags. */
export interface FlaggedThread extends ThreadSummary {
  isRead: boolean;
  /** Whether the thread is in the archive and nowhere else. */
  isArchived: boolean;
  /** Whether the thread is among the sent messages and nowhere else. */
  isSent: boolean;
  isLocked: boolean;
}

export function withThreadFlags(threads: Readonly<Record<string, ThreadSummary>>): Record<string, FlaggedThread> {
  return Object.fromEntries(Object.entries(threads).map(([id, thread]) => [id, flagged(thread)]));
}

function flagged(thread: ThreadSummary): FlaggedThread {
  const { accents, locations } = thread;
  const isOnlyIn = (folder: MessageLocation) => locations?.every((location) => location === folder) ?? false;
  return {
    ...thread,
    isRead: !accents?.includes(ThreadAccent.Unread),
    isArchived: isOnlyIn(MessageLocation.Archived),
    isSent: isOnlyIn(MessageLocation.Sent),
    isLocked: accents?.includes(ThreadAccent.Locked) ?? false,
  };
}
