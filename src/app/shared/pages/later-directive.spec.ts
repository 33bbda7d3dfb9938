/*
 * Checks how a component that is loaded late survives a lost script, both offline and online. The
 * fake `load` decides whether the code arrives, and fake timers make the pauses between attempts
 * exact. A page shows "here" as soon as the part is drawn.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { Mock } from 'vitest';
import { LaterDirective } from './later-directive';

@Component({ template: 'here' })
class LatePart {}

let load: Mock<() => Promise<typeof LatePart>>;
const lose = () => Promise.reject(new TypeError('Failed to fetch dynamically imported module'));

@Component({ imports: [LaterDirective], template: '<ng-container [kptLater]="load" />' })
class Page {
  /**
   * Read when a page is created, so `beforeEach` has to set a new mock before `open` is called.
   */
  protected readonly load = load;
}
const open = () => TestBed.createComponent(Page).nativeElement as HTMLElement;

beforeEach(() => {
  vi.useFakeTimers();
  load = vi.fn(() => Promise.resolve(LatePart));
});
afterEach(() => {
  vi.useRealTimers();
});

it('shows a part whose code got lost with the connection when that is back, and asks for none before', async () => {
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(true);
  // The first attempt takes the connection down with it; later calls would succeed again.
  load.mockImplementationOnce(() => {
    onLine.mockReturnValue(false);
    return lose();
  });
  const pages = [open()];
  await vi.advanceTimersByTimeAsync(0);
  pages.push(open());
  // Far longer than all the pauses together (1 + 4 + 9 = 14 seconds), so a retry that ignored the
  // connection would show up as a second call.
  await vi.advanceTimersByTimeAsync(60_000);
  const texts = () => pages.map(({ textContent }) => textContent);
  expect([load.mock.calls.length, ...texts()]).toEqual([1, '', '']);

  onLine.mockRestore();
  dispatchEvent(new Event('online'));
  await vi.advanceTimersByTimeAsync(0);
  expect(texts()).toEqual(['here', 'here']);
});

it('tries again 1, 4 and 9 seconds after a script got lost', async () => {
  load.mockImplementationOnce(lose).mockImplementationOnce(lose).mockImplementationOnce(lose);
  const page = open();
  for (const seconds of [1, 4, 9]) {
    // Stops one millisecond before the next attempt, to prove that it doesn't come early.
    await vi.advanceTimersByTimeAsync(seconds * 1000 - 1);
    expect(page.textContent).toBe('');
    await vi.advanceTimersByTimeAsync(1);
  }
  // One first attempt and three retries; the last of them succeeds.
  expect([load.mock.calls.length, page.textContent]).toEqual([4, 'here']);
});
