import { TestBed } from '@angular/core/testing';
import { Capacitor } from '@capacitor/core';
import { AudioSessionService } from './audio-session-service';

function open(platform: string) {
  vi.spyOn(Capacitor, 'getPlatform').mockReturnValue(platform);
  const session = TestBed.inject(AudioSessionService);
  const said: string[] = [];
  session.message$.subscribe((text) => said.push(text));
  session.errorMessage$.subscribe((text) => said.push(text));
  return { session, said };
}

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

describe('the sound on iOS', () => {
  it('is set up until it worked once', async () => {
    const { session, said } = open('ios');
    const setType = vi.fn();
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
    const { session, said } = open('ios');
    const listeners = new Set<(event: object) => void>();
    Object.assign(session, {
      plugin: {
        addListener: (event: string, listener: (event: object) => void) => {
          if (event === 'routeChanged') listeners.add(listener);
          return Promise.resolve({ remove: () => listeners.delete(listener) });
        },
        currentOutputs: () => Promise.resolve({ outputs: ['headphones', null] }),
        overrideOutput: ({ type }: { type: string }) => Promise.resolve({ success: true, message: type }),
      },
    });
    const audioRouteChanged = vi.fn();
    await session.register({ audioRouteChanged });
    await session.register({});
    for (const listener of listeners) listener({ reason: 'override' });
    expect(audioRouteChanged.mock.calls).toEqual([['override']]);
    expect(await session.getCurrentOutputs()).toEqual(['headphones']);
    await session.overrideAudioToSpeaker();
    expect(said).toEqual([
      'Audio session route changed: override',
      'Audio session route changed: override',
      'Current audio outputs: headphones',
      'Override audio to speaker: true - speaker',
    ]);

    session.reset();
    await vi.waitFor(() => {
      expect(listeners.size).toBe(0);
    });
  });
});

it('on Android hears of a headset once it is settled, and only the last observer does', async () => {
  vi.useFakeTimers();
  const input = (label: string) => ({ kind: 'audioinput', deviceId: label, label });
  let devices = [input('Speakerphone'), input('Headset earpiece')];
  vi.stubGlobal('navigator', { mediaDevices: { enumerateDevices: () => Promise.resolve(devices) } });
  const { session, said } = open('android');
  const [first, last] = [vi.fn(), vi.fn()];
  await session.register({ headphoneConnectionChanged: first });
  await session.register({ headphoneConnectionChanged: last });
  await vi.advanceTimersByTimeAsync(3000);

  devices = [input('Speakerphone'), input('Wired headset')];
  await vi.advanceTimersByTimeAsync(1299);
  expect(last).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(last.mock.calls).toEqual([[{ isConnected: true, device: input('Wired headset') }]]);

  devices = [input('Speakerphone'), input('Headset earpiece')];
  await vi.advanceTimersByTimeAsync(2000);
  expect(last).toHaveBeenLastCalledWith({ isConnected: false });
  expect(said).toEqual(['Headset detection started', 'Headphone connection changed', 'Headphone connection changed']);

  session.reset();
  devices = [];
  await vi.advanceTimersByTimeAsync(3000);
  expect(last).toHaveBeenCalledTimes(2);
  expect(first).not.toHaveBeenCalled();
});
