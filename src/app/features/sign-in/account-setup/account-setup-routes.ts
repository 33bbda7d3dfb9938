import type { CanDeactivateFn, Route, Routes } from '@angular/router';
import { AccountSetupGuard } from '../../../core/guards/account-setup-guard';
import { LoginGuard } from '../../../core/guards/login-guard';
import type { ActivateAccountPage } from './activate-account-page';

/** Else the guards would take whoever turns back for somebody who is signed in. */
const endActivation: CanDeactivateFn<ActivateAccountPage> = (page) => page.isActivated || page.clearToken();

const activation: Route = {
  loadComponent: () => import('./activate-account-page').then((m) => m.ActivateAccountPage),
  canActivate: [LoginGuard],
  canDeactivate: [endActivation],
};

/** How a new patient gets an account. */
export const accountSetupRoutes: Routes = [
  {
    path: '',
    loadComponent: () => import('./account-setup-page').then((m) => m.AccountSetupPage),
    canActivate: [AccountSetupGuard],
  },
  { path: 'activate-account', ...activation },
  { path: 'access-code', ...activation },
  { path: 'access-code/:code', ...activation },
  {
    path: 'instructions',
    loadComponent: () => import('./account-setup-instructions-page').then((m) => m.AccountSetupInstructionsPage),
  },
];
