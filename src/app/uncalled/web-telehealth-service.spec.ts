import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { EmbeddedBrowserService } from '../base/native/embedded-browser-service';
import { EnvironmentToken } from '../core/config/environment';
import { AuthService } from '../core/session/auth-service';
import { PracticeConfigService } from '../core/session/practice-config-service';
import { fillStorage } from '../core/storage/fill-storage.testing';
import { StorageHelper } from '../core/storage/storage-helper';
import { WebTelehealthService } from './web-telehealth-service';

it.each([
  [
    true,
    [
      'https://portal.test/clinic-a/join-telehealth?token=new%2B1&refreshToken=token&sessionId=s1&providerName=Ann%20Lee',
    ],
  ],
  [false, []],
])('opens the visit on the practice’s portal with a fresh token: %s', async (isRefreshed, opened) => {
  const storage = fillStorage(null, [StorageHelper.tokenKey, 'old'], [StorageHelper.refreshTokenKey, 'token']);
  // Writes the new token in both rows, so the second one shows that the answer of `refresh`
  // decides, and not what is stored.
  const refresh = () => {
    storage.write(StorageHelper.tokenKey, 'new+1');
    return of(isRefreshed);
  };
  const openSystemBrowser = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: EnvironmentToken, useValue: { PORTAL_BASE_URL: 'https://portal.test' } },
      { provide: AuthService, useValue: { refresh } },
      {
        provide: PracticeConfigService,
        useValue: { practiceConfigCache$: () => of({ portalUrl: 'https://other.test/clinic-a' }) },
      },
      { provide: EmbeddedBrowserService, useValue: { openSystemBrowser } },
    ],
  });
  await TestBed.inject(WebTelehealthService).openWebTelehealth('s1', 'Ann Lee');
  // The host comes from the environment and only the path `clinic-a` from the practice's
  // `portalUrl`. The plus sign must arrive as `%2B`, since a bare one in a query reads as a space.
  expect(openSystemBrowser.mock.calls.flat()).toEqual(opened);
});
