/*
 * Checks how `AudioInputSelectionService` switches microphones, and when `AudioButtonSwitch`
 * offers the choice at all. The first part runs the real controller, device observer and store on
 * a fake meeting that logs its calls. `join` sets this up with the phone's microphone in use, and
 * `refuse` makes one device fail to open. The second part needs no meeting, only stubs for the
 * flags and the device model.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { ToastService } from '../../../../base/feedback/toast-service';
import { CompatibilityChecker } from '../../../../core/device/compatibility-checker';
import { TelehealthFeatureFlagService } from '../../flags/telehealth-feature-flag-service';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { FakeMeeting } from '../connection/fake-meeting.testing';
import { AudioVideoController } from '../devices/audio-video-controller';
import { DeviceChangeObserver } from '../devices/device-change-observer';
import { AudioButtonSwitch } from './audio-button-switch';
import { AudioInputSelectionService } from './audio-input-selection-service';

const microphone = (deviceId: string) => ({ kind: 'audioinput', deviceId, label: deviceId }) as const;
const [phone, headset, car] = [microphone('phone'), microphone('headset'), microphone('car')];

/**
 * The providers come first, because the `TestBed` can't be configured any more once something has
 * been injected.
 */
async function join() {
  const meeting = new FakeMeeting();
  const warn = vi.fn(() => Promise.resolve());
  TestBed.configureTestingModule({
    providers: [...meeting.providers, provideTranslateService(), { provide: ToastService, useValue: { warn } }],
  });
  meeting.prepare();
  const controller = TestBed.inject(AudioVideoController);
  controller.init(meeting.library);
  const list = TestBed.inject(DeviceChangeObserver).audioInputsChanged$;
  list.next([phone, headset, car]);
  await controller.chooseAudioInputDevice(phone);
  // Empties the log, so that `tried` lists what the test sets off and not the opening of the
  // phone's microphone just above.
  meeting.calls.length = 0;
  const microphones = TestBed.inject(AudioInputSelectionService);
  const dismissed = vi.fn();
  microphones.dismiss$.subscribe(dismissed);
  const selectedAudioDevice = TestBed.inject(TelehealthStore).selectSignal(TelehealthSelectors.selectedAudioDevice);
  // The id the service shows, the id in the store, and whether a switch is under way. During a
  // switch the first runs ahead of the second.
  const inUse = () => [microphones.selectedAudioId(), selectedAudioDevice()?.deviceId, microphones.isSwitching()];
  const tried = () => meeting.calls.filter((call) => call.startsWith('startAudioInput'));
  return { meeting, microphones, list, dismissed, inUse, tried, warn };
}

/**
 * The error carries the device's id, so a test can tell which failure reached the caller.
 */
const refuse = (deviceId: string) => (device: unknown) =>
  device === deviceId ? Promise.reject(new Error(deviceId)) : Promise.resolve();

describe('another microphone', () => {
  it('is used once, however often it is tapped', async () => {
    const { microphones, dismissed, inUse, tried } = await join();
    // Nothing is awaited between these taps: headset starts a switch, while car and phone come
    // during it and open nothing.
    const choices = [headset, car, phone].map((device) => microphones.onAudioInputSelected(device));
    expect(inUse()).toEqual(['headset', 'phone', true]);
    await Promise.all(choices);
    // By now the headset is in use, so choosing it again adds no call to the log.
    await microphones.onAudioInputSelected(headset);
    expect(inUse()).toEqual(['headset', 'headset', false]);
    expect(tried()).toEqual(['startAudioInput headset']);
    expect(dismissed).toHaveBeenCalledOnce();
  });

  it('that doesn’t start gives way to the one before', async () => {
    const { meeting, microphones, inUse, tried, warn } = await join();
    meeting.open = refuse('headset');
    await expect(microphones.onAudioInputSelected(headset)).rejects.toThrow('headset');
    expect(inUse()).toEqual(['phone', 'phone', false]);
    // The failed attempt is followed by a second call that reopens the old microphone. The caller
    // still gets the headset's error.
    expect(tried()).toEqual(['startAudioInput headset', 'startAudioInput phone']);
    expect(warn).not.toHaveBeenCalled();
  });

  it('leaves nobody unheard without a word when the one before is gone', async () => {
    const { meeting, microphones, list, inUse, warn } = await join();
    meeting.open = refuse('headset');
    const choice = microphones.onAudioInputSelected(headset);
    // No await stands between the choice and this line, so the phone leaves the list while the
    // switch is still open, and there is nothing to go back to.
    list.next([headset]);
    await expect(choice).rejects.toThrow('headset');
    expect(inUse()).toEqual([null, undefined, false]);
    expect(meeting.isMuted).toBe(true);
    expect(warn).toHaveBeenCalledOnce();
  });
});

// The second row lists 'iphone12,1' for a phone that says 'iPhone12,1' and expects false, so the
// comparison must ignore case.
it.each([
  ['on every phone', true, [], 'iphone12,1', true],
  ['not on this model', true, ['iphone12,1'], 'iPhone12,1', false],
  ['on a phone that doesn’t tell its model', true, ['iphone12,1'], null, true],
  ['nowhere', false, [], 'iPhone12,1', false],
])('can be chosen %s', async (_, isOn, models, model, expected) => {
  const deviceModel = () => (model === null ? Promise.reject(new Error()) : Promise.resolve(model));
  const flags = { hasEnableAudioButton: () => of(isOn), getAudioButtonHideForDeviceModels: () => of(models) };
  TestBed.configureTestingModule({
    providers: [
      AudioButtonSwitch,
      { provide: TelehealthFeatureFlagService, useValue: flags },
      { provide: CompatibilityChecker, useValue: { deviceModel } },
    ],
  });
  const { enableAudioButton } = TestBed.inject(AudioButtonSwitch);
  // A timer fires only after the waiting promise callbacks, so the model's promise has settled by
  // then, even when it rejects.
  await new Promise((resolve) => setTimeout(resolve));
  expect(enableAudioButton()).toBe(expected);
});
