import { NgModule } from '@angular/core';
import {
  mapToCanActivate,
  mapToCanActivateChild,
  mapToCanDeactivate,
  RouterModule,
  type Routes,
} from '@angular/router';
import { CompatibilityGuard } from '../core/device/compatibility-guard';
import { CanDeactivatePageGuard } from '../core/guards/can-deactivate-page-guard';
import { LimitedAccessGuard } from '../core/guards/limited-access-guard';
import { openToLimitedAccess } from '../core/guards/page-access';
import { insurancePhotoRoute } from '../features/insurance/insurance-routes';
import { MainMenuComponent } from './main-menu-component';
import { menuPages } from './menu-pages';

/** Everything below "/app". `LimitedAccessGuard` stands above it all, so that no page can do without it. */
const routes: Routes = [
  {
    path: '',
    canActivateChild: mapToCanActivateChild([LimitedAccessGuard]),
    children: [
      {
        path: 'telehealth',
        canActivate: mapToCanActivate([CompatibilityGuard]),
        data: { preload: false }, // the meeting library weighs more than the rest of the app
        loadChildren: () => import('../features/telehealth/meeting/telehealth-routes').then((m) => m.telehealthRoutes),
      },
      { ...insurancePhotoRoute, canDeactivate: mapToCanDeactivate([CanDeactivatePageGuard]) },
      {
        path: '',
        component: MainMenuComponent,
        data: { ...openToLimitedAccess, enableTelehealthNotification: true },
        children: [...menuPages, { path: '**', redirectTo: 'pages/dashboard' }],
      },
    ],
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class MainMenuRoutingModule {}
