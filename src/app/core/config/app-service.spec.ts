/*
 * Checks which update notice a person gets for a given phone, published versions and store. Each
 * test describes a phone to `open`, which builds the service around fakes, then runs the check and
 * reads the notice back as one short text. The last table tries the comparisons directly, with
 * versions that are incomplete or too long.
 */
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { type Observable, of, throwError } from 'rxjs';
import { PortalWellKnownApi } from '../../api/portal/portal-well-known-api';
import { Overlays } from '../../shared/feedback/overlays';
import { toVersion } from '../device/is-below';
import { AppLogger } from '../logging/app-logger';
import { StorageHelper } from '../storage/storage-helper';
import { AppStoreService } from '../updates/app-store-service';
import { AppService } from './app-service';

interface Phone {
  system: 'ios' | 'android';
  /**
   * When undefined, `getInfo` rejects, and the service falls back to 1.1.0.
   */
  installed: string | undefined;
  skipped: string | null;
  /** What Apple's store offers. */
  store: string | null;
  document$: Observable<unknown>;
}

function open(phone: Partial<Phone>) {
  const { system = 'android', skipped = null, store = null, document$ = of({}) } = phone;
  // Must come before `TestBed.inject`, because the service gets its native port while it is being
  // constructed.
  vi.stubGlobal('Capacitor', {
    isNativePlatform: () => true,
    registerPlugin: () => ({
      getInfo: () => (phone.installed ? Promise.resolve({ version: phone.installed }) : Promise.reject(new Error())),
    }),
  });
  const presentNotice = vi.fn();
  const warn = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: Platform, useValue: { is: (name: string) => name === system } },
      { provide: PortalWellKnownApi, useValue: { wellKnownVersionJsonGet: () => document$ } },
      { provide: AppStoreService, useValue: { getVersion: () => of(store) } },
      { provide: Overlays, useValue: { presentNotice } },
      { provide: StorageHelper, useValue: { get: () => of(skipped) } },
      { provide: AppLogger, useValue: { warn } },
    ],
  });
  // Gives mode and version of the last notice, such as "UpdateAvailable 2.4.0", or "none" if there
  // was none.
  const notice = () => {
    const { version, mode } = (presentNotice.mock.lastCall?.[1] ?? {}) as { version?: string; mode?: string };
    return version ? `${String(mode)} ${version}` : 'none';
  };
  return { app: TestBed.inject(AppService), notice, warn };
}

afterEach(() => {
  vi.unstubAllGlobals();
});

const published = (latest: string, minimumSupported: string) => {
  const versions = { latest, minimumSupported };
  return of({ ios: versions, android: versions });
};

it.each([
  ['2.3.0', '2.4.0', '2.0.0', null, 'UpdateAvailable 2.4.0'],
  ['2.3.0', '2.4.0', '2.0.0', '2.4.0', 'none'],
  ['2.3.0', '2.5.0', '2.0.0', '2.4.0', 'UpdateAvailable 2.5.0'],
  ['2.3.0', '2.3.5', '2.0.0', null, 'none'],
  ['2.10.0', '2.9.0', '2.9.0', null, 'none'],
  ['2.3.0', '3.0.0', '2.0.0', '3.0.0', 'ImportantUpdate 3.0.0'],
  ['2.3.0', '2.3.1', '2.3.1', '2.3.1', 'ImportantUpdate 2.3.1'],
  [undefined, '1.2.0', '1.1.0', null, 'UpdateAvailable 1.2.0'],
])('%s, where %s is out and %s still works (%s skipped): %s', async (installed, latest, minimum, skipped, expected) => {
  const { app, notice } = open({ installed, skipped, document$: published(latest, minimum) });
  await app.checkForUpdate();
  expect(notice()).toBe(expected);
});

// The store's version replaces both the latest and the minimum. With 2.4.0 on offer the installed
// 2.3.0 is thus below the minimum, and the notice is important; with 2.3.0 on offer there is
// nothing to get. Without an answer from the store the published 2.5.0 counts.
it.each([
  ['2.4.0', 'ImportantUpdate 2.4.0'],
  ['2.3.0', 'none'],
  [null, 'UpdateAvailable 2.5.0'],
])('believes Apple’s store, which offers %s, more than the service: %s', async (store, expected) => {
  const { app, notice } = open({ system: 'ios', installed: '2.3.0', store, document$: published('2.5.0', '2.0.0') });
  await app.checkForUpdate();
  expect(notice()).toBe(expected);
});

it('keeps quiet when nobody tells the versions', async () => {
  const { app, notice, warn } = open({ document$: throwError(() => new Error('offline')) });
  await app.checkForUpdate();
  expect(notice()).toBe('none');
  expect(warn).toHaveBeenCalledWith('Unable to check for app updates.');
});

// The newer or minimum version comes first, the app's second. A missing part never makes an update
// or a match: 2.4 doesn't even match itself, for want of a third number. A fourth number doesn't
// count in a match.
it.each([
  ['isMajorVerUpdate', 'x.0.0', '1.0.0', false],
  ['isMinorVerUpdate', '2.4', '2', false],
  ['isMinorVerUpdate', '3.4.0', '2.3.0', false],
  ['isAppVerExpired', '2.3', '2.3.0', false],
  ['versionMatches', '2.4', '2.4', false],
  ['versionMatches', '2.4.1.8', '2.4.1.9', true],
] as const)('%s of %s and %s: %s', (compare, a, b, answer) => {
  expect(open({}).app[compare](toVersion(a), toVersion(b))).toBe(answer);
});
