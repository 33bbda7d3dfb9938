/*
 * Builds comparators that sort threads newest first, each by the first filled time in its own
 * order of preference.
 */
import type { ThreadSummary } from './thread';

/** Newest first; threads without any of these times come last. */
export const compareThreadsBySent = newestFirst('sent', 'received');
export const compareThreadsByDrafted = newestFirst('drafted');
export const compareThreadsByReceived = newestFirst('received', 'sent', 'drafted');

function newestFirst(...times: ('sent' | 'received' | 'drafted')[]) {
  const timeOf = (thread: ThreadSummary) => {
    // Missing or empty times are passed over in favour of the next one listed.
    const text = times.map((time) => thread[time]).find(Boolean);
    return text ? Date.parse(text) : 0;
  };
  return (a: ThreadSummary, b: ThreadSummary) => timeOf(b) - timeOf(a);
}
