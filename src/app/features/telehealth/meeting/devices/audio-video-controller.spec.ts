/*
 * Checks how microphone, camera and loudspeaker behave in a visit when devices fail, change or
 * fall silent, and which data messages go out. `open` sets up a visit without a meeting, and
 * `join` also hands the controller the fake meeting library. A test then calls the controller or
 * reports system events to `DeviceChangeObserver`, and compares the ordered log in
 * `meeting.calls`, the store and the collected toasts. Replacing `meeting.open` decides whether
 * and when a device starts, so a test can act in the middle of an opening. Timing tests install
 * fake timers before they join.
 */
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { provideTranslateService } from '@ngx-translate/core';
import { ToastService } from '../../../../base/feedback/toast-service';
import { wait } from '../../../../base/helpers/wait';
import { DataMessageTopic } from '../../visits/data-message-topic';
import { TelehealthActions as TH } from '../../visits/telehealth-actions';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { FakeMeeting } from '../connection/fake-meeting.testing';
import { VoiceFocusService } from '../effects/voice-focus-service';
import { AudioVideoController } from './audio-video-controller';
import { DeviceChangeObserver } from './device-change-observer';

/**
 * The name is also the message: the toasts depend on the name, while `toThrow('NotReadableError')`
 * in the camera tests matches the message.
 */
const failure = (name: string) => Object.assign(new Error(name), { name });
const headset = { kind: 'audioinput', deviceId: 'headset', label: 'Headset' } as const;

/**
 * Leaves `audioVideo` null, as in the waiting room: methods that need a meeting return early until
 * `init` is called.
 */
function open() {
  const meeting = new FakeMeeting();
  const toasts: string[] = [];
  // No translations are loaded, so a text arrives as its key. Cutting the prefix turns
  // 'telehealth.devices.CAMERA_BUSY' into 'CAMERA_BUSY'.
  const warn = (text: string) => Promise.resolve(toasts.push(text.replace('telehealth.devices.', '')));
  TestBed.configureTestingModule({
    providers: [...meeting.providers, provideTranslateService(), { provide: ToastService, useValue: { warn } }],
  });
  const media = meeting.prepare();
  const controller = TestBed.inject(AudioVideoController);
  const store = TestBed.inject(TelehealthStore);
  return { meeting, media, controller, store, toasts, state: store.selectSignal(TelehealthSelectors.state) };
}

function join() {
  const visit = open();
  visit.controller.init(visit.meeting.library);
  return visit;
}

describe('the microphone', () => {
  // `startAudioInput` answers the first refusal by trying again with `{}`. The store still names
  // 'phone', because `useMicrophone` saves the device that was asked for, not the one the system
  // picked instead.
  it('is the one that the system chooses when the preferred one does not start', async () => {
    const { meeting, controller, state, toasts } = join();
    const asked: unknown[] = [];
    meeting.open = (device) => {
      asked.push(device);
      return device === 'phone' ? Promise.reject(failure('OverconstrainedError')) : Promise.resolve();
    };
    await controller.chooseAudioInputDevice();
    expect(asked).toEqual(['phone', {}]);
    expect(state().selectedAudioDevice?.deviceId).toBe('phone');
    expect(toasts).toEqual([]);
  });

  it.each([
    ['PermissionDeniedError', 'MICROPHONE_REFUSED'],
    ['NotReadableError', 'MICROPHONE_BUSY'],
    ['NotFoundError', 'MICROPHONE_MISSING'],
  ])('shows off after %s and says what to do; unmuting tries again', async (name, text) => {
    const { meeting, controller, state, toasts } = join();
    meeting.open = () => Promise.reject(failure(name));
    controller.unmuteLocalAudio();
    // `unmuteLocalAudio` doesn't wait for the microphone it starts, so the test has to poll. The
    // toast is the last step of giving up, and once it is there the muting is done, too.
    await vi.waitFor(() => {
      expect(toasts).toEqual([text]);
    });
    expect([state().menu.muted, meeting.isMuted]).toEqual([true, true]);

    meeting.open = () => Promise.resolve();
    // Opens a microphone just because the failure set the selected device to null. With a device
    // still selected, unmuting would leave it at that.
    controller.unmuteLocalAudio();
    await vi.waitFor(() => {
      expect(state().selectedAudioDevice?.deviceId).toBe('phone');
    });
    expect([state().menu.muted, meeting.isMuted, toasts.length]).toEqual([false, false, 1]);
  });

  // With an empty list there is nothing to pick, and the controller throws its own
  // `NotFoundError`. It ends in the same toast as a browser that finds no microphone.
  it('is told to be missing when none is listed', async () => {
    const { meeting, controller, toasts } = join();
    meeting.microphones = [];
    await controller.chooseAudioInputDevice();
    expect(toasts).toEqual(['MICROPHONE_MISSING']);
  });

  it('stays silent when a patient who is muted plugs in a headset', async () => {
    const { meeting, controller } = join();
    await controller.chooseAudioInputDevice();
    controller.muteLocalAudio();
    // The new stream would come with its track enabled. `keepMuted` asks the meeting whether the
    // patient is muted and disables the track before the headset is saved as selected.
    await controller.chooseAudioInputDevice(headset);
    expect(meeting.track.enabled).toBe(false);
  });

  it('stays off when the patient chooses another and leaves while noise suppression is loading', async () => {
    const { meeting, controller } = join();
    const loading = vi.spyOn(TestBed.inject(VoiceFocusService), 'transformToVoiceFocusDevice');
    let load: (device: string) => void = () => undefined;
    // The promise runs its callback at once, so `load` is the real resolver as soon as noise
    // suppression is asked for.
    loading.mockReturnValue(new Promise((resolve) => (load = resolve)));
    const choosing = controller.switchAudioInputDevice(headset);
    // Leaving before this point would end at the first check in `useMicrophone`. The test is after
    // the second one, which compares the meeting from before the loading with the current one.
    await vi.waitFor(() => {
      expect(loading).toHaveBeenCalled();
    });
    await controller.release();
    load('headset');
    await choosing;
    expect(meeting.calls).not.toContain('startAudioInput headset');
  });

  it('stays the headset that was just being opened when the visit was connected again', async () => {
    const { meeting, controller, state } = join();
    await controller.chooseAudioInputDevice();
    controller.markConnecting();
    // Stopping while the meeting connects marks the microphone as missing, which is what makes
    // `markConnected` reopen it.
    await controller.stopAudioInput();
    let open: (value?: unknown) => void = () => undefined;
    meeting.open = () => new Promise((resolve) => (open = resolve));
    const choosing = controller.chooseAudioInputDevice(headset);
    await vi.waitFor(() => {
      expect(meeting.calls.at(-1)).toBe('startAudioInput headset');
    });
    // At this moment the store still says 'phone'. `reopenMicrophone` waits in `stopAudioInput`
    // until the headset has been opened, then reads the selected device again and reopens the
    // headset. With the device read before the wait, the phone would win.
    const connected = controller.markConnected();
    // The reopening calls `open` a second time, which would hang with the pending promise from
    // above.
    meeting.open = () => Promise.resolve();
    open();
    await Promise.all([choosing, connected]);
    expect(state().selectedAudioDevice).toEqual(headset);
  });

  it('is neither tried again nor missed once the patient has left', async () => {
    const { meeting, controller, toasts } = join();
    let refuse: (reason: Error) => void = () => undefined;
    meeting.open = () => new Promise((_, reject) => (refuse = reject));
    const choosing = controller.chooseAudioInputDevice();
    // `refuse` does nothing until the opening has begun, so the rejection has to wait for it.
    await vi.waitFor(() => {
      expect(meeting.calls).toContain('startAudioInput phone');
    });
    await controller.release();
    // The refusal arrives when `audioVideo` is already null. The second attempt with `{}`
    // therefore reaches no library, and `giveUpMicrophone` returns before it mutes or tells
    // anything.
    refuse(failure('NotReadableError'));
    await choosing;
    expect(meeting.calls.filter((call) => call.startsWith('startAudioInput'))).toHaveLength(1);
    expect(toasts).toEqual([]);
  });

  it('is opened for the next visit though the question about it still stands from the last one', async () => {
    const { meeting, controller } = join();
    // Stands for a browser prompt that nobody answers. `release` must clear the flag for a choice
    // in progress itself; otherwise the second round would be skipped and the count would stay at
    // 1.
    meeting.open = () => new Promise(() => undefined);
    for (const times of [1, 2]) {
      controller.init(meeting.library);
      void controller.chooseAudioInputDevice();
      await vi.waitFor(() => {
        expect(meeting.calls.filter((call) => call === 'startAudioInput phone')).toHaveLength(times);
      });
      await controller.release();
    }
  });
});

it('keeps the loudspeaker when the browser refuses another one, without a word', async () => {
  const setSinkId = (id: string) => (id === 'tv' ? Promise.reject(failure('NotFoundError')) : Promise.resolve());
  // Makes `supportChoosingDevice` true and also serves the `new Audio()` with which the controller
  // tries a loudspeaker. It is removed again below, since the prototype is shared with the other
  // tests.
  Object.assign(HTMLAudioElement.prototype, { setSinkId });
  const { meeting, controller, state, toasts } = join();
  meeting.loudspeakers = ['phone', 'tv'].map((deviceId) => ({ kind: 'audiooutput', deviceId, label: deviceId }));
  // One after the other, because a choice made while another is in progress is skipped. 'tv' is
  // refused at the trial, before the meeting library hears of it, so 'phone' stays in use and in
  // the store.
  for (const device of meeting.loudspeakers) await controller.chooseAudioOutput(device);
  Reflect.deleteProperty(HTMLAudioElement.prototype, 'setSinkId');
  expect(meeting.calls.filter((call) => call.startsWith('chooseAudioOutput'))).toEqual(['chooseAudioOutput phone']);
  expect([state().selectedAudioOutputDevice?.deviceId, toasts]).toEqual(['phone', []]);
});

describe('the camera', () => {
  const container = document.createElement('div');

  it('that does not start shows off, and one toast says what to do though the preview asks for it too', async () => {
    const { meeting, media, controller, store, state, toasts } = join();
    meeting.open = () => Promise.reject(failure('NotReadableError'));
    store.dispatch(TH.ENABLE_CAMERA({ enabled: true }));
    const updating: boolean[] = [];
    media.videoInputUpdating$.subscribe((isUpdating) => updating.push(isUpdating));
    const preview = media.startVideoInputPreviewStream(null, container, 'started', 'me');
    // `startCamera` logs its error and resolves, while the preview passes it on. Whichever fails
    // first switches the camera off in the store, and that keeps the second failure from adding a
    // toast.
    await Promise.all([controller.startCamera(), expect(preview).rejects.toThrow('NotReadableError')]);
    expect(state().menu.camera).toBe(false);
    expect(toasts).toEqual(['CAMERA_BUSY']);
    expect(updating).toEqual([false, true, false]);
  });

  it('allowed only now is found', async () => {
    const { meeting, controller, store } = join();
    // Starts with no known camera, so `findCamera` has to list them and save the result. The
    // camera must be on in the store, or `chooseVideoDevice` returns before it starts one.
    store.dispatch(TH.ENABLE_CAMERA({ enabled: true }));
    await controller.startCamera();
    expect(meeting.calls.filter((call) => call.startsWith('start'))).toEqual([
      'startVideoInput front',
      'startLocalVideoTile',
    ]);
  });

  it('stays off when it is switched off before it was found, and after the visit', async () => {
    const { meeting, media, controller, store } = join();
    store.dispatch(TH.ENABLE_CAMERA({ enabled: true }));
    // Not awaited: the camera goes off while the cameras are still being listed.
    // `chooseVideoDevice` looks at the store once more right before the start and stops there.
    const starting = controller.startCamera();
    store.dispatch(TH.ENABLE_CAMERA({ enabled: false }));
    await starting;
    expect(await media.startVideoInputPreviewStream(null, container, 'ended', 'me')).toBeNull();
    expect(meeting.calls).not.toContain('startVideoInput front');
  });

  it('is switched off in the waiting room, too, where there is no meeting', async () => {
    const { meeting, controller } = open();
    // Works without a meeting because `stopCamera` goes through `deviceController` and not through
    // `audioVideo`.
    await controller.stopCamera();
    expect(meeting.calls).toEqual(['stopVideoInput']);
  });
});

describe('after a change of devices', () => {
  it('takes the headset that was plugged in, once', async () => {
    const { meeting, controller, state } = join();
    const observer = TestBed.inject(DeviceChangeObserver);
    await controller.chooseAudioInputDevice();
    // Reports the list without the headset first, so that the next report differs from it by just
    // the headset.
    observer.audioInputsChanged(meeting.microphones);
    meeting.microphones = [...meeting.microphones, headset];
    observer.audioInputsChanged(meeting.microphones);
    await vi.waitFor(() => {
      expect(state().selectedAudioDevice).toEqual(headset);
    });
    // Now the phone's microphone is gone, but the headset is already in use, so the log must not
    // get a third start.
    observer.audioInputsChanged([headset]);
    expect(meeting.calls.filter((call) => call.startsWith('startAudioInput'))).toEqual([
      'startAudioInput phone',
      'startAudioInput headset',
    ]);
  });

  it('is heard by a microphone again, however fast a headset comes and goes', async () => {
    const { meeting, controller } = join();
    const observer = TestBed.inject(DeviceChangeObserver);
    observer.markAudioVideoStarted();
    let start: (value?: unknown) => void = () => undefined;
    meeting.open = () => new Promise((resolve) => (start = resolve));
    const plugged = controller.chooseAudioInputDevice();
    await vi.waitFor(() => {
      expect(meeting.calls).toContain('startAudioInput phone');
    });
    // Comes while the phone's microphone is still opening. A plain `chooseAudioInputDevice` would
    // be skipped now and leave the visit with whatever the first opening gave; `stopAudioInput`
    // waits its turn, which yields the order start, stop, start.
    const pulled = observer.handleHeadphoneConnectionChange();
    meeting.open = () => Promise.resolve();
    start();
    await Promise.all([plugged, pulled]);
    expect(meeting.calls.filter((call) => /^(start|stop)AudioInput/.test(call))).toEqual([
      'startAudioInput phone',
      'stopAudioInput',
      'startAudioInput phone',
    ]);
  });

  it.each([
    ['starts again when it is free', undefined, true, []],
    ['shows off when another app keeps it', 'NotReadableError', false, ['CAMERA_BUSY']],
  ])('a camera that stopped by itself %s', async (_, error, isOn, texts) => {
    const { meeting, controller, store, toasts, state } = join();
    store.dispatch(TH.ENABLE_CAMERA({ enabled: true }));
    await controller.startCamera();
    // Without this, the start from the setup would satisfy the wait below.
    meeting.calls.length = 0;
    if (error) meeting.open = () => Promise.reject(failure(error));
    TestBed.inject(DeviceChangeObserver).videoInputStreamEnded('front');
    // The camera is on in the store before the restart, too, so the state alone would prove
    // nothing. The new start has to be seen first.
    await vi.waitFor(() => {
      expect(meeting.calls).toContain('startVideoInput front');
    });
    await vi.waitFor(() => {
      expect([state().menu.camera, toasts]).toEqual([isOn, texts]);
    });
  });

  it('shows the camera off when it is unplugged and there is no other', async () => {
    const { controller, store, toasts, state } = join();
    store.dispatch(TH.ENABLE_CAMERA({ enabled: true }));
    await controller.chooseVideoDevice();
    TestBed.inject(DeviceChangeObserver).videoInputsChanged([]);
    await vi.waitFor(() => {
      expect(toasts).toEqual(['CAMERA_MISSING']);
    });
    expect(state().menu.camera).toBe(false);
  });

  it('leaves a camera alone that is off', () => {
    const { meeting, store } = join();
    // Selects a camera that isn't in the reported list, which would call for another one if the
    // camera were on. It was not switched on here.
    store.dispatch(TH.SELECT_VIDEO_DEVICE({ device: { kind: 'videoinput', deviceId: 'gone', label: '' } }));
    TestBed.inject(DeviceChangeObserver).videoInputsChanged(meeting.cameras);
    expect(meeting.calls).toEqual([]);
  });
});

describe('after a phone call', () => {
  // One event from the system. A scenario is an array of these, sent in order; `comeBack` fits in
  // as well, though it ignores the observer and fires on the document.
  type Report = (observer: DeviceChangeObserver) => void;
  const comeBack = () => document.dispatchEvent(new Event('visibilitychange'));
  const begins: Report = (observer) => {
    observer.audioInterrupted('began');
  };
  const ends: Report = (observer) => {
    observer.audioInterrupted('ended');
  };
  const loses: Report = (observer) => {
    observer.audioRouteChanged('route-config-change');
  };
  const isSilent =
    (isMuted: boolean): Report =>
    (observer) => {
      observer.audioInputMuteStateChanged('headset', isMuted);
    };

  /** What the visit does with its devices after these reports. */
  async function hear(system: string, reports: readonly Report[], isInUse = true) {
    vi.useFakeTimers();
    const { meeting, controller, store } = join();
    vi.spyOn(TestBed.inject(Platform), 'is').mockImplementation((name) => name === system);
    const observer = TestBed.inject(DeviceChangeObserver);
    await controller.chooseAudioInputDevice(headset);
    // Switched on in the store but not started, so a camera start in the result comes from the
    // reaction to the reports.
    store.dispatch(TH.ENABLE_CAMERA({ enabled: isInUse }));
    if (!isInUse) controller.muteLocalAudio();
    meeting.calls.length = 0;
    // The reports follow each other without a pause, so the reactions to several of them have to
    // merge into one reopening.
    for (const report of reports) report(observer);
    await vi.advanceTimersByTimeAsync(1000);
    vi.useRealTimers();
    // The last element tells whether the patient can be heard: the track is enabled unless
    // `keepMuted` has switched it off.
    return [...meeting.calls.filter((call) => /^(start|stop)(Audio|Video)Input/.test(call)), meeting.track.enabled];
  }

  const microphone = ['stopAudioInput', 'startAudioInput headset'];
  const camera = ['stopVideoInput', 'startVideoInput front'];

  // An app gets the interruption reports, Safari just a track that falls silent and recovers. In
  // the third case 'began' comes after the return to the page and no 'ended' follows.
  it.each<[where: string, reports: Report[]]>([
    ['in the app', [begins, isSilent(true), ends, isSilent(false), comeBack]],
    ['in Safari', [isSilent(true), isSilent(false)]],
    ['on a page that was put aside', [comeBack, begins]],
  ])('an iPhone opens the devices again, once, %s', async (_, reports) => {
    // Equality also checks "once" and the order of `reopenDevices`: a second round would add
    // entries, and the camera has to follow the microphone.
    expect(await hear('ios', reports)).toEqual([...microphone, ...camera, true]);
  });

  it('an iPhone leaves the microphone muted and the camera off', async () => {
    // The microphone is reopened although it is muted, and its new track stays disabled. The
    // camera is neither stopped nor started.
    expect(await hear('ios', [begins, ends], false)).toEqual([...microphone, false]);
  });

  it.each([
    ['before', [loses, begins, ends]],
    ['after', [begins, ends, loses, loses]],
  ])(
    'an iPhone that lost a route %s it opens the microphone once more, but not with the camera',
    async (_, reports) => {
      vi.useFakeTimers();
      const { meeting, controller, store } = join();
      vi.spyOn(TestBed.inject(Platform), 'is').mockReturnValue(true);
      await controller.chooseAudioInputDevice();
      store.dispatch(TH.ENABLE_CAMERA({ enabled: true }));
      const observer = TestBed.inject(DeviceChangeObserver);
      // Drops the first start, which belongs to the setup.
      const starts = () => meeting.calls.filter((call) => /^start(Audio|Video)Input/.test(call)).slice(1);
      for (const report of reports) {
        report(observer);
        await vi.advanceTimersByTimeAsync(100);
      }
      // With three reports 100 ms apart this is 1000 ms after the first, with four 1100 ms. By
      // then the call has been dealt with, and the extra start for the lost route is still to
      // come.
      await vi.advanceTimersByTimeAsync(700);
      expect(starts()).toEqual(['startAudioInput phone', 'startVideoInput front']);
      await vi.advanceTimersByTimeAsync(60_000);
      vi.useRealTimers();
      expect(starts()).toEqual(['startAudioInput phone', 'startVideoInput front', 'startAudioInput phone']);
    },
  );

  it.each([
    ['at once', 0],
    ['half a second later', 500],
    ['almost three seconds later', 2900],
  ])(
    'an iPhone that reports each opened microphone as a lost route %s soon leaves the visit in peace',
    async (_, delayMs) => {
      vi.useFakeTimers();
      const { meeting, controller } = join();
      const observer = TestBed.inject(DeviceChangeObserver);
      await controller.chooseAudioInputDevice();
      // Replaced after the first opening, so the loop begins with the `loses` below. From then on,
      // an opened microphone leads to a report that asks for the next one.
      meeting.open = () => {
        setTimeout(loses, delayMs, observer);
        return Promise.resolve();
      };
      loses(observer);
      await vi.advanceTimersByTimeAsync(60_000);
      vi.useRealTimers();
      // Reopening at every report would give about 20 starts in a minute even at the slowest pace
      // (60,000 / 2,900), so a limit of 10 tells a loop from a few attempts.
      expect(meeting.calls.filter((call) => call.startsWith('startAudioInput')).length).toBeLessThan(10);
    },
  );

  it.each<[what: string, ringsMs: number, reports: Report[]]>([
    ['declined calls', 2000, [ends, loses]],
    ['lost headsets', 0, [loses]],
  ])('an iPhone opens the microphone within three seconds after each of five %s', async (_, ringsMs, reports) => {
    vi.useFakeTimers();
    const { meeting, controller } = join();
    vi.spyOn(TestBed.inject(Platform), 'is').mockReturnValue(true);
    const observer = TestBed.inject(DeviceChangeObserver);
    await controller.chooseAudioInputDevice();
    for (let times = 1; times <= 5; times++) {
      if (ringsMs) begins(observer);
      await vi.advanceTimersByTimeAsync(ringsMs);
      // Cleared after the ringing, so the count covers this round alone.
      meeting.calls.length = 0;
      for (const report of reports) report(observer);
      await vi.advanceTimersByTimeAsync(3000);
      // One start per report: two for 'ended' plus a lost route, one for a lost headset. Five
      // declined calls make 10 starts in 25 seconds, which whatever ends the loops above has to
      // let through.
      expect(meeting.calls.filter((call) => call === 'startAudioInput phone')).toHaveLength(reports.length);
    }
    vi.useRealTimers();
  });

  it('an iPhone opens the devices as soon after the tenth call as after the first', async () => {
    vi.useFakeTimers();
    const { meeting, controller } = join();
    vi.spyOn(TestBed.inject(Platform), 'is').mockReturnValue(true);
    const observer = TestBed.inject(DeviceChangeObserver);
    await controller.chooseAudioInputDevice(headset);
    for (let calls = 1; calls <= 10; calls++) {
      begins(observer);
      ends(observer);
      await vi.advanceTimersByTimeAsync(1000);
      // The log isn't cleared here, so the count grows: the 1 is the opening in the setup, and
      // after the third call it must be 4. A wait that grew from call to call would miss the 1000
      // ms.
      expect(meeting.calls.filter((call) => call === 'startAudioInput headset')).toHaveLength(1 + calls);
      await vi.advanceTimersByTimeAsync(300_000);
    }
    vi.useRealTimers();
  });

  it.each([
    ['at once', 0, 0],
    ['while it opens the camera, too', 3000, 4500],
  ])(
    'an iPhone that reports each new microphone as another call %s soon leaves the visit in peace',
    async (_, openingMs, delayMs) => {
      vi.useFakeTimers();
      const { meeting, controller, store } = join();
      vi.spyOn(TestBed.inject(Platform), 'is').mockReturnValue(true);
      const observer = TestBed.inject(DeviceChangeObserver);
      store.dispatch(TH.ENABLE_CAMERA({ enabled: true }));
      meeting.open = async (device) => {
        // The camera opens through this function, too, but just the headset triggers the reports.
        // In the second case the microphone takes until 3000 ms and the camera until 6000 ms, so
        // the reports at 4500 ms fall into the camera's opening.
        if (device === 'headset')
          setTimeout(() => {
            isSilent(true)(observer);
            isSilent(false)(observer);
          }, delayMs);
        await wait(openingMs);
      };
      // Awaiting this would hang, since `open` waits on the fake clock, which moves in the next
      // line.
      void controller.chooseAudioInputDevice(headset);
      await vi.advanceTimersByTimeAsync(60_000);
      vi.useRealTimers();
      expect(meeting.calls.filter((call) => call.startsWith('startAudioInput')).length).toBeLessThan(10);
    },
  );

  it.each([
    ['android', [begins, isSilent(true), ends, isSilent(false), comeBack]],
    ['desktop', [isSilent(true), isSilent(false), comeBack]],
    ['ios', [comeBack, isSilent(false)]], // there was no call
  ])('nothing happens on %s', async (system, reports) => {
    // Just the state of the track is left, without a single stop or start before it.
    expect(await hear(system, reports)).toEqual([true]);
  });
});

// The JSON text counts, with its two quotes: 2045 letters make 2047 bytes and pass, 2046 make 2048
// and don't. 'ế' takes three bytes in UTF-8, so 682 of them make 2046 + 2 = 2048. `undefined` has
// no JSON text and counts as 0 bytes.
it.each([
  ['2047 bytes', 'x'.repeat(2045), true],
  ['2048 bytes', 'x'.repeat(2046), false],
  ['2048 bytes in fewer letters', 'ế'.repeat(682), false],
  ['nothing', undefined, false],
])('a message of %s', (_, payload, isSent) => {
  const { meeting, controller } = join();
  controller.sendDataMessage(DataMessageTopic.chatData, payload);
  expect(meeting.calls.length).toBe(isSent ? 1 : 0);
});
