import { provideLocationMocks } from '@angular/common/testing';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, type Route, Router, type Routes, withRouterConfig } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslateService } from '@ngx-translate/core';
import { type Observable, of, throwError } from 'rxjs';
import { Overlays } from './base/feedback/overlays';
import { ToastService } from './base/feedback/toast-service';
import { EmailHeadsUp } from './core/guards/email-heads-up';
import { LimitedAccessGuard } from './core/guards/limited-access-guard';
import { openToLimitedAccess } from './core/guards/page-access';
import { appRoutePaths } from './core/routes/app-route-paths';
import { AuthService } from './core/session/auth-service';
import { fillStorage, type Stored } from './core/storage/fill-storage.testing';
import { StorageHelper } from './core/storage/storage-helper';
import { AccessLevel } from './core/token/persona';
import { AppService } from './core/updates/app-service';
import { rootRoutes } from './root-routes';

@Component({ template: '' })
class SomePage {}

/** A new area, one of whose pages says nothing about limited access. */
const newArea: Route = {
  path: 'new-area',
  canActivateChild: [LimitedAccessGuard],
  children: [
    {
      path: '',
      component: SomePage,
      data: openToLimitedAccess,
      children: [
        { path: 'open-page', component: SomePage, data: openToLimitedAccess },
        { path: 'page', component: SomePage },
      ],
    },
  ],
};

/** The app's routes, with an empty page in place of each area without guards. */
const ownRoutes: Routes = rootRoutes.map(({ loadChildren, loadComponent, ...route }) => {
  if (loadComponent) return { ...route, component: SomePage };
  if (!loadChildren) return route;
  return route.path === 'app' || route.path === 'account-setup'
    ? { ...route, loadChildren }
    : { ...route, children: [{ path: '**', component: SomePage }] };
});
const routes = [newArea, ...ownRoutes];

const { accessLevelKey, onboardingCompletedKey } = StorageHelper;
const patient: Stored[] = [
  [StorageHelper.isAccountActivatedKey, true],
  [StorageHelper.termsAccepted, true],
  [onboardingCompletedKey, true],
  [accessLevelKey, AccessLevel.FullAccess],
];
const people: Record<string, readonly [claims: Record<string, string> | null, ...Stored[]]> = {
  nobody: [null, [StorageHelper.telehealthSessionData, {}]],
  patient: [{}, ...patient],
  'new patient': [{}, ...patient, [onboardingCompletedKey, false]],
  'patient without a stored level': [{}, ...patient, [accessLevelKey, null]],
  'limited guardian': [{}, ...patient, [accessLevelKey, AccessLevel.LimitedAccess]],
  'person without access': [{}, ...patient, [accessLevelKey, AccessLevel.NA]],
  'person setting up an account': [{ scope: 'AccountSetupScopeRequirement' }],
  'guest of a visit': [{ scope: 'guest' }, [accessLevelKey, AccessLevel.LimitedAccess]],
};

function openApp(who: string) {
  const storage = fillStorage(...(people[who] ?? [null]));
  const openModal = vi.fn(() => new Promise(() => undefined));
  const showHeadsUpIfNeeded = vi.fn((): Observable<boolean> => of(true));
  const error = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideRouter(routes, withRouterConfig({ onSameUrlNavigation: 'reload' })),
      provideLocationMocks(),
      { provide: AuthService, useValue: { logOut$: () => of(fillStorage()) } },
      { provide: EmailHeadsUp, useValue: { reset: () => undefined, showHeadsUpIfNeeded } },
      { provide: Overlays, useValue: { openModal, presentNotice: openModal } },
      { provide: ToastService, useValue: { error } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
      { provide: AppService, useValue: { getCompatibilityValue$: () => throwError(() => new Error('offline')) } },
    ],
  });
  const router = TestBed.inject(Router);
  const goTo = async (address: string): Promise<string> => {
    void router.navigateByUrl(address);
    await expect.poll(() => router.currentNavigation()).toBeNull(); // the area's code has to load first
    return router.url;
  };
  return { router, goTo, storage, openModal, showHeadsUpIfNeeded, error };
}

describe('who may go where', () => {
  it.each([
    ['nobody', '/', '/login'],
    ['nobody', '/nowhere/at/all', '/login'],
    ['nobody', '/app/pages/billing', '/login?returnUrl=%2Fapp%2Fpages%2Fbilling'],
    ['nobody', '/app/telehealth', '/login?returnUrl=%2Fapp%2Ftelehealth'],
    ['nobody', '/onboarding', '/login?returnUrl=%2Fsettings'],
    ['nobody', '/account-setup', '/login?returnUrl=%2Faccount-setup'],
    ['nobody', '/account-setup/access-code/12', '/account-setup/access-code/12'],
    ['patient', '/login/login', '/app/pages/dashboard'],
    ['patient', '/onboarding', '/app/pages/dashboard'],
    ['patient', '/account-setup', '/app/pages/dashboard'],
    ['patient', '/app', '/app/pages/dashboard'],
    ['patient', '/app/pages/nothing', '/app/pages/dashboard'],
    ['patient', '/app/pages/appointments/detail/7?x=1', '/app/pages/appointments/detail/7?x=1'],
    ['patient', '/app/telehealth?sessionId=7', '/app/telehealth?sessionId=7'],
    ['patient without a stored level', '/app/pages/messages', '/app/pages/messages'],
    ['new patient', '/login', '/onboarding'],
    ['new patient', '/app/pages/billing', '/onboarding'],
    ['new patient', '/onboarding/insurance', '/onboarding/insurance'],
    ['person setting up an account', '/login', '/account-setup'],
    ['person setting up an account', '/account-setup/access-code', '/account-setup'],
    ['limited guardian', '/app/pages/billing', '/app/pages/billing'],
    ['limited guardian', '/app/pages/appointments', '/app/pages/appointments'],
    ['limited guardian', '/app/pages/messages', '/app/pages/billing'],
    ['limited guardian', '/app/telehealth', '/app/pages/billing'],
    ['limited guardian', '/app/pages/appointments/request-appointment', '/app/pages/billing'],
    ['limited guardian', '/new-area/page', '/app/pages/billing'],
    ['limited guardian', '/new-area/open-page', '/new-area/open-page'],
    ['patient', '/new-area/page', '/new-area/page'],
    ['person without access', '/app/pages/billing', '/settings'],
    ['guest of a visit', '/app/telehealth', '/app/telehealth'],
    ['guest of a visit', '/app/telehealth?sessionId=7', '/app/telehealth?sessionId=7'],
    ['guest of a visit', '/app/pages/messages?x=1', '/login?returnUrl=%2Fapp%2Fpages%2Fmessages%3Fx%3D1'],
    ['guest of a visit', '/onboarding', '/login'],
    ['guest of a visit', '/login', '/login'],
  ])('%s asks for %s and gets %s', async (who, address, landing) => {
    const { goTo } = openApp(who);
    await goTo('/settings');
    expect(await goTo(address)).toBe(landing);
  });

  it('has a page at every address that the menu and others lead to', async () => {
    const { goTo } = openApp('patient');
    const { appointmentDetail, checkIn, ...addresses } = appRoutePaths;
    const inTheApp = Object.values(addresses).filter((address) => address.startsWith('/app/'));
    for (const address of [...inTheApp, `${appointmentDetail}/7`, `${checkIn}/7`])
      expect(await goTo(address)).toBe(address);
  });

  it('leaves no way back to a page that sent somebody away', async () => {
    const { goTo } = openApp('patient');
    await goTo('/settings');
    await goTo('/login');
    expect(TestBed.inject(NavController).consumeTransition().direction).toBe('root');
  });

  it('forgets the visit of somebody who has to sign in first', async () => {
    const { goTo, storage } = openApp('nobody');
    await goTo('/app/pages/billing');
    expect(storage.read(StorageHelper.telehealthSessionData)).not.toBeNull();
    await goTo('/app/telehealth');
    expect(storage.read(StorageHelper.telehealthSessionData)).toBeNull();
  });

  it('shows the terms of use over the page on screen', async () => {
    const { goTo, storage, openModal, router } = openApp('patient');
    storage.write(StorageHelper.termsAccepted, false);
    await goTo('/settings');
    void router.navigateByUrl('/app');
    await vi.waitFor(() => {
      expect(openModal).toHaveBeenCalledOnce();
    });
    expect(router.url).toBe('/settings');
    void router.navigateByUrl('/app/pages/billing');
    await new Promise((resolve) => setTimeout(resolve));
    expect(openModal).toHaveBeenCalledOnce();
  });

  it('signs out people whose access has ended, instead of sending them round in circles', async () => {
    const { goTo, storage, error } = openApp('patient');
    await goTo('/app/pages/billing');
    storage.write(accessLevelKey, AccessLevel.NA);
    expect(await goTo('/app/pages/messages')).toBe('/login');
    expect(error.mock.calls).toEqual([['app.UNAUTHORIZED_PAGE']]);
  });

  it('asks the guards again only for the page on screen, which stays when they fail', async () => {
    const { goTo, storage, showHeadsUpIfNeeded } = openApp('patient');
    await goTo('/app/pages/dashboard');
    await goTo('/app/pages/billing');
    expect(showHeadsUpIfNeeded).toHaveBeenCalledTimes(1);

    showHeadsUpIfNeeded.mockReturnValue(throwError(() => new Error('offline')));
    expect(await goTo('/app/pages/billing')).toBe('/app/pages/billing');
    expect(showHeadsUpIfNeeded).toHaveBeenCalledTimes(2);
    expect(storage.read(StorageHelper.tokenKey)).not.toBeNull();
  });
});
