import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, type Observable } from 'rxjs';
import { StorageHelper } from '../storage/storage-helper';
import type { AppSettings } from './app-settings';
import { appEnvironment } from './environment';

/** The settings stored on this device: `appSettings` as they were at start, `get()` as they are now. */
@Injectable({ providedIn: 'root' })
export class AppSettingsService {
  private readonly storage = inject(StorageHelper);
  appSettings: Partial<AppSettings> | null = null;

  async loadAppSettings(): Promise<void> {
    const stored = await firstValueFrom(this.storage.get(StorageHelper.appSettingsKey));
    // Earlier versions stored all settings; the address for logs tells whether somebody has typed another portal's.
    const isOutdated = stored?.logging?.serverLoggingUrl === `${stored?.API_BASE_PATH ?? ''}/v1/logs`;
    if (isOutdated) await firstValueFrom(this.storage.remove(StorageHelper.appSettingsKey));
    else this.appSettings = stored;
  }

  /** Settings that the device lacks have their built-in values. */
  get(): Observable<AppSettings> {
    return this.storage.get(StorageHelper.appSettingsKey).pipe(map((settings) => ({ ...appEnvironment, ...settings })));
  }
}
