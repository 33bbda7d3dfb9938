/*
 * Keeps the present page and its counters in `pageInfo`, and tells listeners when they change. A
 * change of page emits counters only; the caller then passes in the whole folder to get the
 * threads of that page. The subject does not replay, so a listener has to subscribe before the
 * change it wants to hear of.
 */
import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import type { ThreadSummary } from '../api/secure-messaging/thread';
import { MESSAGES_PAGE_SIZE, TOTAL_PAGES_UNKNOWN } from '../features/messages/mailbox-folder';

export interface PageInfo {
  readonly page: number;
  readonly pageSize: number;
  readonly totalPages: number;
  readonly totalThreads: number;
}

export interface PaginatedThreadSummaries {
  readonly currentPage: number;
  readonly pageSize: number;
  readonly totalPages: number;
  readonly totalCount: number;
  /** The threads of the page; only from `calculateThreadSummariesAndPageInfo`. */
  readonly items?: ThreadSummary[];
}

const beforeFirstPage: PageInfo = {
  page: 1,
  pageSize: MESSAGES_PAGE_SIZE,
  totalPages: TOTAL_PAGES_UNKNOWN,
  totalThreads: 0,
};

/** Cuts a folder that is all on the phone into pages, and emits each change of page. */
@Injectable({ providedIn: 'root' })
export class ThreadPaginationService {
  private readonly changes = new Subject<PaginatedThreadSummaries>();
  readonly paginatedThreadSummaries$ = this.changes.asObservable();
  pageInfo = beforeFirstPage;

  /**
   * Unlike the other methods that change `pageInfo`, this one emits nothing.
   */
  initializePageInfo(info: PageInfo): void {
    this.pageInfo = info;
  }

  setPage(page: number): void {
    this.pageInfo = { ...this.pageInfo, page };
    this.changes.next(this.counters());
  }

  resetPageInfo(): void {
    this.pageInfo = beforeFirstPage;
    this.changes.next(this.counters());
  }

  calculateThreadSummariesAndPageInfo(summaries: readonly ThreadSummary[]) {
    const { page, pageSize } = this.pageInfo;
    const totalThreads = summaries.length;
    // An empty folder goes back to page 1 with an unknown number of pages, not zero.
    this.pageInfo = totalThreads
      ? { page, pageSize, totalPages: Math.ceil(totalThreads / pageSize), totalThreads }
      : beforeFirstPage;
    // With 45 threads, 20 to a page, page 3 of 3 is `slice(40, 60)`: the last 5 threads.
    const cut = { ...this.counters(), items: summaries.slice((page - 1) * pageSize, page * pageSize) };
    this.changes.next(cut);
    return cut;
  }

  private counters(): PaginatedThreadSummaries {
    const { page: currentPage, pageSize, totalPages, totalThreads: totalCount } = this.pageInfo;
    return { currentPage, pageSize, totalPages, totalCount };
  }
}
