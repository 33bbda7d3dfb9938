/*
 * Tests three helpers by what their callers notice: a cache that shares one request among many
 * readers, a queue that runs tasks one by one, and locks counted by name. Streams are written down
 * by `heard` as lists of values, failures and ends. The clock is fake where time matters, so
 * intervals and delays pass at once.
 */
import { concat, delay, NEVER, type Observable, of, Subject, throwError } from 'rxjs';
import { PageLockService } from './page-lock-service';
import { TaskQueueService } from './task-queue-service';
import { ThrottledRequestCache } from './throttled-request-cache';

/** Records what a stream emits. */
function heard<T>(stream: Observable<T>): unknown[] {
  const notes: unknown[] = [];
  stream.subscribe({
    next: (value) => notes.push(value),
    error: (failure: unknown) => notes.push(`failed: ${String(failure)}`),
    complete: () => notes.push('end'),
  });
  return notes;
}

describe('a request that many wait for', () => {
  // One subject per request sent, in order, so that a test decides when and how each one is
  // answered.
  let answers: Subject<string>[];
  const request = vi.fn(() => {
    const answer = new Subject<string>();
    answers.push(answer);
    return answer;
  });

  beforeEach(() => {
    vi.useFakeTimers();
    answers = [];
    request.mockClear();
  });

  afterEach(() => {
    vi.useRealTimers();
  });

  it('is sent once in an interval; later readers have the old answer at once', () => {
    const cache = new ThrottledRequestCache(request, 10_000);
    const first = heard(cache.get());
    const second = heard(cache.get());
    answers[0]?.next('a');
    vi.advanceTimersByTime(5_000);
    const third = heard(cache.get());
    expect(request).toHaveBeenCalledTimes(1);

    // Now at 12 seconds, past the interval of 10: the fourth reader gets the old `a` at once, and
    // its call sends the second request.
    vi.advanceTimersByTime(7_000);
    const fourth = heard(cache.get());
    expect(request).toHaveBeenCalledTimes(2);
    expect(fourth).toEqual(['a']);
    answers[1]?.next('b');
    // Readers stay subscribed, so the refreshed `b` reaches all four, and no list has an end.
    expect([first, second, third, fourth]).toEqual(Array(4).fill(['a', 'b']));
  });

  it('tells those who wait that it failed, and the next reader asks again', () => {
    // With an endless interval, only the failure can be the reason for a second request.
    const cache = new ThrottledRequestCache(request, Infinity);
    const waiting = [heard(cache.get()), heard(cache.get())];
    answers[0]?.error('offline');
    expect(waiting).toEqual([['failed: offline'], ['failed: offline']]);

    const next = heard(cache.get());
    answers[1]?.next('a');
    expect(next).toEqual(['a']);

    // A failed refresh isn't told to readers who have an answer.
    const refreshed = heard(cache.refresh());
    answers[2]?.error('offline');
    expect(next).toEqual(['a']);
    expect(refreshed).toEqual([undefined, 'end']);
  });

  it('is refreshed whatever the interval, but never twice at a time', () => {
    const cache = new ThrottledRequestCache(request, 10_000);
    const reader = heard(cache.get());
    // Joins the request that is already under way instead of sending one, and ends when that is
    // answered.
    const duringTheFirst = heard(cache.refresh());
    expect(request).toHaveBeenCalledTimes(1);
    answers[0]?.next('a');
    expect(duringTheFirst).toEqual([undefined, 'end']);

    // No time has passed since `a`, but a refresh doesn't wait for the interval. It ends only once
    // `b` is there.
    const afterIt = heard(cache.refresh());
    expect(request).toHaveBeenCalledTimes(2);
    expect(afterIt).toEqual([]);
    answers[1]?.next('b');
    expect(afterIt).toEqual([undefined, 'end']);
    expect(reader).toEqual(['a', 'b']);
  });

  it('goes on by itself when it polls, until it is stopped', () => {
    const cache = new ThrottledRequestCache(request, 1_000, true);
    const reader = heard(cache.get());
    for (const answer of ['a', 'b', 'c']) {
      answers.at(-1)?.next(answer);
      vi.advanceTimersByTime(1_000);
    }
    // One request for the reader and one a second after each of the three answers. The fourth is
    // never answered.
    expect(request).toHaveBeenCalledTimes(4);
    cache.unsubscribe();
    vi.advanceTimersByTime(5_000);
    // After `unsubscribe`, neither a reader nor a refresh may send anything, and the earlier
    // reader's stream has ended.
    heard(cache.get());
    heard(cache.refresh());
    expect(request).toHaveBeenCalledTimes(4);
    expect(reader).toEqual(['a', 'b', 'c', 'end']);
  });
});

describe('tasks in a row', () => {
  beforeEach(() => {
    vi.useFakeTimers();
  });

  afterEach(() => {
    vi.useRealTimers();
  });

  it('start only when the one before is done, failed or not', () => {
    const queue = new TaskQueueService();
    queue.initialize();
    // A second start must not make tasks run twice.
    queue.initialize();
    const events: unknown[] = [];
    queue.onCompleteSubscribe(() => events.push('done'));
    queue.onErrorSubscribe((failure) => events.push(failure));
    const task = (name: string, result: Observable<string>) => () => {
      events.push(`start ${name}`);
      return result;
    };
    // Tasks start without a subscriber: the results are first read at the end of the test, so the
    // queue has to keep them for late readers.
    const first = queue.enqueue(task('first', of('1').pipe(delay(100))));
    const second = queue.enqueue(
      task(
        'second',
        throwError(() => 'broken'),
      ),
    );
    // Emits two values, of which the caller gets only the first: `3`, then the end.
    const third = queue.enqueue(task('third', concat(of('3'), of('4')).pipe(delay(100))));
    expect(events).toEqual(['start first']);

    vi.advanceTimersByTime(200);
    // The second task fails at 100 milliseconds, which counts as done too and lets the third
    // start. That one needs the other 100.
    expect(events).toEqual(['start first', 'done', 'start second', 'broken', 'done', 'start third', 'done', 'done']);
    expect([first, second, third].map(heard)).toEqual([['1', 'end'], ['failed: broken'], ['3', 'end']]);
  });

  it('are dropped by a clean-up, which leaves a queue that can be started again', () => {
    const queue = new TaskQueueService();
    queue.initialize();
    const dropped = vi.fn(() => of(1));
    // Never ends, so the task after it is still waiting when the queue is cleaned up.
    queue.enqueue(() => NEVER);
    queue.enqueue(dropped);
    queue.cleanup();
    queue.initialize();
    // Would hear nothing if the endless task still blocked the queue.
    expect(heard(queue.enqueue(() => of(2)))).toEqual([2, 'end']);
    expect(dropped).not.toHaveBeenCalled();
  });
});

it('counts locks by name, in capitals or not', () => {
  const locks = new PageLockService();
  // Unlocking what isn't locked leaves the count at 0. If it fell to -1, the two locks below would
  // make 1, and the next unlock would wrongly free the name.
  expect(locks.unlock('Meeting')).toBe(false);
  locks.lock('MEETING');
  locks.lock('meeting');
  expect(locks.unlock('Meeting')).toBe(true);
  expect(locks.isLocked('meeting')).toBe(true);
  // A call without a name asks for a lock of its own, which `meeting` doesn't touch.
  expect(locks.isLocked()).toBe(false);
  expect(locks.unlock('meeting')).toBe(false);
  expect(locks.isLocked('MEETING')).toBe(false);
});
