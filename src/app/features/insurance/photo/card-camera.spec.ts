/*
 * Checks how CardCamera copes with a camera that refuses to start or never delivers a picture. A
 * pretended phone answers the plugin's calls and records them, so the tests compare both the
 * outcome and the order of calls. After each test the platform goes back to web, so that no
 * pretended system carries over.
 */
import { TestBed } from '@angular/core/testing';
import { pretendPhone } from '../../../base/native/pretended-phone.testing';
import { AppLogger } from '../../../core/logging/app-logger';
import { CardCamera } from './card-camera';

describe('CardCamera', () => {
  afterEach(() => {
    pretendPhone({ system: 'web' });
  });

  // Refuses to start with this message until stop is called. Returns the error's message, or
  // undefined on success, followed by the names of the calls in order.
  const startAfter = async (refusal: string) => {
    let isOn = true;
    const phone = pretendPhone({
      system: 'ios',
      answers: {
        'CameraPreview.start': () => {
          if (isOn) throw new Error(refusal);
        },
        'CameraPreview.stop': () => {
          isOn = false;
        },
      },
    });
    TestBed.configureTestingModule({ providers: [{ provide: AppLogger, useValue: {} }] });
    const failure = await TestBed.inject(CardCamera)
      .start(document.createElement('div'))
      .catch((failure: unknown) => (failure as Error).message);
    return [failure, ...phone.calls.map(({ name }) => name)];
  };

  it('takes over a camera that was left on when the page started again', async () => {
    const calls = ['CameraPreview.start', 'CameraPreview.stop', 'CameraPreview.start'];
    expect(await startAfter('camera already started')).toEqual([undefined, ...calls]);
  });

  it('leaves a camera alone that may not be used', async () => {
    expect(await startAfter('Camera permission denied')).toEqual(['Camera permission denied', 'CameraPreview.start']);
  });

  it('gives up on a picture that doesn’t come, and can be stopped then', async () => {
    vi.useFakeTimers();
    const phone = pretendPhone({
      system: 'android',
      answers: { 'CameraPreview.captureSample': () => new Promise(() => undefined) },
    });
    TestBed.configureTestingModule({ providers: [{ provide: AppLogger, useValue: {} }] });
    const camera = TestBed.inject(CardCamera);
    const picture = camera.takePicture().catch(() => 'none');
    // Not awaited yet: stop waits in the queue behind the picture, which ends only once the faked
    // 5000 ms have passed.
    const isStopped = camera.stop();
    await vi.advanceTimersByTimeAsync(5000);
    vi.useRealTimers();
    expect(await picture).toBe('none');
    await isStopped;
    expect(phone.calls.map(({ name }) => name)).toEqual(['CameraPreview.captureSample', 'CameraPreview.stop']);
  });
});
