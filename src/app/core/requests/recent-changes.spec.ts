/*
 * Checks `RecentChanges` on a fake clock: how long changed values are kept, when a saved value
 * counts, and when pages read again. `SessionTokens` is replaced by a stub, so that a test can
 * play the sign-out through `forgotten$`.
 */
import { TestBed } from '@angular/core/testing';
import { defer, type Observable, of, Subject, throwError } from 'rxjs';
import { BadRequestError } from '../../base/errors/errors';
import { SessionTokens } from '../session/session-tokens';
import { RecentChanges } from './recent-changes';

const forgotten$ = new Subject<void>();
let recent: RecentChanges;

beforeEach(() => {
  // Also replaces `Date`, by which the age of a change is measured.
  vi.useFakeTimers();
  TestBed.configureTestingModule({
    providers: [{ provide: SessionTokens, useValue: { forgotten$, areStored: () => true } }],
  });
  recent = TestBed.inject(RecentChanges);
});
afterEach(() => vi.useRealTimers());

it('keeps each changed value until after the last look, and at most until the sign-out', () => {
  const read = (...names: string[]) => names.map((name) => recent.of(name));
  recent.add({ city: 'Reno', zip: '89501' }, 'home');
  vi.advanceTimersByTime(75_000);
  recent.add({ city: 'Fresno' }, 'home', 'new home');
  // Both names share one map since the call before, so this change shows under `home` too.
  recent.add({ city: 'Albany' }, 'new home');
  const latest = { city: 'Albany', zip: '89501' };
  expect(read('home', 'new home', 'work')).toEqual([latest, latest, {}]);
  // Now at 150 seconds: the city is 75 seconds old and within the 80, while the zip from the start
  // has gone.
  vi.advanceTimersByTime(75_000);
  expect(read('home', 'new home')).toEqual([{ city: 'Albany' }, { city: 'Albany' }]);
  forgotten$.next();
  expect(read('home')).toEqual([{}]);
});

it.each<[string, Observable<unknown>, object]>([
  ['the new value', of(null), { city: 'Fresno', zip: '89501' }],
  ['the one before after a refusal', throwError(() => new BadRequestError()), { city: 'Reno', zip: '89501' }],
  ['the one before if no answer comes', throwError(() => new Error('offline')), { city: 'Reno', zip: '89501' }],
])('keeps %s', (_, answer$, kept) => {
  recent.add({ city: 'Reno', zip: '89501' }, 'home');
  // `whenSaved` acts on a value only, so a failure leaves Reno. The empty error handler keeps RxJS
  // from reporting the failure as unhandled.
  answer$.pipe(recent.whenSaved({ city: 'Fresno', zip: '89501' }, 'home')).subscribe({ error: () => undefined });
  expect(recent.of('home')).toEqual(kept);
});

it('reads again what a page shows, ever more rarely, and keeps the last answer when that fails', () => {
  const answers = ['old', 'old', new Error('offline'), 'new', 'new', 'new'];
  const seen: unknown[] = [];
  const start = Date.now();
  // Each subscription takes the next answer. The six are used at 0, 2, 5, 12, 30 and 75 seconds;
  // the one at 5 fails and leaves no entry in `seen`.
  const ask$ = defer(() => {
    const answer = answers.shift();
    return answer instanceof Error ? throwError(() => answer) : of(answer);
  });
  const leave = ask$.pipe(recent.follow).subscribe((answer) => seen.push([(Date.now() - start) / 1000, answer]));
  recent.noteChange();
  vi.advanceTimersByTime(80_000);
  expect(seen).toEqual([
    [0, 'old'],
    [2, 'old'],
    [12, 'new'],
    [30, 'new'],
    [75, 'new'],
  ]);
  leave.unsubscribe();
});
