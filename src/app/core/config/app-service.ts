/*
 * Compares the installed version with the published ones and shows a notice if an update is due;
 * it also passes on settings and the watch over the network. The check fetches the published
 * versions, lets Apple's store correct them on iOS, and then decides between a notice that must be
 * heeded, one that can be skipped, and none. Saved settings go to storage and to the subscribers
 * of `settingChanged` alike.
 */
import { inject, Injectable } from '@angular/core';
import type { AppPlugin } from '@capacitor/app';
import { Platform } from '@ionic/angular/platform';
import { BehaviorSubject, defer, firstValueFrom, type Observable, shareReplay } from 'rxjs';
import type { CompatibilityInfo } from '../../api/portal/version-document';
import { PortalWellKnownApi } from '../../api/portal/portal-well-known-api';
import { Overlays } from '../../shared/feedback/overlays';
import { nativePort } from '../../shared/native/native-port';
import { NetworkWatch } from '../connection/network-watch';
import { isBelow, toVersion, type Version } from '../device/is-below';
import { AppLogger } from '../logging/app-logger';
import { StorageHelper } from '../storage/storage-helper';
import { AppAlertMode } from '../updates/app-alert-mode';
import { AppStoreService } from '../updates/app-store-service';
import type { AppSettings } from './app-settings';
import { AppSettingsService } from './app-settings-service';
import { appEnvironment } from './environment';

interface AppVersions {
  appVersion: Version;
  latestVersion: Version;
  minimumSupportedVersion: Version;
}

/** The app on this device: its settings, whether its version is still good, and whether it has a connection. */
@Injectable({ providedIn: 'root' })
export class AppService {
  private readonly settings = inject(AppSettingsService);
  private readonly wellKnown = inject(PortalWellKnownApi);
  private readonly appStore = inject(AppStoreService);
  private readonly network = inject(NetworkWatch);
  private readonly overlays = inject(Overlays);
  private readonly storage = inject(StorageHelper);
  private readonly logger = inject(AppLogger);
  private readonly isIos = inject(Platform).is('ios');
  /**
   * Null ends `checkForUpdate` at once and makes `getAppVersion` give its fallback.
   */
  private readonly plugin = nativePort<Pick<AppPlugin, 'getInfo'> | null>('App', null);

  private readonly changes = new BehaviorSubject<AppSettings | null>(null);
  /** What was last saved or reset since the app started. */
  readonly settingChanged = this.changes.asObservable();
  /** Fetched once; after a failure the next who asks fetches again. */
  private readonly compatibility$ = defer(() => this.wellKnown.wellKnownVersionJsonGet()).pipe(shareReplay(1));
  readonly noNetworkModalId = this.network.noNetworkModalId;

  get(): Observable<AppSettings> {
    return this.settings.get();
  }

  /**
   * Subscribers hear of the settings without waiting for storage to finish, so they should use the
   * emitted value and not read it back.
   */
  update(settings: AppSettings): void {
    this.storage.store(StorageHelper.appSettingsKey, settings).subscribe();
    this.changes.next(settings);
  }

  reset(): void {
    // A copy, so that a later change to the emitted settings can't alter the environment's own
    // object.
    this.update({ ...appEnvironment });
  }

  /** Which versions the services still work with. */
  getCompatibilityValue$(): Observable<CompatibilityInfo> {
    return this.compatibility$;
  }

  /** Tells the person of a new version; a browser always has the latest. */
  async checkForUpdate(): Promise<void> {
    if (!this.plugin) return;
    let versions: AppVersions;
    // Covers the store's answer as well as the published versions: if either fails, the check ends
    // with a warning in the log and no notice.
    try {
      versions = await this.getVersions(await firstValueFrom(this.getCompatibilityValue$()));
    } catch {
      this.logger.warn('Unable to check for app updates.');
      return;
    }
    const { appVersion, latestVersion, minimumSupportedVersion } = versions;
    // This joined text is also what the skipped version is compared with, so both need the same
    // form, such as "2.4.0".
    const latest = latestVersion.join('.');
    // Comes before the look at the skipped version, because skipping must not silence an update
    // that is needed. The backdrop doesn't close this notice.
    if (this.isMajorVerUpdate(latestVersion, appVersion) || this.isAppVerExpired(minimumSupportedVersion, appVersion)) {
      await this.presentModal(latest, AppAlertMode.ImportantUpdate, false);
      return;
    }
    const skipped = await firstValueFrom(this.storage.get<string>(StorageHelper.lastSkippedVersionKey));
    if (skipped !== latest && this.isMinorVerUpdate(latestVersion, appVersion)) {
      await this.presentModal(latest, AppAlertMode.UpdateAvailable, true);
    }
  }

  async getAppVersion(): Promise<string> {
    const info = await this.plugin?.getInfo().catch(() => null);
    // `||` and not `??`, so that an empty version gets the fallback too.
    return info?.version || '1.1.0';
  }

  async getVersions({ ios, android }: CompatibilityInfo): Promise<AppVersions> {
    const appVersion = toVersion(await this.getAppVersion());
    const { latest, minimumSupported } = this.isIos ? ios : android;
    const [latestVersion, minimumSupportedVersion] = [toVersion(latest), toVersion(minimumSupported)];
    const published = { appVersion, latestVersion, minimumSupportedVersion };
    // The store is asked only on iOS and only if the published versions call for an update;
    // otherwise its answer couldn't lead to a notice that is wanted. From 2.3.0 to 2.3.5, with a
    // minimum of 2.0.0, no request is made.
    if (!this.isIos || !this.shouldAppUpdate(appVersion, latestVersion, minimumSupportedVersion)) return published;

    // There is nothing newer to get than what the store has.
    const offered = await firstValueFrom(this.appStore.getVersion(), { defaultValue: null });
    // Without the default, a store that completes without a value would make `firstValueFrom`
    // reject and end the whole check.
    if (!offered) return published;
    const storeVersion = toVersion(offered);
    const isPublished = [latestVersion, minimumSupportedVersion].every((it) => this.versionMatches(it, storeVersion));
    // The store's version takes both places, so an app older than it counts as expired: with 2.3.0
    // installed and 2.4.0 in the store, the notice is an important one.
    return isPublished ? published : { appVersion, latestVersion: storeVersion, minimumSupportedVersion: storeVersion };
  }

  /**
   * Here and below the newer version is the first argument, while `isBelow` takes the app's first.
   * Swapping them would turn the answer round.
   */
  isMajorVerUpdate(latest: Version, app: Version): boolean {
    return isBelow(app.slice(0, 1), latest.slice(0, 1));
  }

  isMinorVerUpdate(latest: Version, app: Version): boolean {
    // Only within the same major version, and without the patch: 2.3.0 to 2.4.0 counts, 2.3.0 to
    // 2.3.5 and 2.3.0 to 3.4.0 don't.
    return latest[0] === app[0] && isBelow(app.slice(0, 2), latest.slice(0, 2));
  }

  isAppVerExpired(minimum: Version, app: Version): boolean {
    // Compares the whole version, patch included; an app exactly at the minimum hasn't expired.
    return isBelow(app, minimum);
  }

  shouldAppUpdate(app: Version, latest: Version, minimum: Version): boolean {
    return (
      this.isMajorVerUpdate(latest, app) || this.isAppVerExpired(minimum, app) || this.isMinorVerUpdate(latest, app)
    );
  }

  versionMatches(a: Version, b: Version): boolean {
    // NaN equals nothing, so a part that is missing on both sides isn't taken for a match, as two
    // undefined values would be.
    return [0, 1, 2].every((index) => (a[index] ?? NaN) === b[index]);
  }

  /**
   * The component is imported only when a notice is due.
   */
  async presentModal(version: string, mode: AppAlertMode, backdropDismiss: boolean): Promise<void> {
    await this.overlays.presentNotice(
      () => import('../updates/app-update-component').then((m) => m.AppUpdateComponent),
      { version, mode },
      {
        backdropDismiss,
        canDismiss: (answer, role) => Promise.resolve(Boolean(answer || role)), // a page that starts anew gives none
      },
    );
  }

  observeNetwork(): Promise<void> {
    return this.network.observeNetwork();
  }

  stopObserveNetwork(): Promise<void> {
    return this.network.stopObserveNetwork();
  }

  presentNetworkAlert(): Promise<void> {
    return this.network.presentNetworkAlert();
  }
}
