/*
 * Compares what the Device plugin tells about this phone with a minimum system version and a list
 * of models. What is unknown never counts against the phone: without a plugin, a minimum or a
 * reported version, nothing is held back.
 */
import { Injectable } from '@angular/core';
import type { DevicePlugin } from '@capacitor/device';
import type { CompatibilityInfo } from '../../api/portal/version-document';
import { nativePort } from '../../base/native/native-port';
import { compatibilityConstants } from './compatibility-constants';
import { isBelow, toVersion, type Version } from './is-below';

/** Whether this phone and its system can run video visits. A browser always can. */
@Injectable({ providedIn: 'root' })
export class CompatibilityChecker {
  private readonly device = nativePort<Pick<DevicePlugin, 'getInfo'> | null>('Device', null);

  /**
   * With a minimum of "16.0" and a system "15.7.2", [15, 7, 2] is compared with [16, 0]; 15 is
   * below 16, so the answer is true.
   */
  async shouldUpdateVersion(record?: CompatibilityInfo['minimumBrowserOSVersion']): Promise<boolean> {
    if (!record?.minimumSupported) return false;
    const info = await this.device?.getInfo();
    if (!info?.osVersion) return false;
    return this.isVersionExpired(toVersion(record.minimumSupported), toVersion(info.osVersion));
  }

  async isDeviceSupported(): Promise<boolean> {
    const model = (await this.deviceModel()).toLowerCase();
    // Compares whole names without regard to case: "ipad8,6" is refused, "iPad8,60" isn't. The
    // empty model of a browser matches no entry.
    return !Object.keys(compatibilityConstants.unsupportedDevices).some((known) => known.toLowerCase() === model);
  }

  /**
   * Takes the minimum first, whereas `isBelow` takes it second. Equal versions aren't expired.
   */
  isVersionExpired(minimum: Version, current: Version): boolean {
    return isBelow(current, minimum);
  }

  /** The manufacturer's identifier, such as "iPad8,6". */
  async deviceModel(): Promise<string> {
    return (await this.device?.getInfo())?.model ?? '';
  }
}
