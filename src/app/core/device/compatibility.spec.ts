/*
 * Tests the comparison of versions, the check of the phone's model and the guard in front of video
 * visits. For the guard, a pretended device and a pretended source of versions go in; its answer,
 * the number of notices and the shared notice state come out.
 */
import { TestBed } from '@angular/core/testing';
import { NEVER, type Observable, of, throwError } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { AppService } from '../updates/app-service';
import { CompatibilityChecker } from './compatibility-checker';
import { CompatibilityGuard } from './compatibility-guard';
import { compatibilityNoticeState, resetCompatibilityNoticeState } from './compatibility-notices';
import { isBelow, toVersion } from './is-below';

// The first number that differs decides: 2.10.0 isn't below 2.9.9, because 10 is more than 9.
// Where that number is missing or isn't a number, as with "16" against "16.1", the comparison is
// with NaN and the answer is false.
it.each([
  ['15.7.2', '16.0', true],
  ['15.7.2', '15.7.2', false],
  ['2.3.0', '2.3.1', true],
  ['2.10.0', '2.9.9', false],
  ['15.9', '16', true],
  ['16.1', '16', false],
  ['16', '16.1', false],
  ['unknown', '16.1', false],
])('version %s below %s: %s', (version, minimum, answer) => {
  expect(isBelow(toVersion(version), toVersion(minimum))).toBe(answer);
});

describe('on a phone', () => {
  function open(info: object, versions$: Observable<unknown> = of({})) {
    // Never settles, like a notice that the patient leaves open, so the notice state stays true
    // until it is checked.
    const openModal = vi.fn(() => new Promise(() => undefined));
    TestBed.configureTestingModule({
      providers: [
        { provide: AppService, useValue: { getCompatibilityValue$: () => versions$ } },
        { provide: Overlays, useValue: { presentNotice: openModal } },
      ],
    });
    const checker = TestBed.inject(CompatibilityChecker);
    // Puts a device in place of the port chosen at construction. The guard injects this same
    // instance, so it sees the device too.
    Object.assign(checker, { device: { getInfo: () => Promise.resolve(info) } });
    return { checker, openModal };
  }

  afterEach(() => {
    resetCompatibilityNoticeState();
  });

  it.each([
    ['ipad8,6', false],
    ['iPad8,60', true],
    ['Pixel 9', true],
  ])('tells whether a %s can take part in visits', async (model, isSupported) => {
    expect(await open({ model }).checker.isDeviceSupported()).toBe(isSupported);
  });

  const minimum = (minimumSupported: string) => of({ minimumBrowserOSVersion: { minimumSupported } });
  it.each([
    ['an old system', { osVersion: '15.7.2' }, minimum('16.0'), false],
    ['the oldest that works', { osVersion: '15.7.2' }, minimum('15.7.2'), true],
    ['a system that keeps its version to itself', {}, minimum('16.0'), true],
    ['versions that can’t be fetched', { osVersion: '1.0' }, throwError(() => new Error('offline')), true],
    ['versions that don’t come', { osVersion: '1.0' }, NEVER, true],
  ])('opens the visit or says why not, with %s', async (_, info, versions$, isOpen) => {
    const { openModal } = open(info, versions$);
    // The `timeout` of RxJS runs on `setInterval`, so faking that and the clock is enough. It must
    // happen before the guard is subscribed to, or the real timer would be started.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
    const answers: boolean[] = [];
    TestBed.inject(CompatibilityGuard)
      .canActivate()
      .subscribe((answer) => answers.push(answer));
    // Reaches the guard's limit of 5000 ms. With `NEVER`, the timeout now turns into null, no
    // minimum is known, and the visit opens.
    vi.advanceTimersByTime(5000);
    vi.useRealTimers();
    // The device answers through promises, so the guard's answer arrives only after the timers
    // have been advanced.
    await vi.waitFor(() => {
      expect(answers).toEqual([isOpen]);
    });
    expect(openModal).toHaveBeenCalledTimes(isOpen ? 0 : 1);
    // `canActivate()` resets the state to null, and only opening a notice sets it to true.
    expect(compatibilityNoticeState.value).toBe(isOpen ? null : true);
  });
});
