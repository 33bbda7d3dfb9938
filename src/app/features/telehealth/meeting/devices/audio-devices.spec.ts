/*
 * Tests how audio devices are listed and which one is picked for a visit. The tables cover merged
 * names, the choice of microphone on Android and elsewhere, and the ranking of outputs. Devices
 * are plain objects, and the browser is simulated by its user agent alone.
 */
import type { MediaDevice } from '../../visits/telehealth-state';
import { filterAudioDevices, pickPreferredAudioInput, pickPreferredAudioOutput } from './audio-devices';

const device = (kind: MediaDeviceKind) => (label: string, deviceId: string) => ({ kind, label, deviceId });
const microphone = device('audioinput');
const speaker = device('audiooutput');

// In the second case 'USB' comes first for its shorter label. 'Headset' then absorbs 'Default -
// Headset', keeping the short label but taking the id 'default'.
it.each<[what: string, listed: MediaDevice[], expected: string[]]>([
  ['one headset under two names', [microphone('Headset (Bluetooth)', 'b'), microphone('Headset', 'a')], ['a Headset']],
  [
    'the default device under its own name',
    [microphone('Default - Headset', 'default'), microphone('Headset', 'a'), microphone('USB', 'u')],
    ['u USB', 'default Headset'],
  ],
  ['devices before anybody allowed them', [microphone('', 'a'), microphone('', 'b')], ['a Default', 'b Default']],
  ['a device that only programs use', [microphone('ZoomAudio VIRTUAL cable', 'v')], []],
])('lists %s as a person would', (_, listed, expected) => {
  expect(filterAudioDevices(listed).map(({ deviceId, label }) => `${deviceId} ${label}`)).toEqual(expected);
});

describe('the microphone for a visit', () => {
  const phone = microphone('Speakerphone', 'default');
  const wired = microphone('Wired headset', 'w');
  const bluetooth = microphone('Bluetooth headset', 'b');
  const usb = microphone('USB', 'u');

  afterEach(() => {
    vi.restoreAllMocks();
  });

  // The last two columns are the expected ids. With an equally long list and nothing new, the
  // default device wins even elsewhere; after unplugging, the lengths differ and the wired headset
  // is picked.
  it.each<[when: string, before: MediaDevice[], now: MediaDevice[], android: string, elsewhere: string]>([
    ['nothing is connected', [], [usb, phone], 'default', 'default'],
    ['a headset is there from the start', [], [phone, wired], 'default', 'w'],
    ['a bluetooth headset, too', [], [phone, wired, bluetooth], 'default', 'b'],
    ['one was just plugged in', [phone, bluetooth], [phone, bluetooth, usb], 'u', 'u'],
    ['one was unplugged', [phone, wired, bluetooth], [phone, wired], 'default', 'w'],
    ['the list is as before', [phone, wired], [wired, phone], 'default', 'default'],
  ])('when %s', (_, before, now, android, elsewhere) => {
    // The user agent is read on each pick, so one test can play both platforms in turn.
    const agent = vi.spyOn(navigator, 'userAgent', 'get');
    agent.mockReturnValue('Mozilla/5.0 (Linux; Android 15)');
    expect(pickPreferredAudioInput(before, now)?.deviceId).toBe(android);
    agent.mockReturnValue('Mozilla/5.0 (iPhone)');
    expect(pickPreferredAudioInput(before, now)?.deviceId).toBe(elsewhere);
  });

  it('is missing without any', () => {
    expect(pickPreferredAudioInput([phone], [])).toBeUndefined();
  });
});

// The id 'default' beats even AirPods; after it come bluetooth headphones, other headphones and
// finally the first device.
it.each<[devices: MediaDevice[], expected: string]>([
  [[speaker('AirPods Stereo', 'air'), speaker('Speaker', 'default')], 'default'],
  [[speaker('Speaker', 's'), speaker('Headphones', 'h'), speaker('AirPods Stereo', 'air')], 'air'],
  [[speaker('Speaker', 's'), speaker('Headphones', 'h')], 'h'],
  [[speaker('Speaker', 's'), speaker('HDMI', 'tv')], 's'],
])('plays the sound on the best of %o', (devices, expected) => {
  expect(pickPreferredAudioOutput(devices)?.deviceId).toBe(expected);
});
