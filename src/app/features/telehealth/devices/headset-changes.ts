import { defer, exhaustMap, filter, map, type Observable, pairwise, timer } from 'rxjs';

export interface HeadsetChange {
  readonly isConnected: boolean;
  /** What was plugged in. */
  readonly device?: MediaDeviceInfo;
}

/** Compares the list of microphones every second, since Android's web view never sends "devicechange". */
export const headsetChanges$: Observable<HeadsetChange> = timer(0, 1000).pipe(
  exhaustMap(() => defer(() => navigator.mediaDevices.enumerateDevices())),
  map((devices) => devices.filter(({ kind }) => kind === 'audioinput')),
  pairwise(),
  filter(([before, now]) => idsOf(before) !== idsOf(now)),
  map(([before, now]) => {
    const device = now.find((one) => !isEarpiece(one) && !before.some(({ deviceId }) => deviceId === one.deviceId));
    return device ? { isConnected: true, device } : { isConnected: false };
  }),
);

const idsOf = (devices: readonly MediaDeviceInfo[]) => devices.map(({ deviceId }) => deviceId).join();

/** Whether this is the phone's own earpiece, which the list leaves out while a cable is plugged in. */
const isEarpiece = ({ label }: MediaDeviceInfo) => label === 'Headset earpiece';
