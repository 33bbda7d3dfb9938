/*
 * Asks a device for its id, where the browser's version keeps a random one in local storage. When
 * that fails, it hashes traits of the browser and the screen instead, so equal browsers on equal
 * screens get equal ids.
 */
import type { DevicePlugin } from '@capacitor/device';
import { nativePort } from './native-port';

const key = 'device-id';

const browserDevice: Pick<DevicePlugin, 'getId'> = {
  getId: () =>
    new Promise((resolve) => {
      // With no storage this throws, and the promise turns that into a rejection, which `deviceId`
      // catches.
      const identifier = localStorage.getItem(key) ?? crypto.randomUUID();
      localStorage.setItem(key, identifier);
      resolve({ identifier });
    }),
};

/** An id that stays the same for this installation. */
export async function deviceId(): Promise<string> {
  const device = nativePort('Device', browserDevice);
  const { identifier } = await device.getId().catch(() => ({ identifier: '' }));
  return identifier || describeBrowser();
}

/** An id for browsers that store nothing. */
async function describeBrowser(): Promise<string> {
  const [{ sha256 }, { bytesToHex, utf8ToBytes }] = await Promise.all([
    import('@noble/hashes/sha2.js'),
    import('@noble/hashes/utils.js'),
  ]);
  const { userAgent, language, hardwareConcurrency } = navigator;
  const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
  const traits = [userAgent, language, hardwareConcurrency, screen.width, screen.height, devicePixelRatio, timeZone];
  return bytesToHex(sha256(utf8ToBytes(traits.join())));
}
