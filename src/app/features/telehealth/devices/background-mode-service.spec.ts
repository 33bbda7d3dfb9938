import { TestBed } from '@angular/core/testing';
import { Capacitor } from '@capacitor/core';
import { firstValueFrom } from 'rxjs';
import { AppLogger } from '../../../core/logging/app-logger';
import { BackgroundModeService } from './background-mode-service';

describe('BackgroundModeService', () => {
  const error = vi.fn();
  let listeners: ((state: { isActive: boolean }) => void)[];
  let notification: { title: string } | undefined;

  function open(platform = 'android') {
    vi.spyOn(Capacitor, 'getPlatform').mockReturnValue(platform);
    TestBed.configureTestingModule({ providers: [{ provide: AppLogger, useValue: { error } }] });
    const background = TestBed.inject(BackgroundModeService);
    listeners = [];
    notification = undefined;
    Object.assign(background, {
      app: {
        addListener: (_: string, listener: (typeof listeners)[0]) => {
          listeners.push(listener);
          const remove = () => Promise.resolve((listeners = listeners.filter((one) => one !== listener)));
          return Promise.resolve({ remove });
        },
      },
      service: {
        startForegroundService: (options: { title: string }) => Promise.resolve((notification = options)),
        stopForegroundService: () => Promise.resolve((notification = undefined)),
      },
    });
    return background;
  }

  function bringToFront(isActive: boolean): void {
    for (const listener of listeners) listener({ isActive });
  }

  afterEach(() => {
    vi.restoreAllMocks();
    error.mockReset();
  });

  it.each([
    ['android', false],
    ['ios', true],
  ])('stays off on %s with the flag %s', async (platform, flag) => {
    const background = open(platform);
    background.initialize(flag);
    await firstValueFrom(background.enable());
    expect([listeners, notification]).toEqual([[], undefined]);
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
    background.setForegroundTask('headset', task('replaced'));
    background.setForegroundTask('broken', () => Promise.reject(new Error('gone')));
    background.setForegroundTask('other', task('other'));
    background.setForegroundTask('headset', task('headset'));
    expect(done).toEqual(['at once']);

    bringToFront(true);
    bringToFront(true);
    expect(done).toEqual(['at once', 'headset', 'other']);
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
    const enabled = firstValueFrom(background.enable());
    await firstValueFrom(background.disable());
    await enabled;
    bringToFront(true);
    expect(task).not.toHaveBeenCalled();
    expect([listeners, notification, background.isInBackground]).toEqual([[], undefined, false]);
  });
});
