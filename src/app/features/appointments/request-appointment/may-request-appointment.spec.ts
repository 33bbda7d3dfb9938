/*
 * Checks how the answer to whether a request may be offered recovers from failures: when it asks
 * again, when it stops, and what it says meanwhile. Only the provider lookup is made to fail; the
 * practice setting and the facility are always there. Fake timers let a minute of pauses pass at
 * once, so a test moves time with `after` and compares value, loading state and number of calls.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { defer, of } from 'rxjs';
import { ForbiddenError, NoConnectionError } from '../../../base/errors/errors';
import { AppLogger } from '../../../core/logging/app-logger';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { AppointmentService } from '../list/appointment-service';
import { mayRequestAppointment } from './may-request-appointment';

const isOnScreen = signal(true);
/**
 * Called through defer, so it runs once per subscription and its call count is the number of
 * tries.
 */
const getProvider = vi.fn<() => object>();

beforeEach(() => {
  vi.useFakeTimers();
  // The signal and the mock are shared by all tests, and a test may leave the page or make the
  // lookup fail, so both are put back first.
  isOnScreen.set(true);
  getProvider.mockReset().mockReturnValue({});
});

afterEach(() => {
  vi.useRealTimers();
});

/** Opens a page. `after` tells whether it then offers a request, whether it is loading, and how often it has asked. */
function open() {
  fillStorage({});
  TestBed.configureTestingModule({
    providers: [
      { provide: AppLogger, useValue: { error: vi.fn() } },
      {
        provide: PracticeConfigService,
        useValue: { practiceConfigCache$: () => of({ hasRequestAppointments: true }) },
      },
      {
        provide: AppointmentService,
        useValue: { getFacility: () => of({}), getProvider: () => defer(() => of(getProvider())) },
      },
    ],
  });
  // mayRequestAppointment calls inject(), which needs an injection context.
  const mayRequest = TestBed.runInInjectionContext(() => mayRequestAppointment(isOnScreen));
  const after = async (seconds: number) => {
    // Runs pending effects first, so that a changed isOnScreen or a refresh takes effect before
    // the time moves.
    TestBed.tick();
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    return [!!mayRequest.value(), mayRequest.isLoading(), getProvider.mock.calls.length];
  };
  return { mayRequest, after };
}

/**
 * Returns a function that throws when called. Inside defer the throw becomes an error of the
 * observable, like a failed request.
 */
const fail = (failure: Error) => () => {
  throw failure;
};

it('asks again after growing pauses, and at once when the connection comes back', async () => {
  getProvider.mockImplementation(fail(new NoConnectionError()));
  const { mayRequest, after } = open();
  // The failed try has already been answered with false, so the page isn't loading while the pause
  // runs.
  expect(await after(0)).toEqual([false, false, 1]);
  expect(await after(8)).toEqual([false, false, 4]);
  // The reset also sets the call count back to 0, so the 1 below is the try that the online event
  // started, without any time passing.
  getProvider.mockReset().mockReturnValue({});
  dispatchEvent(new Event('online'));
  expect(await after(0)).toEqual([true, false, 1]);

  // Fails just once: call 2 is the failed refresh, and call 3, after a pause, succeeds.
  getProvider.mockImplementationOnce(fail(new NoConnectionError()));
  mayRequest.refresh();
  expect(await after(0)).toEqual([true, false, 2]); // keeps what was known
  expect(await after(60)).toEqual([true, false, 3]);
});

// In the first case the page stays on screen, so it is the refusal alone that stops the tries. In
// the second the failure would allow more, but the page has gone.
it.each<[string, Error, boolean]>([
  ['the practice has refused', new ForbiddenError(), true],
  ['the page was left', new NoConnectionError(), false],
])('doesn’t ask again once %s', async (_, failure, stays) => {
  getProvider.mockImplementation(fail(failure));
  const { after } = open();
  expect(await after(0)).toEqual([false, false, 1]);
  isOnScreen.set(stays);
  expect(await after(60)).toEqual([false, false, 1]);
});
