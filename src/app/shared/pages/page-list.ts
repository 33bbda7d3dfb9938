import { computed, linkedSignal, type Signal } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { FilledPage, PagedResult } from '../../api/portal/paged-result';
import { pageData, type PageData } from './page-data';

/** A list that comes page by page. Its value holds all items so far; `refresh` starts with the first page. */
export interface PageList<T> extends PageData<FilledPage<T>> {
  readonly hasMore: Signal<boolean>;
  /** Fetches the next page, or once more the one that failed. */
  loadMore(): void;
  /** Why the next page didn't come. */
  readonly moreError: Signal<Error | undefined>;
}

/** Needs a `kpt-list-foot` below the list, which fetches further pages on scrolling. */
export function pageList<T>(
  isOnScreen: Signal<boolean>,
  fetch: (page: number) => Observable<PagedResult<T>>,
): PageList<T> {
  /** Back to the first page whenever the list comes into view. */
  const wantedPage = linkedSignal({ source: isOnScreen, computation: () => 1 });
  const isFirst = computed(() => wantedPage() === 1);
  const list: PageData<FilledPage<T>> = pageData(isOnScreen, () => {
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

function append<T>(before: FilledPage<T> | undefined, page: PagedResult<T>): FilledPage<T> {
  const { items, currentPage, totalPages } = { ...page, items: page.items ?? [] };
  if (!Number.isInteger(totalPages)) throw new Error('An answer without content');
  if (!before) return { items, currentPage, totalPages };
  // If the list has become shorter, the service sends its last page, which is shown already.
  if (currentPage <= before.currentPage) return { ...before, totalPages: before.currentPage };
  // If the list has become longer, its next page begins with items that are shown already.
  const shown = new Set(before.items.map((item) => JSON.stringify(item)));
  const others = items.filter((item) => !shown.has(JSON.stringify(item)));
  return { items: [...before.items, ...others], currentPage, totalPages };
}
