import { inject, NgModule } from '@angular/core';
import {
  mapToCanActivate,
  mapToCanMatch,
  provideRouter,
  Router,
  type Routes,
  withPreloading,
  withRouterConfig,
} from '@angular/router';
import { AccessLevelGuard } from './core/guards/access-level-guard';
import { AuthorizedGuard } from './core/guards/authorized-guard';
import { LoginGuard } from './core/guards/login-guard';
import { OnboardingGuard } from './core/guards/onboarding-guard';
import { whenPageIsOnScreen } from './core/guards/when-page-is-on-screen';
import { PreloadLater } from './core/routes/preload-later';
import { LoginModule } from './features/sign-in/login-routes';

/** The first part of every address, and the area of the app behind it. */
export const rootRoutes: Routes = [
  {
    path: 'login',
    canActivate: mapToCanActivate([LoginGuard]),
    runGuardsAndResolvers: whenPageIsOnScreen,
    loadChildren: () => LoginModule, // in the first load, since it is the first screen
  },
  {
    path: 'onboarding',
    data: { preload: 'last' },
    canMatch: mapToCanMatch([OnboardingGuard]),
    canActivate: mapToCanActivate([OnboardingGuard]),
    runGuardsAndResolvers: whenPageIsOnScreen,
    loadChildren: () => import('./features/onboarding/onboarding-routes').then((m) => m.OnboardingModule),
  },
  {
    path: 'app',
    canActivate: mapToCanActivate([AuthorizedGuard, AccessLevelGuard]),
    runGuardsAndResolvers: whenPageIsOnScreen,
    loadChildren: () => import('./main-menu/main-menu-routes').then((m) => m.MainMenuRoutingModule),
  },
  {
    path: 'account-setup',
    data: { preload: 'last' },
    loadChildren: () =>
      import('./features/sign-in/account-setup/account-setup-routes').then((m) => m.AccountSetupModule),
  },
  {
    path: 'reset-password',
    data: { preload: 'last' },
    loadChildren: () =>
      import('./features/sign-in/reset-password/reset-password-routes').then((m) => m.ResetPasswordModule),
  },
  {
    path: 'guest-access',
    data: { preload: 'last' },
    loadChildren: () =>
      import('./features/telehealth/guest/telehealth-guest-routes').then((m) => m.TelehealthGuestModule),
  },
  {
    path: 'settings',
    data: { preload: false }, // hardly anybody opens it
    loadComponent: () => import('./features/settings/app-settings-component').then((m) => m.AppSettingsComponent),
  },
  {
    path: 'leaving', // shown while a link waits for the end of the session; can't be opened by its address
    data: { preload: 'last' },
    canMatch: [() => inject(Router).navigated],
    loadComponent: () => import('./base/feedback/loading-component').then((m) => m.LoadingComponent),
  },
  { path: '**', redirectTo: 'login' },
];

@NgModule({
  providers: [
    provideRouter(
      rootRoutes,
      withPreloading(PreloadLater),
      withRouterConfig({
        onSameUrlNavigation: 'reload',
        canceledNavigationResolution: 'computed', // a canceled navigation leaves the browser's history as it was
      }),
    ),
  ],
})
export class AppRoutingModule {}
