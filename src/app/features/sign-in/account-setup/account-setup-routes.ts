import { NgModule } from '@angular/core';
import { type CanDeactivateFn, type Route, RouterModule, type Routes } from '@angular/router';
import { AccountSetupGuard } from '../../../core/guards/account-setup-guard';
import { LoginGuard } from '../../../core/guards/login-guard';
import { AccessCodeService } from './access-code-service';
import { AccountSetupService } from './account-setup-service';
import type { ActivateAccountPage } from './activate-account-page';

/** Ends a half-done activation: the guards would take the patient for somebody who is signed in. */
const endActivation: CanDeactivateFn<ActivateAccountPage> = (page) => page.isActivated || page.clearToken();

const activation: Route = {
  loadComponent: () => import('./activate-account-page').then((m) => m.ActivateAccountPage),
  canActivate: [LoginGuard],
  canDeactivate: [endActivation],
};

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

@NgModule({
  imports: [RouterModule.forChild(accountSetupRoutes)],
  providers: [AccessCodeService, AccountSetupService],
})
export class AccountSetupModule {}
