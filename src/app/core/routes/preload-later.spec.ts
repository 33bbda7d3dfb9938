import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, type Route, Router } from '@angular/router';
import { EMPTY, of, Subject, throwError } from 'rxjs';
import { LanguageService } from '../language/language-service';
import { AppLogger } from '../logging/app-logger';
import { OpenRequests } from '../requests/open-requests';
import { PreloadLater } from './preload-later';

@Component({ template: '' })
class FirstPage {}

async function openFirstPage() {
  const hasTexts = signal(false);
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', component: FirstPage }]),
      { provide: LanguageService, useValue: { hasTexts } },
      { provide: AppLogger, useValue: { warn: () => undefined } },
    ],
  });
  const strategy = TestBed.inject(PreloadLater);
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
  await vi.advanceTimersByTimeAsync(1000);
  expect(loaded.mock.calls).toEqual([[undefined]]);
});

it('loads one room after the other, those of the menu first, and none while a page opens or waits for an answer', async () => {
  const { strategy, hasTexts } = await openFirstPage();
  const requests = TestBed.inject(OpenRequests);
  const begun: string[] = [];
  const rooms = Object.fromEntries(['guests', 'menu', 'billing'].map((name) => [name, new Subject<unknown>()]));
  const preload = (name: string, data?: Route['data']) =>
    strategy
      .preload({ ...(data && { data }) }, () => {
        begun.push(name);
        return rooms[name] ?? EMPTY;
      })
      .subscribe(() => {
        if (name === 'menu') preload('billing');
      });
  const goOn = async () => {
    TestBed.tick();
    await vi.advanceTimersByTimeAsync(4000);
    return begun;
  };
  preload('guests', { preload: 'last' });
  preload('menu');
  requests.add(1);
  hasTexts.set(true);
  expect(await goOn()).toEqual([]);

  requests.add(-1);
  expect(await goOn()).toEqual(['menu']);
  rooms['menu']?.next(null);
  expect(await goOn()).toEqual(['menu', 'billing']);
  rooms['billing']?.error(new Error('offline'));
  expect(await goOn()).toEqual(['menu', 'billing', 'guests']);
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
