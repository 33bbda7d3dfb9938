/*
 * Checks which host `getForeignHost()` reports when the addresses stored on the device and those
 * in runtime-config.js differ or agree. Each row stores its settings before `loadAppSettings()`,
 * which reads them once into `appSettings`; the window's config is read only when the host is
 * asked for.
 */
import { TestBed } from '@angular/core/testing';
import { fillStorage } from '../storage/fill-storage.testing';
import { StorageHelper } from '../storage/storage-helper';
import type { AppSettings } from './app-settings';
import { AppSettingsService } from './app-settings-service';
import { appEnvironment } from './environment';
import type { RuntimeConfig } from './runtime-config';

/**
 * Derived from the built-in address, so that the rows hold for any deployment. `host` includes a
 * port, `hostname` doesn't.
 */
const { host, hostname } = new URL(appEnvironment.API_BASE_PATH);
const moved = { API_BASE_PATH: 'https://moved.test/api' };

describe('AppSettingsService', () => {
  afterEach(() => {
    // The window outlives the TestBed, so a config left here would override the built-in addresses
    // in later tests.
    delete window.tarnelRuntimeConfig;
  });

  it.each<[typed: Partial<AppSettings> | null, runtime: RuntimeConfig, found: string | undefined]>([
    [null, {}, undefined],
    [null, moved, undefined],
    [{ lastUpdated: 7 }, moved, undefined],
    [{ API_BASE_PATH: `HTTP://${host.toUpperCase()}/other/` }, {}, undefined],
    [{ API_BASE_PATH: 'https://moved.test' }, moved, undefined],
    [{ API_BASE_PATH: 'https://moved.test' }, {}, 'moved.test'],
    [{ API_BASE_PATH: `http://${hostname}:8443/api` }, {}, `${hostname}:8443`],
    [{ API_BASE_PATH: `http://${hostname}@other.test/api` }, {}, 'other.test'],
    [{ SECURE_MESSAGING_API_BASE: 'https://other.test' }, {}, 'other.test'],
    [{ NOTIFICATION_SERVICE_URL: 'https://other.test' }, {}, 'other.test'],
    [{ API_BASE_PATH: '' }, {}, location.host],
    [{ API_BASE_PATH: 'https://' }, {}, 'https://'],
  ])('with %o typed and %o in runtime-config.js finds the foreign host %s', async (typed, runtime, found) => {
    fillStorage(null, [StorageHelper.appSettingsKey, typed]);
    window.tarnelRuntimeConfig = runtime;
    const settings = TestBed.inject(AppSettingsService);
    await settings.loadAppSettings();
    expect(settings.getForeignHost()).toBe(found);
  });
});
