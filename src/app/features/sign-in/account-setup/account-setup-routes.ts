/*
 * Defines the paths of the account setup and guards the way in and out. The activation page is
 * reached by three paths that share one definition: on entering, a code already used on this
 * device leads to the sign-in instead, and on leaving, an unfinished activation loses its token.
 * The setup form has a guard of its own, and the instructions are open.
 */
import { inject, NgModule } from '@angular/core';
import {
  type CanActivateFn,
  type CanDeactivateFn,
  mapToCanActivate,
  type Route,
  RouterModule,
  type Routes,
} from '@angular/router';
import { AccountSetupGuard } from '../../../core/guards/account-setup-guard';
import { Detour } from '../../../core/guards/detour';
import { LoginGuard } from '../../../core/guards/login-guard';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { AccessCodeService } from './access-code-service';
import { AccountSetupService } from './account-setup-service';
import type { ActivateAccountPage } from './activate-account-page';

/** Leads to the sign-in if an account was made with the link's code: many use the invitation as their way in. */
const leadToAccount: CanActivateFn = ({ queryParamMap }) => {
  // Nothing is stored before the first account has been made, hence the empty list.
  const usedCodes = inject(StorageHelper).read(StorageHelper.usedAccessCodesKey) ?? [];
  const isUsed = usedCodes.includes(queryParamMap.get('code') ?? '');
  // The login guard decides first; if it refuses, no detour is started. The inject calls have to
  // stay synchronous, as the injection context is gone after an await.
  return inject(LoginGuard).canActivate() && (!isUsed || inject(Detour).sendTo(appRoutePaths.loginForm));
};

/** Ends a half-done activation: the guards would take the patient for somebody who is signed in. */
const endActivation: CanDeactivateFn<ActivateAccountPage> = (page) => page.isActivated || page.clearToken();

/**
 * Spread into three routes below, so that none of them can lack one of the two guards.
 */
const activation: Route = {
  loadComponent: () => import('./activate-account-page').then((m) => m.ActivateAccountPage),
  canActivate: [leadToAccount],
  canDeactivate: [endActivation],
};

export const accountSetupRoutes: Routes = [
  {
    path: '',
    loadComponent: () => import('./account-setup-page').then((m) => m.AccountSetupPage),
    canActivate: mapToCanActivate([AccountSetupGuard]),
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
