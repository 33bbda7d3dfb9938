import type { InputDevices, MediaDevice } from './telehealth-state';

const byDefault = (cameras: readonly MediaDevice[]): MediaDevice | undefined =>
  cameras.find(({ deviceId }) => deviceId === 'default');

export function pickDefaultVideoDevice({ video }: InputDevices): MediaDevice | null {
  return byDefault(video) ?? video[0] ?? null;
}

/** Chooses another camera if the one in use is gone or the phone prefers another. Returns whether it did. */
export function switchVideoDeviceIfNeeded(
  selected: MediaDevice | null,
  cameras: readonly MediaDevice[],
  choose: (camera: MediaDevice) => void,
): boolean {
  const preferred = byDefault(cameras);
  const next = preferred ?? cameras[0];
  if (!selected?.deviceId || !next) return false;
  const hasGone = !cameras.some(({ deviceId }) => deviceId === selected.deviceId);
  const isNeeded = hasGone || selected.deviceId === 'default' || !!preferred?.label.includes(selected.label);
  if (isNeeded) choose(next);
  return isNeeded;
}
