import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { of, throwError } from 'rxjs';
import { LanguageService } from '../language/language-service';
import { AppLogger } from '../logging/app-logger';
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

it('leaves out what only some patients open', async () => {
  const { strategy, hasTexts } = await openFirstPage();
  hasTexts.set(true);
  TestBed.tick();
  const load = vi.fn(() => of(null));
  strategy.preload({ data: { preload: false } }, load).subscribe();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(load).not.toHaveBeenCalled();
});
