import { inject, Injectable } from '@angular/core';
import type { AppPlugin } from '@capacitor/app';
import { Platform } from '@ionic/angular/platform';
import { defer, firstValueFrom, type Observable, shareReplay } from 'rxjs';
import { PortalWellKnownApi } from '../../api/portal/portal-well-known-api';
import type { CompatibilityInfo } from '../../api/portal/version-document';
import { Overlays } from '../../base/feedback/overlays';
import { nativePort } from '../../base/native/native-port';
import { toVersion, type Version } from '../device/is-below';
import { AppLogger } from '../logging/app-logger';
import { StorageHelper } from '../storage/storage-helper';
import { AppAlertMode } from './app-alert-mode';
import { AppStoreService } from './app-store-service';
import {
  isAppVerExpired,
  isMajorVerUpdate,
  isMinorVerUpdate,
  shouldAppUpdate,
  versionMatches,
} from './compare-versions';

export interface AppVersions {
  appVersion: Version;
  latestVersion: Version;
  minimumSupportedVersion: Version;
}

/** Checks whether this version of the app still works, and tells the patient of a newer one. */
@Injectable({ providedIn: 'root' })
export class VersionCheck {
  private readonly wellKnown = inject(PortalWellKnownApi);
  private readonly appStore = inject(AppStoreService);
  private readonly overlays = inject(Overlays);
  private readonly storage = inject(StorageHelper);
  private readonly logger = inject(AppLogger);
  private readonly isIos = inject(Platform).is('ios');
  private readonly plugin = nativePort<Pick<AppPlugin, 'getInfo'> | null>('App', null);

  /** The versions that still work with the services. Fetched once, and again after a failure. */
  readonly compatibility$: Observable<CompatibilityInfo> = defer(() => this.wellKnown.wellKnownVersionJsonGet()).pipe(
    shareReplay(1),
  );

  /** Tells the patient of a newer version. A browser always has the latest. */
  async checkForUpdate(): Promise<void> {
    if (!this.plugin) return;
    let versions: AppVersions;
    try {
      versions = await this.getVersions(await firstValueFrom(this.compatibility$));
    } catch {
      this.logger.warn('Unable to check for app updates.');
      return;
    }
    const { appVersion, latestVersion, minimumSupportedVersion } = versions;
    const latest = latestVersion.join('.');
    if (isMajorVerUpdate(latestVersion, appVersion) || isAppVerExpired(minimumSupportedVersion, appVersion)) {
      await this.presentModal(latest, AppAlertMode.ImportantUpdate, false);
      return;
    }
    const skipped = this.storage.read(StorageHelper.lastSkippedVersionKey);
    if (skipped !== latest && isMinorVerUpdate(latestVersion, appVersion)) {
      await this.presentModal(latest, AppAlertMode.UpdateAvailable, true);
    }
  }

  async getAppVersion(): Promise<string> {
    const info = await this.plugin?.getInfo().catch(() => null);
    return info?.version || '1.1.0';
  }

  async getVersions({ ios, android }: CompatibilityInfo): Promise<AppVersions> {
    const appVersion = toVersion(await this.getAppVersion());
    const { latest, minimumSupported } = this.isIos ? ios : android;
    const [latestVersion, minimumSupportedVersion] = [toVersion(latest), toVersion(minimumSupported)];
    const published = { appVersion, latestVersion, minimumSupportedVersion };
    if (!this.isIos || !shouldAppUpdate(appVersion, latestVersion, minimumSupportedVersion)) return published;

    // Counts the store's version as the newest: nobody can install another one yet.
    const offered = await firstValueFrom(this.appStore.getVersion(), { defaultValue: null });
    if (!offered) return published;
    const storeVersion = toVersion(offered);
    const isPublished = [latestVersion, minimumSupportedVersion].every((it) => versionMatches(it, storeVersion));
    return isPublished ? published : { appVersion, latestVersion: storeVersion, minimumSupportedVersion: storeVersion };
  }

  async presentModal(version: string, mode: AppAlertMode, backdropDismiss: boolean): Promise<void> {
    await this.overlays.presentNotice(
      () => import('./app-update-component').then((m) => m.AppUpdateComponent),
      { version, mode },
      {
        backdropDismiss,
        // refuses to close when a new session closes all overlays: only that gives neither answer nor role
        canDismiss: (answer, role) => Promise.resolve(Boolean(answer || role)),
      },
    );
  }
}
