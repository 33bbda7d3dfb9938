/*
 * Checks whether the landing page stays or leads on to the sign-in page, by the last sign-in, the
 * address asked for and the outcome of the navigation. Each row gives a title, the last sign-in,
 * the address, the expected count of `navigateRoot` calls and the text shown at the end.
 */
import { TestBed } from '@angular/core/testing';
import { DefaultUrlSerializer, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { NEVER } from 'rxjs';
import { Overlays } from '../../../base/feedback/overlays';
import { LoadAhead } from '../../../core/routes/load-ahead';
import { ExistingConnections } from '../../../core/session/existing-connections';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { LoginLandingPage } from './login-landing-page';

// The second and third rows are one minute apart, on both sides of the limit. `isRecent` computes
// 30 - 90 + 1 = -59 as the day of the month, which `setDate` counts back to the day 89 days ago,
// and starts at its midnight.
it.each([
  ['stays for somebody who has never signed in here', null, '/login', 0, 'Welcome'],
  ['stays for somebody who was here 90 days ago', '2026-03-01T23:59:00', '/login', 0, 'Welcome'],
  ['leads on somebody who was here 89 days ago', '2026-03-02T00:00:00', '/login?error=1', 1, 'Please wait'],
  ['leaves a link its page', '2026-05-30T00:00:00', '/app/pages/messages', 0, 'Welcome'],
  ['stays when the next page can’t be had', '2026-05-30T00:00:00', '/login', 1, 'Welcome'],
])('%s', async (what, lastLogin, next, times, shown) => {
  // Only `Date` is faked: real timers go on, so waiting for the fixture can end.
  vi.useFakeTimers({ now: new Date('2026-05-30T09:00:00'), toFake: ['Date'] });
  fillStorage(null, [StorageHelper.loginInformationsKey, lastLogin && [{ lastLogin }]]);
  // The router's `url` is `/login` in every row. The page has to go by the address of the
  // navigation under way, or it would take the person away from a link.
  const extractedUrl = new DefaultUrlSerializer().parse(next);
  const missing = new TypeError('Failed to fetch dynamically imported module');
  // The title picks the outcome: the navigation fails only in the row whose title contains
  // "can’t".
  const navigateRoot = vi.fn(() => (what.includes('can’t') ? Promise.reject(missing) : Promise.resolve(true)));
  const provide = (service: unknown, useValue: object) => ({ provide: service, useValue });
  vi.stubGlobal('reportError', vi.fn());
  TestBed.configureTestingModule({
    providers: [
      provide(Router, { events: NEVER, url: '/login', currentNavigation: () => ({ extractedUrl }) }),
      provide(NavController, { navigateRoot }),
      provide(Overlays, { closeAllOverlays: () => undefined }),
      provide(LoadAhead, { next: () => Promise.resolve() }),
      provide(ExistingConnections, { clear: () => Promise.resolve() }),
    ],
  });
  const template = "{{ isLoading() ? 'Please wait' : 'Welcome' }}";
  // Reduces the page to its waiting state, so none of the child components is needed.
  TestBed.overrideComponent(LoginLandingPage, { set: { template, imports: [] } });
  const fixture = TestBed.createComponent(LoginLandingPage);
  // Ionic's outlet would call this hook. Without an outlet the test has to.
  fixture.componentInstance.ionViewWillEnter();
  await fixture.whenStable();
  expect((fixture.nativeElement as HTMLElement).textContent).toBe(shown);
  expect(navigateRoot).toHaveBeenCalledTimes(times);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
