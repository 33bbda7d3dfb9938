/*
 * Checks that the background mode turns on only where it should, holds tasks back while the app is
 * away and leaves nothing behind after a visit. The pretended phone keeps the state:
 * `notification` is what the foreground service shows at the moment, and `phone.listeners` is what
 * is still registered. The tests move the app to the background and back with `bringToFront()`,
 * which works only while the service listens.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { type PretendedPhone, pretendPhone } from '../../../base/native/pretended-phone.testing';
import { AppLogger } from '../../../core/logging/app-logger';
import { BackgroundModeService } from './background-mode-service';

describe('BackgroundModeService', () => {
  const error = vi.fn();
  let phone: PretendedPhone;
  let notification: { title: string } | undefined;

  function open(system: 'android' | 'ios' = 'android') {
    notification = undefined;
    // The assignment is also the plugin's answer. Stopping sets the variable back to undefined, so
    // it tells whether a notification is left.
    const startForegroundService = (options: { title: string }) => (notification = options);
    const stopForegroundService = () => (notification = undefined);
    // The service reads the platform when it is created, so the phone has to be set up before the
    // injection.
    phone = pretendPhone({
      system,
      answers: {
        'App.getInfo': null,
        'ForegroundService.startForegroundService': startForegroundService,
        'ForegroundService.stopForegroundService': stopForegroundService,
      },
    });
    TestBed.configureTestingModule({ providers: [{ provide: AppLogger, useValue: { error } }] });
    return TestBed.inject(BackgroundModeService);
  }

  function bringToFront(isActive: boolean): void {
    phone.report('App.appStateChange', { isActive });
  }

  afterEach(() => {
    pretendPhone({ system: 'web' });
    vi.restoreAllMocks();
    error.mockReset();
  });

  // Each row fails one of the two conditions of `enable()`: the flag on Android, the platform on
  // iOS.
  it.each([
    ['android', false],
    ['ios', true],
  ] as const)('stays off on %s with the flag %s', async (system, flag) => {
    const background = open(system);
    background.initialize(flag);
    await firstValueFrom(background.enable());
    expect([phone.listeners, notification]).toEqual([[], undefined]);
  });

  it('holds tasks back until the app is in front again, the last of each key', async () => {
    const background = open();
    background.initialize(true);
    await firstValueFrom(background.enable());
    expect(notification?.title).toBe('ZUNA Telehealth');

    const done: string[] = [];
    const task = (name: string) => () => Promise.resolve(done.push(name));
    background.setForegroundTask('headset', task('at once'));
    bringToFront(false);
    // Takes the first place in the map. The later task with the same key replaces it but keeps
    // that place, which is why 'headset' runs before 'other'.
    background.setForegroundTask('headset', task('replaced'));
    background.setForegroundTask('broken', () => Promise.reject(new Error('gone')));
    background.setForegroundTask('other', task('other'));
    background.setForegroundTask('headset', task('headset'));
    expect(done).toEqual(['at once']);

    bringToFront(true);
    // The waiting tasks are removed before they run, so a second return to the front repeats none.
    bringToFront(true);
    expect(done).toEqual(['at once', 'headset', 'other']);
    // The rejected task doesn't stop the one after it. Its error is logged only once the promise
    // has settled, hence the wait.
    await vi.waitFor(() => {
      expect(error).toHaveBeenCalledExactlyOnceWith('Pending foreground task failed:', new Error('gone'));
    });
  });

  it('ends with the visit, even one that is still being set up, and drops what waits', async () => {
    const background = open();
    background.initialize(true);
    await firstValueFrom(background.enable());
    const task = vi.fn();
    bringToFront(false);
    background.setForegroundTask('headset', task);
    // Not awaited, so that `disable()` is called while this step is still under way. The service
    // queues the two, and the notification started here is stopped afterwards.
    const enabled = firstValueFrom(background.enable());
    await firstValueFrom(background.disable());
    await enabled;
    // Nobody listens any more, and `disable()` has emptied the map, so the task held back is lost
    // on purpose.
    bringToFront(true);
    expect(task).not.toHaveBeenCalled();
    expect([phone.listeners, notification, background.isInBackground]).toEqual([[], undefined, false]);
  });
});
