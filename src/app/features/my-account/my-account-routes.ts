/*
 * Routes to the account page, whose code is loaded only when it is needed, and lets a guard decide
 * whether it may be left.
 */
import { mapToCanDeactivate, type Routes } from '@angular/router';
import { CanDeactivatePageGuard } from '../../core/guards/can-deactivate-page-guard';
import { openToLimitedAccess } from '../../core/guards/page-access';

export const myAccountRoutes: Routes = [
  {
    path: 'pages/my-account',
    data: openToLimitedAccess,
    canDeactivate: mapToCanDeactivate([CanDeactivatePageGuard]),
    loadComponent: () => import('./my-account-page').then((m) => m.MyAccountPage),
  },
];
