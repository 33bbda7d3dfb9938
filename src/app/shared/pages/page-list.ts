import { computed, linkedSignal, type Signal } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { PagedResult } from '../../api/portal/paged-result';
import { pageData, type PageData } from './page-data';

type Pages<T> = Required<PagedResult<T>>;

/** A list that a service gives page by page. Its value holds the items of all pages so far; `refresh` begins anew. */
export interface PageList<T> extends PageData<Pages<T>> {
  readonly hasMore: Signal<boolean>;
  /** Fetches the next page, or once more the one that failed. */
  loadMore(): void;
  /** Why the next page didn't come. What came before it stays. */
  readonly moreError: Signal<Error | undefined>;
}

/** Put `kpt-list-foot` below the list: it fetches further pages as one scrolls. */
export function pageList<T>(
  isOnScreen: Signal<boolean>,
  fetch: (page: number) => Observable<PagedResult<T>>,
): PageList<T> {
  /** The first one whenever the list comes into view. */
  const wantedPage = linkedSignal({ source: isOnScreen, computation: () => 1 });
  const isFirst = computed(() => wantedPage() === 1);
  const list: PageData<Pages<T>> = pageData(isOnScreen, () => {
    const before = isFirst() ? undefined : list.value();
    return fetch(wantedPage()).pipe(map((answer) => append(before, answer)));
  });
  const lastPage = computed(() => list.value()?.currentPage ?? 0);
  const hasMore = computed(() => lastPage() < (list.value()?.totalPages ?? 0));
  return {
    ...list,
    error: computed(() => (isFirst() ? list.error() : undefined)),
    moreError: computed(() => (isFirst() ? undefined : list.error())),
    hasMore,
    refresh: () => {
      wantedPage.set(1);
      list.refresh();
    },
    loadMore: () => {
      if (list.isLoading() || !hasMore()) return;
      wantedPage.set(lastPage() + 1);
      list.refresh();
    },
  };
}

function append<T>(before: Pages<T> | undefined, { items = [], currentPage, totalPages }: PagedResult<T>): Pages<T> {
  if (!Number.isInteger(totalPages)) throw new Error('An answer without content');
  if (!before) return { items, currentPage, totalPages };
  // A list that has become shorter meanwhile answers with its last page, which is here already.
  if (currentPage <= before.currentPage) return { ...before, totalPages: before.currentPage };
  // One that has become longer begins its next page with what ended the last.
  const shown = new Set(before.items.map((item) => JSON.stringify(item)));
  const others = items.filter((item) => !shown.has(JSON.stringify(item)));
  return { items: [...before.items, ...others], currentPage, totalPages };
}
