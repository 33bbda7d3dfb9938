import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import type { PagedResult } from '../../api/portal/paged-result';
import { AppLogger } from '../../core/logging/app-logger';
import { pageList } from './page-list';

/** Opens a list of three pages. A test answers its requests by their number. */
function open() {
  const isOnScreen = signal(true);
  const requests: { page: number; answer$: Subject<PagedResult<string>> }[] = [];
  TestBed.configureTestingModule({ providers: [{ provide: AppLogger, useValue: { error: vi.fn() } }] });
  const list = TestBed.runInInjectionContext(() =>
    pageList(isOnScreen, (page) => {
      const answer$ = new Subject<PagedResult<string>>();
      requests.push({ page, answer$ });
      return answer$;
    }),
  );
  const settle = async () => {
    TestBed.tick();
    await new Promise((resolve) => setTimeout(resolve));
  };
  /** What is shown after this answer to the latest request. */
  const after = async (answer: Partial<PagedResult<string>> | Error = {}) => {
    await settle();
    const { page = 0, answer$ } = requests.at(-1) ?? {};
    if (answer instanceof Error) answer$?.error(answer);
    else answer$?.next({ items: [`page ${String(page)}`], currentPage: page, totalPages: 3, ...answer });
    await settle();
    return list.value()?.items;
  };
  const asked = () => requests.map(({ page }) => page);
  return { list, isOnScreen, requests, after, asked, settle };
}

const [first, second, third] = ['page 1', 'page 2', 'page 3'];

it('asks for page after page, one at a time, and for none beyond the last', async () => {
  const { list, after, asked } = open();
  expect(await after()).toEqual([first]);
  list.loadMore();
  list.loadMore();
  expect(await after()).toEqual([first, second]);
  list.loadMore();
  expect(await after()).toEqual([first, second, third]);
  expect(list.hasMore()).toBe(false);
  list.loadMore();
  expect(await after()).toEqual([first, second, third]);
  expect(asked()).toEqual([1, 2, 3]);
});

it.each(['is refreshed', 'comes into view again'])(
  'begins again when it %s, and drops a page on its way',
  async (how) => {
    const { list, isOnScreen, requests, after, asked, settle } = open();
    await after();
    list.loadMore();
    await settle();
    if (how === 'is refreshed') list.refresh();
    else {
      isOnScreen.set(false);
      await settle();
      isOnScreen.set(true);
    }
    requests[1]?.answer$.next({ items: ['late'], currentPage: 2, totalPages: 3 });
    expect(list.value()?.items).toEqual([first]);
    expect(await after({ items: ['new'] })).toEqual(['new']);
    list.loadMore();
    expect(await after()).toEqual(['new', second]);
    expect(asked()).toEqual([1, 2, 1, 2]);
  },
);

it('keeps what it has when a page fails, and asks for that page again', async () => {
  const { list, after, asked } = open();
  const errors = () => [list.error()?.message, list.moreError()?.message];
  expect(await after(new Error('offline'))).toBeUndefined();
  expect(errors()).toEqual(['offline', undefined]);
  list.refresh();
  await after();
  list.loadMore();
  expect(await after(new Error('offline'))).toEqual([first]);
  expect(errors()).toEqual([undefined, 'offline']);
  list.loadMore();
  expect(await after()).toEqual([first, second]);
  expect(errors()).toEqual([undefined, undefined]);
  expect(asked()).toEqual([1, 1, 2, 2]);
});

it('ends where a list has become shorter', async () => {
  const { list, after } = open();
  await after();
  list.loadMore();
  expect(await after({ currentPage: 1 })).toEqual([first]);
  expect(list.hasMore()).toBe(false);
});

it('shows nothing twice when a list has become longer', async () => {
  const { list, after } = open();
  await after({ items: ['May 3', 'May 2'] });
  list.loadMore();
  expect(await after({ items: ['May 2', 'May 1'] })).toEqual(['May 3', 'May 2', 'May 1']);
});

it.each([
  ['an empty list', { currentPage: 1, totalPages: 0 }, [], undefined],
  ['an answer without content', {}, undefined, 'An answer without content'],
])('tells %s', async (_, answer, items, error) => {
  const { list, requests, settle } = open();
  await settle();
  requests[0]?.answer$.next(answer as PagedResult<string>);
  await settle();
  expect([list.value()?.items, list.error()?.message]).toEqual([items, error]);
});
