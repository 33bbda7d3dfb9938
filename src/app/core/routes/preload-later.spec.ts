/*
 * Checks the order and the timing of the preloading with fake timers, through Angular's own
 * RouterPreloader. Each test opens a first page whose texts are still missing, then sets hasTexts,
 * and the loading may begin three seconds later. Since toObservable passes a signal on through an
 * effect, a tick must come before the timers move. The loaders note what was begun, so that a test
 * can compare the sequence after each stretch of time.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, type Route, Router, RouterPreloader, type Routes, withPreloading } from '@angular/router';
import { of, throwError } from 'rxjs';
import { pretendPhone } from '../../base/native/pretended-phone.testing';
import { LanguageService } from '../language/language-service';
import { AppLogger } from '../logging/app-logger';
import { LoadAhead } from './load-ahead';
import { OpenRequests } from './open-requests';
import { PreloadLater } from './preload-later';

@Component({ template: '' })
class FirstPage {}

async function openFirstPage(rooms: Routes = []) {
  const hasTexts = signal(false);
  TestBed.configureTestingModule({
    providers: [
      provideRouter([...rooms, { path: '**', component: FirstPage }], withPreloading(PreloadLater)),
      { provide: LanguageService, useValue: { hasTexts } },
      { provide: AppLogger, useValue: { warn: () => undefined } },
    ],
  });
  // The strategy must exist before the navigation: it creates LoadAhead, which waits for the first
  // NavigationEnd and would miss one that is already over.
  const strategy = TestBed.inject(PreloadLater);
  TestBed.inject(RouterPreloader).setUpPreloading();
  await TestBed.inject(Router).navigateByUrl('/');
  return { strategy, hasTexts };
}

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

it('loads ahead only when the first page has had its time, and lets a lost connection spoil no more than that', async () => {
  const { strategy, hasTexts } = await openFirstPage();
  const load = vi.fn(() => throwError(() => new Error('offline')));
  const loaded = vi.fn();
  strategy.preload({}, load).subscribe(loaded);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(load).not.toHaveBeenCalled();

  hasTexts.set(true);
  TestBed.tick();
  await vi.advanceTimersByTimeAsync(2999);
  expect(load).not.toHaveBeenCalled();
  // Makes 3999 ms in all, enough for the pause of 3000 and the calm moment of 100. The failed load
  // arrives as a plain undefined, because LoadAhead catches it.
  await vi.advanceTimersByTimeAsync(1000);
  expect(loaded.mock.calls).toEqual([[undefined]]);
});

it('loads nothing ahead while there is no connection, but on a phone, which has it all', async () => {
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const begun: string[] = [];
  const room = (path: string, rooms: Routes = []): Route => ({
    path,
    loadChildren: () => {
      begun.push(path);
      onLine.mockReturnValue(false); // the connection is lost again while this part loads
      return Promise.resolve(rooms);
    },
  });
  const { hasTexts } = await openFirstPage([room('menu', [room('billing')])]);
  hasTexts.set(true);
  const goOn = async () => {
    TestBed.tick();
    await vi.advanceTimersByTimeAsync(60_000);
    return begun;
  };
  expect(await goOn()).toEqual([]);
  // Each round allows one load, as the loader itself takes the connection away again: first the
  // menu, then the billing room found inside it.
  for (const rooms of [['menu'], ['menu', 'billing']]) {
    onLine.mockReturnValue(true);
    dispatchEvent(new Event('online'));
    expect(await goOn()).toEqual(rooms);
  }

  pretendPhone({ system: 'android' });
  const load = vi.fn(() => Promise.resolve());
  // The last loader left onLine at false, so this load can begin only because a phone doesn't wait
  // for a connection.
  await TestBed.inject(LoadAhead).next(load);
  expect(load).toHaveBeenCalled();
  pretendPhone({ system: 'web' });
  onLine.mockRestore();
});

it('loads one room after the other, those of the menu first, and none while somebody waits for an answer', async () => {
  const begun: string[] = [];
  // Keeps the resolver of each begun room, so that a test decides when its routes arrive.
  const come: Record<string, (routes: Routes) => void> = {};
  const room = (path: string, data: Route['data'] = {}): Route => ({
    path,
    data,
    loadChildren: () => {
      begun.push(path);
      return new Promise<Routes>((resolve) => (come[path] = resolve));
    },
  });
  const { hasTexts } = await openFirstPage([room('guests', { preload: 'last' }), room('menu')]);
  const requests = TestBed.inject(OpenRequests);
  const goOn = async () => {
    TestBed.tick();
    await vi.advanceTimersByTimeAsync(4000);
    return begun;
  };
  // Has to come before the texts do: the queue then fills after three seconds, but its loop stops
  // at the wait for calm.
  requests.add(1);
  hasTexts.set(true);
  expect(await goOn()).toEqual([]);

  requests.add(-1);
  expect(await goOn()).toEqual(['menu']);
  // The router holds the menu's load open until the inner rooms are loaded too. The queue goes on
  // because their arrival is announced, and the guests wait behind them although they were listed
  // first.
  come['menu']?.([room('billing'), room('messages')]);
  expect(await goOn()).toEqual(['menu', 'billing']);
  come['billing']?.([]);
  expect(await goOn()).toEqual(['menu', 'billing', 'messages']);
  come['messages']?.([]);
  expect(await goOn()).toEqual(['menu', 'billing', 'messages', 'guests']);
});

it('leaves out what only some patients open', async () => {
  const { strategy, hasTexts } = await openFirstPage();
  hasTexts.set(true);
  TestBed.tick();
  const load = vi.fn(() => of(null));
  strategy.preload({ data: { preload: false } }, load).subscribe();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(load).not.toHaveBeenCalled();
});
