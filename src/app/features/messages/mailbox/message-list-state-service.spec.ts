/*
 * Tests the list state together with the real SecureMessageV2Service; just the requests beneath
 * them are replaced. Sent threads are answered at once from a made-up mailbox, while inbox
 * requests stay open until the test answers or fails them. A test follows a folder, names it as
 * the active one and lets the work settle before it looks at the result.
 */
import { TestBed } from '@angular/core/testing';
import { type Observable, of, Subject } from 'rxjs';
import { SecureMessagingMailboxesApi } from '../../../api/secure-messaging/secure-messaging-mailboxes-api';
import type { ThreadSummary, ThreadSummaryPage } from '../../../api/secure-messaging/thread';
import { AppLogger } from '../../../core/logging/app-logger';
import { SessionTokens } from '../../../core/session/session-tokens';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { SecureMessageService } from '../secure-message-service';
import type { ListedFolder } from './folder-views';
import { MessageListStateService } from './message-list-state-service';
import { SecureMessageV2Service } from './secure-message-v2-service';

/**
 * In "Sent" unless told otherwise, since the mailbox service drops threads whose locations lack
 * the folder asked for.
 */
const thread = (id: string, more: Partial<ThreadSummary> = {}) =>
  ({ id, locations: ['Sent'], ...more }) as ThreadSummary;

/** A mailbox with sent threads. `inbox` lists the requests for the inbox, which the test answers. */
function open(sentThreads: number) {
  fillStorage({ sub: 'maya' });
  const inbox: { page: number; answer$: Subject<ThreadSummaryPage> }[] = [];
  const threads = Object.fromEntries(
    Array.from({ length: sentThreads }, (_, index) => {
      const id = String(index + 1);
      // Each thread is a minute older than the one before: index 0 is midnight, index 1 is 23:59
      // the day before. Thread 1 is therefore the newest.
      return [id, thread(id, { sent: new Date(2026, 0, 1, 0, -index).toISOString() })];
    }),
  );
  TestBed.configureTestingModule({
    providers: [
      MessageListStateService,
      { provide: AppLogger, useValue: { error: vi.fn() } },
      {
        provide: SecureMessagingMailboxesApi,
        useValue: { v1SecureMessagingMailboxesMailboxIdThreadsGet: () => of({ threads }) },
      },
      {
        provide: SecureMessageService,
        useValue: {
          getInboxMessages: (page: number): Observable<ThreadSummaryPage> => {
            // A new subject per call keeps the requests apart, so page 2 can fail after page 1 has
            // succeeded.
            const answer$ = new Subject<ThreadSummaryPage>();
            inbox.push({ page, answer$ });
            return answer$;
          },
        },
      },
    ],
  });
  const mailbox = TestBed.inject(SecureMessageV2Service);
  const state = TestBed.inject(MessageListStateService);
  // Runs pending effects, then waits for a timer so that promises already under way can finish.
  const settle = async () => {
    TestBed.tick();
    await new Promise((resolve) => setTimeout(resolve));
  };
  // Does what the page does when the patient picks a folder.
  const show = async (folder: ListedFolder) => {
    mailbox.activeMode$.next(folder);
    await settle();
  };
  // In this order: threads so far, current page, number of pages, whether anything has loaded.
  const shown = () => [state.messageThreads().length, state.pageNumber(), state.totalPages(), state.initialized()];
  return { inbox, mailbox, state, settle, show, shown };
}

// Each row has the number of sent threads, then what is shown after each page. The threads add up:
// 25 make 10, 20 and 25 over ceil(25 / 10) = 3 pages. With none, the 0 pages turn into -1, for
// unknown.
it.each([
  [0, [[0, 1, -1, true]]],
  [10, [[10, 1, 1, true]]],
  [
    25,
    [
      [10, 1, 3, true],
      [20, 2, 3, true],
      [25, 3, 3, true],
    ],
  ],
])('cuts %i sent threads into pages, and asks for none beyond the last', async (sentThreads, pages) => {
  const { mailbox, state, settle, show, shown } = open(sentThreads);
  state.follow('sent');
  await show('sent');
  expect(state.initialized()).toBe(false); // not loaded yet, which differs from an empty folder
  // The list asked for its first page before this, so it must fill by itself once the mailbox
  // arrives.
  mailbox.getMailBoxThreads().subscribe();
  await settle();
  for (const page of pages) {
    expect(shown()).toEqual(page);
    state.loadData();
    await settle();
  }
  // The loop also asked for more after the last page, which must have changed nothing.
  expect(shown()).toEqual(pages.at(-1));
});

it('marks unread threads, and begins again after a page that didn’t come', async () => {
  const { inbox, state, settle, show, shown } = open(0);
  state.follow('inbox');
  await show('inbox');
  const items = [thread('a', { accents: ['Unread'] }), thread('b')];
  inbox[0]?.answer$.next({ items, currentPage: 1, totalPages: 3 });
  await settle();
  expect(state.messageThreads().map(({ unRead }) => unRead)).toEqual([true, false]);

  state.loadData();
  await settle();
  inbox[1]?.answer$.error(new Error('offline'));
  await settle();
  // The failed second page leaves the two threads of the first in place.
  expect(shown()).toEqual([2, 1, 3, true]);
  state.loadData();
  await settle();
  // The third request is for page 1 again, not another try at page 2.
  expect(inbox.map(({ page }) => page)).toEqual([1, 2, 1]);
});

it('keeps nothing of one patient for the next', async () => {
  const { mailbox, state, settle, show } = open(3);
  mailbox.getMailBoxThreads().subscribe();
  await show('sent');
  fillStorage({ sub: 'sam' });
  TestBed.inject(SessionTokens).forgotten$.next();
  // Had the folder and threads of the first patient survived, this would fill the list with the 3
  // old threads.
  state.follow('sent');
  await settle();
  expect([mailbox.activeMode$.value, mailbox.allThreadSummaries, state.messageThreads()]).toEqual([null, {}, []]);
});
