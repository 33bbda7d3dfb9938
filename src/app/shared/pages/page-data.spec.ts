/*
 * Checks when `pageData` sends requests and what a page shows meanwhile. Each request is a
 * `Subject` kept in a list, so a test can answer, fail or end it at a chosen moment, even too
 * late. `look` lets everything settle and sums up value, loading state and error in one text. Most
 * tests alternate between a change and a look, as a request goes out only in between.
 */
import { Component, inject, signal, ViewContainerRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { AppLogger } from '../../core/logging/app-logger';
import { pageData } from './page-data';

@Component({ selector: 'kpt-page', template: '' })
class Page {
  readonly isOnScreen = signal(true);
  readonly requests: Subject<string>[] = [];
  readonly data = pageData(this.isOnScreen, () => {
    const request = new Subject<string>();
    this.requests.push(request);
    return request;
  });
}

@Component({ selector: 'kpt-pages', template: '' })
class Outlet {
  readonly pages = inject(ViewContainerRef);
}

/** Opens a page. A test answers its requests by their number. */
function open() {
  const logger = { error: vi.fn() };
  TestBed.configureTestingModule({ providers: [{ provide: AppLogger, useValue: logger }] });
  const { instance, changeDetectorRef } = TestBed.createComponent(Outlet).componentInstance.pages.createComponent(Page);
  // Requests must therefore start without change detection of the page itself.
  changeDetectorRef.detach(); // as Ionic does with a page that is about to be left
  const { data, isOnScreen, requests } = instance;
  /** What the page shows, once everything has settled. */
  const look = async () => {
    // Runs the pending effects; the real timeout after it lets promises finish before the state is
    // read.
    TestBed.tick();
    await new Promise((resolve) => setTimeout(resolve));
    // Parts that don't apply drop out: an old value during a new request reads "old, loading".
    return [data.value(), data.isLoading() && 'loading', data.error()?.message].filter(Boolean).join(', ');
  };
  return { data, isOnScreen, requests, logger, look };
}

it('fetches whenever the page comes into view, and gives up when it is left', async () => {
  const { isOnScreen, requests, look } = open();
  expect(await look()).toBe('loading');
  isOnScreen.set(false);
  expect(await look()).toBe('');
  // Leaving the page unsubscribes from the open request, which cancels it.
  expect(requests.map(({ observed }) => observed)).toEqual([false]);
  isOnScreen.set(true);
  expect(await look()).toBe('loading');
  requests[1]?.next('new');
  expect(await look()).toBe('new');
});

it('shows the last answer until there is a newer one', async () => {
  const { data, isOnScreen, requests, look } = open();
  await look();
  // The subject stays open here: the first value is enough to end the loading state.
  requests[0]?.next('old');
  expect(await look()).toBe('old');
  isOnScreen.set(false);
  expect(await look()).toBe('old');
  isOnScreen.set(true);
  expect(await look()).toBe('old, loading');
  // A failure adds the error but keeps the last value; `refresh` then clears the error while it
  // loads.
  requests[1]?.error(new Error('offline'));
  expect(await look()).toBe('old, offline');
  data.refresh();
  expect(await look()).toBe('old, loading');
  requests[2]?.next('new');
  expect(await look()).toBe('new');
});

it('fetches again when the connection comes back, if the last request has failed', async () => {
  const { requests, look } = open();
  await look();
  const comeBack = () => {
    dispatchEvent(new Event('online'));
    return look();
  };
  requests[0]?.error(new Error('offline'));
  expect(await look()).toBe('offline');
  expect(await comeBack()).toBe('loading');
  requests[1]?.next('new');
  // The last request has succeeded this time, so the same event causes no third one.
  expect(await comeBack()).toBe('new');
  expect(requests).toHaveLength(2);
});

it('shows no answer that a newer request has overtaken', async () => {
  const { data, requests, look } = open();
  await look();
  data.refresh();
  // The new request hasn't gone out yet, but `refresh` has already made the answer to the old one
  // worthless.
  requests[0]?.next('late');
  expect(data.value()).toBeUndefined();
  data.refresh(); // two calls at once make one request
  expect(await look()).toBe('loading');
  requests[0]?.next('later');
  requests[1]?.next('new');
  expect(await look()).toBe('new');
  expect(requests).toHaveLength(2);
});

// A request that completes without a value counts as an error, too, so the page doesn't go on
// loading forever.
it.each([
  ['fails', (request?: Subject<string>) => request?.error(new Error('offline'))],
  ['ends without an answer', (request?: Subject<string>) => request?.complete()],
])('logs a request that %s, and shows nothing of it by itself', async (_, end) => {
  const { data, requests, logger, look } = open();
  await look();
  end(requests[0]);
  await look();
  expect(data.error()).toBeDefined();
  expect(logger.error).toHaveBeenCalledOnce();
});
