import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { of } from 'rxjs';
import { Overlays } from '../../../base/feedback/overlays';
import { LoadAhead } from '../../../core/routes/load-ahead';
import { ExistingConnections } from '../../../core/session/existing-connections';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { LoginLandingPage } from './login-landing-page';

it.each([
  ['stays for who has never signed in here', null, 'Welcome'],
  ['stays for who was here 90 days ago', [{ lastLogin: '2026-03-01T23:59:00' }], 'Welcome'],
  ['leads on who was here 89 days ago', [{ lastLogin: '2026-03-02T00:00:00' }], 'Please wait'],
  ['stays when the next page can’t be had', [{ lastLogin: '2026-05-30T00:00:00' }], 'Welcome'],
])('%s', async (what, logins, shown) => {
  vi.useFakeTimers({ now: new Date('2026-05-30T09:00:00'), toFake: ['Date'] });
  const missing = new TypeError('Failed to fetch dynamically imported module');
  const navigateRoot = vi.fn(() => (what.includes('can’t') ? Promise.reject(missing) : Promise.resolve(true)));
  const provide = (service: unknown, useValue: object) => ({ provide: service, useValue });
  vi.stubGlobal('reportError', vi.fn());
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provide(NavController, { navigateRoot }),
      provide(Overlays, { closeAllOverlays: () => undefined }),
      provide(LoadAhead, { next: () => Promise.resolve() }),
      provide(ExistingConnections, { clear: () => Promise.resolve() }),
      provide(StorageHelper, { get: () => of(logins) }),
    ],
  });
  const template = "{{ isLoading() ? 'Please wait' : 'Welcome' }}";
  TestBed.overrideComponent(LoginLandingPage, { set: { template, imports: [] } });
  const fixture = TestBed.createComponent(LoginLandingPage);
  fixture.componentInstance.ionViewWillEnter();
  await fixture.whenStable();
  expect((fixture.nativeElement as HTMLElement).textContent).toBe(shown);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
