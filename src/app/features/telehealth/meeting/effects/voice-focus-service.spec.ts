/*
 * Checks which noise suppression model is loaded, when the plain microphone is used instead, and
 * that loaded code is freed. The library's static methods are replaced by spies, so nothing comes
 * over the network, and the fake transformer hands out devices that carry the id of the microphone
 * they wrap. The tests follow the order the service needs: `initialize`, `setupConfiguration`,
 * `transformToVoiceFocusDevice` and, at the end of a connection, `stopIfExists`.
 */
import { TestBed } from '@angular/core/testing';
import { type AudioVideoFacade, VoiceFocusDeviceTransformer } from 'amazon-chime-sdk-js';
import { AppLogger } from '../../../../core/logging/app-logger';
import { VoiceFocusService } from './voice-focus-service';

const audioVideo = {} as AudioVideoFacade;
const stop = vi.fn(() => Promise.resolve());
/**
 * Choosing another microphone gives a new fake with that id, while `stop` is shared, so its calls
 * are counted across all devices.
 */
const suppressed = (id: string) => ({
  id,
  stop,
  observeMeetingAudio: () => Promise.resolve(),
  chooseNewInnerDevice: (next: string) => Promise.resolve(suppressed(next)),
});
const transformer = {
  isSupported: () => true,
  createTransformDevice: (id: string) => Promise.resolve(suppressed(id)),
} as unknown as VoiceFocusDeviceTransformer;

let service: VoiceFocusService;

beforeEach(() => {
  const log = () => undefined;
  TestBed.configureTestingModule({ providers: [{ provide: AppLogger, useValue: { info: log, error: log } }] });
  vi.spyOn(VoiceFocusDeviceTransformer, 'isSupported').mockResolvedValue(true);
  vi.spyOn(VoiceFocusDeviceTransformer, 'create').mockResolvedValue(transformer);
  vi.spyOn(VoiceFocusDeviceTransformer, 'destroyVoiceFocus').mockResolvedValue();
  service = TestBed.inject(VoiceFocusService);
});
afterEach(() => {
  vi.restoreAllMocks();
  // `stop` lives as long as the file, so its count must not carry over to the next test.
  vi.clearAllMocks();
  vi.useRealTimers();
});

// The echo model needs both the flag and 'AVAILABLE'. The headset is taken over by the device made
// for the phone, so `create` runs once and the list holds a single name.
it.each([
  [true, 'AVAILABLE', 'ns_es'],
  [true, 'UNAVAILABLE', 'default'],
  [true, undefined, 'default'],
  [false, 'AVAILABLE', 'default'],
])('with the flag %s and echo reduction %s takes the model %s', async (enableEchoReduction, availability, name) => {
  service.initialize(true, enableEchoReduction);
  service.setupConfiguration(availability);
  expect(await service.transformToVoiceFocusDevice('phone', audioVideo)).toMatchObject({ id: 'phone' });
  expect(await service.transformToVoiceFocusDevice('headset', audioVideo)).toMatchObject({ id: 'headset' });
  expect(vi.mocked(VoiceFocusDeviceTransformer.create).mock.calls.map(([spec]) => spec?.name)).toEqual([name]);
});

it.each<[string, boolean, () => unknown]>([
  ['it is off', false, () => undefined],
  ['the phone can’t do it', true, () => vi.mocked(VoiceFocusDeviceTransformer.isSupported).mockResolvedValue(false)],
  [
    'it can’t be loaded',
    true,
    () => vi.mocked(VoiceFocusDeviceTransformer.create).mockRejectedValue(new Error('offline')),
  ],
])('leaves the microphone as it is when %s', async (_, isOn, prevent) => {
  service.initialize(isOn, false);
  // Has to come before `setupConfiguration`, which asks for support and loads the model at once.
  prevent();
  service.setupConfiguration('AVAILABLE');
  expect(await service.transformToVoiceFocusDevice('phone', audioVideo)).toBe('phone');
});

it('lets nobody wait longer than two seconds, and frees what comes after the visit', async () => {
  vi.useFakeTimers();
  let load: (transformer: VoiceFocusDeviceTransformer) => void = () => undefined;
  // Stays open until the test calls `load`, like code that is slow to arrive.
  vi.mocked(VoiceFocusDeviceTransformer.create).mockReturnValue(new Promise((resolve) => (load = resolve)));
  service.initialize(true, false);
  service.setupConfiguration();
  const device = service.transformToVoiceFocusDevice('phone', audioVideo);
  await vi.advanceTimersByTimeAsync(2000);
  expect(await device).toBe('phone');
  await service.stopIfExists();
  load(transformer);
  // Moves no time, but lets the callbacks of the promise just resolved run.
  await vi.advanceTimersByTimeAsync(0);
  expect(VoiceFocusDeviceTransformer.destroyVoiceFocus).toHaveBeenCalledExactlyOnceWith(transformer);
});

it('begins again with each connection', async () => {
  service.initialize(true, false);
  // `stopIfExists` forgets transformer and device, so the second round must create both again: two
  // loads, two stops.
  for (let connection = 0; connection < 2; connection++) {
    service.setupConfiguration();
    await service.transformToVoiceFocusDevice('phone', audioVideo);
    await service.stopIfExists();
  }
  expect(VoiceFocusDeviceTransformer.create).toHaveBeenCalledTimes(2);
  expect(stop).toHaveBeenCalledTimes(2);
});
