/*
 * Runs the audio sessions of iOS and Android against a pretended phone, through the same token
 * that the app injects. `open()` sets up the phone and collects what the session says, and the
 * tests compare these texts along with the calls to the observers.
 */
import { TestBed } from '@angular/core/testing';
import { pretendPhone } from '../../../base/native/pretended-phone.testing';
import { AudioSessionService } from './audio-session-service';

function open(system: 'android' | 'ios' | 'web', answers = {}) {
  // Has to come before the injection, where the factory reads the platform.
  const phone = pretendPhone({ system, answers });
  const session = TestBed.inject(AudioSessionService);
  const said: string[] = [];
  // Plain subjects replay nothing, so the test listens before it calls the session. Messages and
  // errors share one list, which also shows their order.
  session.message$.subscribe((text) => said.push(text));
  session.errorMessage$.subscribe((text) => said.push(text));
  return { phone, session, said };
}

afterEach(() => {
  pretendPhone({ system: 'web' });
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

describe('the sound on iOS', () => {
  it('is set up until it worked once', async () => {
    const { session, said } = open('ios');
    const setType = vi.fn();
    // Only the first attempt throws. The second visit tries again and succeeds, and the third
    // doesn't try: two calls for three visits, and one failure reported.
    setType.mockImplementationOnce(() => {
      throw new Error('busy');
    });
    vi.stubGlobal('navigator', {
      audioSession: {
        set type(type: string) {
          setType(type);
        },
      },
    });
    for (let visit = 0; visit < 3; visit++) await session.config();
    expect(setType.mock.calls).toEqual([['play-and-record'], ['play-and-record']]);
    expect(said).toEqual(['Failed to configure audio session: Error: busy']);
  });

  it('reports to every observer until the reset, and reads the outputs', async () => {
    const { phone, session, said } = open('ios', {
      'AudioSession.currentOutputs': { outputs: ['headphones', null] },
      'AudioSession.overrideOutput': ({ type }: { type: string }) => ({ success: true, message: type }),
    });
    const audioRouteChanged = vi.fn();
    await session.register({ audioRouteChanged });
    // An observer without callbacks still counts: the route change is written to the messages
    // twice, once for each registration.
    await session.register({});
    phone.report('AudioSession.routeChanged', { reason: 'override' });
    expect(audioRouteChanged.mock.calls).toEqual([['override']]);
    // The null among the plugin's outputs is left out.
    expect(await session.getCurrentOutputs()).toEqual(['headphones']);
    await session.overrideAudioToSpeaker();
    expect(said).toEqual([
      'Audio session route changed: override',
      'Audio session route changed: override',
      'Current audio outputs: headphones',
      'Override audio to speaker: true - speaker',
    ]);

    session.reset();
    // `reset()` returns before the listeners are gone, so the test has to wait for that.
    await vi.waitFor(() => {
      expect(phone.listeners).toEqual([]);
    });
  });
});

it('on Android hears of a headset once it is settled, and only the last observer does', async () => {
  vi.useFakeTimers();
  const input = (label: string) => ({ kind: 'audioinput', deviceId: label, label });
  // "Headset" in a label isn't enough to count: with this list the session reports `isConnected:
  // false` further down.
  let devices = [input('Speakerphone'), input('Headset earpiece')];
  vi.stubGlobal('navigator', { mediaDevices: { enumerateDevices: () => Promise.resolve(devices) } });
  const { session, said } = open('android');
  const [first, last] = [vi.fn(), vi.fn()];
  await session.register({ headphoneConnectionChanged: first });
  await session.register({ headphoneConnectionChanged: last });
  // Time to take in the first list, which isn't reported as a change.
  await vi.advanceTimersByTimeAsync(3000);

  devices = [input('Speakerphone'), input('Wired headset')];
  // One millisecond short of 1300, of which the last 300 are the session's debounce: the change is
  // noticed after 1000 and passed on after 1300.
  await vi.advanceTimersByTimeAsync(1299);
  expect(last).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(last.mock.calls).toEqual([[{ isConnected: true, device: input('Wired headset') }]]);

  devices = [input('Speakerphone'), input('Headset earpiece')];
  await vi.advanceTimersByTimeAsync(2000);
  expect(last).toHaveBeenLastCalledWith({ isConnected: false });
  // "Started" appears once for two registrations, because the second replaced a detection that was
  // still running.
  expect(said).toEqual(['Headset detection started', 'Headphone connection changed', 'Headphone connection changed']);

  session.reset();
  // After the reset another change of the list reaches nobody, and the count stays at 2.
  devices = [];
  await vi.advanceTimersByTimeAsync(3000);
  expect(last).toHaveBeenCalledTimes(2);
  expect(first).not.toHaveBeenCalled();
});
