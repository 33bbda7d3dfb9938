/*
 * Cleans up the system's list of audio devices and picks the one to use, judging by labels and the
 * id 'default'. Inputs prefer what was just plugged in, then fall back to a ranking that differs
 * on Android. Outputs have one ranking, which inputs share on Android or when the list is as long
 * as before with nothing new.
 */
import type { MediaDevice } from '../../visits/telehealth-state';

const handsFreeInput = /(hands?-?free|ag audio|headset|communications)/i;
const headphoneOutput = /(stereo|headphones|a2dp|high quality)/i;
const bluetooth = /\b(?:bluetooth|airpods)\b/i;
const virtual = /(virtual)/i;

type Device = MediaDevice | undefined;
type Devices = readonly MediaDevice[];

const isDefault = ({ deviceId }: MediaDevice) => deviceId === 'default';
const isBluetooth = ({ label }: MediaDevice) => bluetooth.test(label);
const isPreferredKind = ({ kind, label }: MediaDevice) =>
  (kind === 'audioinput' && handsFreeInput.test(label)) || (kind === 'audiooutput' && headphoneOutput.test(label));

const defaultOrFirst = (devices: Devices): Device => devices.find(isDefault) ?? devices[0];

/** Lists each device once: the system lists a headset under several names. */
export function filterAudioDevices(devices: Devices): MediaDevice[] {
  // `filter` makes a copy, so sorting leaves the caller's list alone. Short labels come first
  // because longer ones may contain them: 'Headset' is found in 'Headset (Bluetooth)'.
  let remaining = devices
    .filter(({ label }) => !virtual.test(label))
    .sort((one, other) => one.label.length - other.label.length);
  const cleaned: MediaDevice[] = [];
  for (let first = remaining[0]; first; first = remaining[0]) {
    const { label, kind } = first;
    // An empty label is contained in every other and would swallow the whole list, so such a
    // device stands alone.
    const group = label ? remaining.filter((device) => device.label.includes(label)) : [first];
    remaining = remaining.filter((device) => !group.includes(device));
    cleaned.push({ deviceId: (group.find(isDefault) ?? first).deviceId, label: label || 'Default', kind });
  }
  return cleaned;
}

/** A device that was just plugged in, or else the best one. */
export function pickPreferredAudioInput(previous: Devices, devices: Devices): Device {
  const known = new Set(previous.map(({ label }) => label));
  // With no earlier list nothing counts as new; otherwise the first device found at the start
  // would win over a better one.
  const added = previous.length > 0 ? devices.filter(({ label }) => !known.has(label)) : [];
  return (
    pickInput(added) ?? (previous.length === devices.length ? pickPreferredAudioOutput(devices) : pickInput(devices))
  );
}

export function pickPreferredAudioOutput(devices: Devices): Device {
  const preferred = devices.filter(isPreferredKind);
  return devices.find(isDefault) ?? preferred.find(isBluetooth) ?? preferred[0] ?? devices[0];
}

function pickInput(devices: Devices): Device {
  // Takes Android's default device, which follows what is plugged in.
  if (/android/i.test(navigator.userAgent)) return pickPreferredAudioOutput(devices);
  // Bluetooth comes before other headsets, and these before the rest. An empty list gives
  // undefined, which moves on to the next step.
  return (
    defaultOrFirst(devices.filter(isBluetooth)) ??
    defaultOrFirst(devices.filter(isPreferredKind)) ??
    defaultOrFirst(devices)
  );
}
