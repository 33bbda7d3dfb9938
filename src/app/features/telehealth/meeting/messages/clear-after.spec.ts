/*
 * Uses fake timers to check that a newer notice gets its full three seconds and that a null clears
 * at once.
 */
import { Subject } from 'rxjs';
import { clearAfter } from './clear-after';

it('gives each notice its own time, and takes one back at once', () => {
  vi.useFakeTimers();
  const notices$ = new Subject<string | null>();
  const shown: (string | null)[] = [];
  const showing = clearAfter(notices$, 3000).subscribe((notice) => shown.push(notice));
  notices$.next('first');
  vi.advanceTimersByTime(2999);
  notices$.next('second');
  vi.advanceTimersByTime(2999);
  expect(shown).toEqual(['first', 'second']);
  vi.advanceTimersByTime(1);
  // 'second' came at 2999 ms, so its null is due at 5999 ms, the moment just reached; the newer
  // value had dropped the timer of 'first'.
  expect(shown).toEqual(['first', 'second', null]);

  notices$.next('third');
  notices$.next(null);
  vi.advanceTimersByTime(3000);
  // The null cancels the timer of 'third', so no second null follows.
  expect(shown.slice(3)).toEqual(['third', null]);
  showing.unsubscribe();
  vi.useRealTimers();
});
