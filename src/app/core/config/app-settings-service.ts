import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, type Observable } from 'rxjs';
import { StorageHelper } from '../storage/storage-helper';
import type { AppSettings } from './app-settings';
import { appEnvironment } from './environment';

/** The device's settings: as they were at start, from where the patient portal's clients take their address, and as they are now. */
@Injectable({ providedIn: 'root' })
export class AppSettingsService {
  private readonly storage = inject(StorageHelper);
  appSettings: AppSettings | null = null;

  async loadAppSettings(): Promise<void> {
    this.appSettings = await firstValueFrom(this.storage.get(StorageHelper.appSettingsKey));
  }

  /** The built-in ones where the device has none. */
  get(): Observable<AppSettings> {
    return this.storage.get(StorageHelper.appSettingsKey).pipe(map((settings) => ({ ...appEnvironment, ...settings })));
  }
}
