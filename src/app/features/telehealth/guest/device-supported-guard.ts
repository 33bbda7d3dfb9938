/*
 * Lets a guest through on a supported device; otherwise it shows a notice first and then hands
 * over to Detour, which leads to the sign-in page.
 */
import { inject, Injectable } from '@angular/core';
import type { CanActivate } from '@angular/router';
import { Overlays } from '../../../base/feedback/overlays';
import { CompatibilityChecker } from '../../../core/device/compatibility-checker';
import { openUnsupportedDeviceNotice } from '../../../core/device/compatibility-notices';
import { Detour } from '../../../core/guards/detour';
import { appRoutePaths } from '../../../core/routes/app-route-paths';

/** Tells guests before they wait that their phone can't run video visits. */
@Injectable({ providedIn: 'root' })
export class DeviceSupportedGuard implements CanActivate {
  private readonly compatibility = inject(CompatibilityChecker);
  private readonly overlays = inject(Overlays);
  private readonly detour = inject(Detour);

  async canActivate(): Promise<boolean> {
    if (await this.compatibility.isDeviceSupported()) return true;
    try {
      await openUnsupportedDeviceNotice(this.overlays);
    } catch {
      // If the notice can't be shown, the navigation is just cancelled: the guest stays where they
      // are, with no detour.
      return false;
    }
    return this.detour.sendTo(appRoutePaths.login);
  }
}
