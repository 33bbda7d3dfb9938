/*
 * Pins how threads are ordered and flagged: the first test sorts one list with all three
 * comparators, the second runs a table of partial threads through `withThreadFlags`.
 */
import type { ThreadSummary } from './thread';
import { withThreadFlags } from './thread-flags';
import { compareThreadsByDrafted, compareThreadsByReceived, compareThreadsBySent } from './thread-order';

const thread = (id: string, fields: Partial<ThreadSummary> = {}) => ({ id, ...fields }) as ThreadSummary;

it('puts the newest thread first, by the times that its folder counts', () => {
  const threads = [thread('no time'), thread('drafted', { drafted: '2026-05-04T10:00:00Z', received: '' }), thread('received', { received: '2026-05-02T10:00:00Z', sent: '2026-05-06T10:00:00Z' }), thread('sent', { sent: '2026-05-03T10:00:00Z' }), thread('no time either')];
  const order = (compare: (a: ThreadSummary, b: ThreadSummary) => number) => threads.toSorted(compare).map(({ id }) => id);

  // `received` ranks by 2 May although it was sent on 6 May; `sent` falls back to 3 May and
  // `drafted` to 4 May.
  expect(order(compareThreadsByReceived)).toEqual(['drafted', 'sent', 'received', 'no time', 'no time either']);
  // `drafted` ties at 0 with the two threads without times, and the stable sort keeps their input
  // order.
  expect(order(compareThreadsBySent)).toEqual(['received', 'sent', 'no time', 'drafted', 'no time either']);
  expect(order(compareThreadsByDrafted)).toEqual(['drafted', 'no time', 'received', 'sent', 'no time either']);
});

// An empty folder list makes both folder flags true, as `every` holds for no elements; an absent
// list makes both false.
it.each([
  [{}, { isRead: true, isLocked: false, isArchived: false, isSent: false }],
  [{ locations: [] }, { isArchived: true, isSent: true }],
  [{ locations: ['Sent'] }, { isArchived: false, isSent: true }],
  [
    { accents: ['Unread', 'Locked'], locations: ['Archived', 'Received'] },
    { isRead: false, isLocked: true, isArchived: false, isSent: false },
  ],
] as [Partial<ThreadSummary>, object][])('reads the marks and folders of %j', (fields, flags) => {
  const threads = { t: thread('t', fields) };
  expect(withThreadFlags(threads)['t']).toMatchObject({ ...fields, ...flags });
  // Compared with a freshly built thread to show that the input was not changed.
  expect(threads).toEqual({ t: thread('t', fields) });
});
