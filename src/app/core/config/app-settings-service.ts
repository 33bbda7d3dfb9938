import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { StorageHelper } from '../storage/storage-helper';
import type { AppSettings } from './app-settings';
import { appEnvironment } from './environment';

const typedAddresses = ['API_BASE_PATH', 'SECURE_MESSAGING_API_BASE', 'NOTIFICATION_SERVICE_URL'] as const;

/** The settings stored on this device: `appSettings` as they were at start, `get()` as they are now. */
@Injectable({ providedIn: 'root' })
export class AppSettingsService {
  private readonly storage = inject(StorageHelper);
  appSettings: Partial<AppSettings> | null = null;

  loadAppSettings(): Promise<void> {
    const stored = this.storage.read(StorageHelper.appSettingsKey);
    // Earlier versions stored all settings; the address for logs tells whether somebody has typed another portal's.
    const isOutdated = stored?.logging?.serverLoggingUrl === `${stored?.API_BASE_PATH ?? ''}/v1/logs`;
    if (isOutdated) this.storage.delete(StorageHelper.appSettingsKey);
    else this.appSettings = stored;
    return Promise.resolve();
  }

  /** The host of an address that somebody has typed on this device, if it isn't the practice's own. */
  getForeignHost(): string | undefined {
    const own = { ...appEnvironment, ...window.tarnelRuntimeConfig };
    const hosts = typedAddresses.map((key) => [own[key], this.appSettings?.[key] ?? own[key]].map(hostOf));
    return hosts.find(([ownHost, host]) => host !== ownHost)?.[1];
  }

  /** Settings that the device lacks have their built-in values. */
  get(): Observable<AppSettings> {
    return this.storage.get(StorageHelper.appSettingsKey).pipe(map((settings) => ({ ...appEnvironment, ...settings })));
  }
}

/** A text that isn't an address stays as it is. */
function hostOf(address: string): string {
  try {
    return new URL(address, document.baseURI).host || address;
  } catch {
    return address;
  }
}
