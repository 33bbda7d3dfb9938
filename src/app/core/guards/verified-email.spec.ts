/*
 * Tests how often the email question is repeated and what follows when it stays unanswered.
 * `check` builds the service with a queue of prepared answers and returns what was emitted, when
 * each try began and whether the session was ended. Fake timers make the pauses between tries
 * exact.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { type Observable, of, throwError } from 'rxjs';
import { Detour } from './detour';
import { EmailHeadsUp } from './email-heads-up';
import { VerifiedEmail } from './verified-email';

const offline = throwError(() => new Error('offline'));

function check(answers: Observable<boolean>[]) {
  const askedAt: number[] = [];
  const signOut = vi.fn(() => of(false));
  TestBed.configureTestingModule({
    providers: [
      { provide: Router, useValue: { url: '/login/login' } },
      { provide: Detour, useValue: { signOut } },
      {
        provide: EmailHeadsUp,
        useValue: {
          // The service resets the question at the start of each try, so these times record the
          // tries.
          reset: () => askedAt.push(Date.now()),
          showHeadsUpIfNeeded: () => answers.shift(),
        },
      },
    ],
  });
  const answer = vi.fn();
  // The address differs from the router's `/login/login`; with the same one the service would ask
  // once and not retry.
  TestBed.inject(VerifiedEmail).processEmailVerification({ url: '/app' }).subscribe(answer);
  return { answer, askedAt, signOut };
}

describe('VerifiedEmail', () => {
  beforeEach(() => {
    // Starts the clock at 0, so recorded times read as milliseconds since the first question.
    vi.useFakeTimers({ now: 0 });
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  it('asks again after 1, 2 and 4 seconds before it says why it ends the session', () => {
    const told = vi.spyOn(window, 'reportError').mockReturnValue();
    const { answer, askedAt, signOut } = check([offline, of(false), offline, offline]);
    // The pauses add up to 1 + 2 + 4 = 7 seconds, so one millisecond earlier the last try is still
    // to come.
    vi.advanceTimersByTime(6999);
    expect(signOut).not.toHaveBeenCalled();
    vi.advanceTimersByTime(60_000);
    // The second answer is `false`, not an error, yet it leads to another try like the failures.
    expect(askedAt).toEqual([0, 1000, 3000, 7000]);
    expect(signOut).toHaveBeenCalledOnce();
    expect(answer.mock.calls).toEqual([[false]]);
    expect(told.mock.calls).toMatchObject([[{ failure: { message: 'offline' } }]]);
    told.mockRestore();
  });

  it('lets a person go on as soon as one question is answered', () => {
    const { answer, signOut } = check([offline, of(true)]);
    vi.advanceTimersByTime(60_000);
    expect(answer.mock.calls).toEqual([[true]]);
    expect(signOut).not.toHaveBeenCalled();
  });
});
