import { inject, Injectable } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';
import type { CompatibilityInfo } from '../../api/portal/version-document';
import type { AppSettings } from '../config/app-settings';
import { AppSettingsService } from '../config/app-settings-service';
import { appEnvironment } from '../config/environment';
import { NetworkWatch } from '../connection/network-watch';
import { StorageHelper } from '../storage/storage-helper';
import type { AppAlertMode } from './app-alert-mode';
import {
  isAppVerExpired,
  isMajorVerUpdate,
  isMinorVerUpdate,
  shouldAppUpdate,
  versionMatches,
} from './compare-versions';
import { VersionCheck } from './version-check';

/** The settings stored on this device. Also offers the version check and the network watch. */
@Injectable({ providedIn: 'root' })
export class AppService {
  private readonly settings = inject(AppSettingsService);
  private readonly storage = inject(StorageHelper);
  private readonly versions = inject(VersionCheck);
  private readonly network = inject(NetworkWatch);

  private readonly changes = new BehaviorSubject<AppSettings | null>(null);
  /** The settings last saved or reset since the app's start. */
  readonly settingChanged = this.changes.asObservable();

  /** @uncalled */
  readonly isMajorVerUpdate = isMajorVerUpdate;
  /** @uncalled */
  readonly isMinorVerUpdate = isMinorVerUpdate;
  /** @uncalled */
  readonly isAppVerExpired = isAppVerExpired;
  /** @uncalled */
  readonly shouldAppUpdate = shouldAppUpdate;
  /** @uncalled */
  readonly versionMatches = versionMatches;
  readonly getCompatibilityValue$ = () => this.versions.compatibility$;
  readonly checkForUpdate = () => this.versions.checkForUpdate();
  /** @uncalled */
  readonly getAppVersion = () => this.versions.getAppVersion();
  /** @uncalled */
  readonly getVersions = (published: CompatibilityInfo) => this.versions.getVersions(published);
  /** @uncalled */
  readonly presentModal = (version: string, mode: AppAlertMode, backdropDismiss: boolean) =>
    this.versions.presentModal(version, mode, backdropDismiss);

  /** @uncalled */
  readonly noNetworkModalId = this.network.noNetworkModalId;
  readonly observeNetwork = () => this.network.observeNetwork();
  readonly stopObserveNetwork = () => this.network.stopObserveNetwork();
  /** @uncalled */
  readonly presentNetworkAlert = () => this.network.presentNetworkAlert();

  get(): Observable<AppSettings> {
    return this.settings.get();
  }

  /** Stores only what differs from the built-in settings: these may change with the next release. */
  update(settings: AppSettings): void {
    const builtIn = new Map<string, unknown>(Object.entries(appEnvironment));
    const own = Object.entries(settings).filter(([name, value]) => value !== builtIn.get(name));
    this.storage.write(StorageHelper.appSettingsKey, Object.fromEntries(own));
    this.changes.next(settings);
  }

  reset(): void {
    this.update({ ...appEnvironment });
  }
}
