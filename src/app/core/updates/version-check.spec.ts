import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { type Observable, of, throwError } from 'rxjs';
import { PortalWellKnownApi } from '../../api/portal/portal-well-known-api';
import { Overlays } from '../../base/feedback/overlays';
import { pretendPhone } from '../../base/native/pretended-phone.testing';
import { toVersion } from '../device/is-below';
import { AppLogger } from '../logging/app-logger';
import { fillStorage } from '../storage/fill-storage.testing';
import { StorageHelper } from '../storage/storage-helper';
import { AppStoreService } from './app-store-service';
import * as compareVersions from './compare-versions';
import { VersionCheck } from './version-check';

interface Phone {
  system: 'ios' | 'android';
  installed: string | undefined;
  skipped: string | null;
  /** The version in Apple's store. */
  store: string | null;
  document$: Observable<unknown>;
}

function open(phone: Partial<Phone>) {
  const { system = 'android', skipped = null, store = null, document$ = of({}) } = phone;
  const getInfo = () => (phone.installed ? { version: phone.installed } : Promise.reject(new Error()));
  pretendPhone({ system, answers: { 'App.getInfo': getInfo } });
  fillStorage(null, [StorageHelper.lastSkippedVersionKey, skipped]);
  const presentNotice = vi.fn();
  const warn = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: Platform, useValue: { is: (name: string) => name === system } },
      { provide: PortalWellKnownApi, useValue: { wellKnownVersionJsonGet: () => document$ } },
      { provide: AppStoreService, useValue: { getVersion: () => of(store) } },
      { provide: Overlays, useValue: { presentNotice } },
      { provide: AppLogger, useValue: { warn } },
    ],
  });
  const notice = () => {
    const { version, mode } = (presentNotice.mock.lastCall?.[1] ?? {}) as { version?: string; mode?: string };
    return version ? `${String(mode)} ${version}` : 'none';
  };
  return { versionCheck: TestBed.inject(VersionCheck), notice, warn };
}

afterEach(() => {
  pretendPhone({ system: 'web' });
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
  const { versionCheck, notice } = open({ installed, skipped, document$: published(latest, minimum) });
  await versionCheck.checkForUpdate();
  expect(notice()).toBe(expected);
});

it.each([
  ['2.4.0', 'ImportantUpdate 2.4.0'],
  ['2.3.0', 'none'],
  [null, 'UpdateAvailable 2.5.0'],
])('believes Apple’s store, which offers %s, more than the service: %s', async (store, expected) => {
  const { versionCheck, notice } = open({
    system: 'ios',
    installed: '2.3.0',
    store,
    document$: published('2.5.0', '2.0.0'),
  });
  await versionCheck.checkForUpdate();
  expect(notice()).toBe(expected);
});

it('keeps quiet when nobody tells the versions', async () => {
  const { versionCheck, notice, warn } = open({ document$: throwError(() => new Error('offline')) });
  await versionCheck.checkForUpdate();
  expect(notice()).toBe('none');
  expect(warn).toHaveBeenCalledWith('Unable to check for app updates.');
});

it.each([
  ['isMajorVerUpdate', 'x.0.0', '1.0.0', false],
  ['isMinorVerUpdate', '2.4', '2', false],
  ['isMinorVerUpdate', '3.4.0', '2.3.0', false],
  ['isAppVerExpired', '2.3', '2.3.0', false],
  ['versionMatches', '2.4', '2.4', false],
  ['versionMatches', '2.4.1.8', '2.4.1.9', true],
] as const)('%s of %s and %s: %s', (compare, a, b, answer) => {
  expect(compareVersions[compare](toVersion(a), toVersion(b))).toBe(answer);
});
