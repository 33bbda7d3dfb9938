import { mapToCanDeactivate, type Routes } from '@angular/router';
import { openToLimitedAccess } from '../../../core/guards/page-access';
import { ChangePasswordLeaveGuard } from './change-password-leave-guard';

export const changePasswordRoutes: Routes = [
  {
    path: 'pages/my-account/change-password',
    data: openToLimitedAccess,
    canDeactivate: mapToCanDeactivate([ChangePasswordLeaveGuard]),
    loadComponent: () => import('./my-account-change-password-page').then((m) => m.MyAccountChangePasswordPage),
  },
];
