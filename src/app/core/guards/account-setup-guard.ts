/*
 * Sorts people into three cases: no token leads to the sign-in page, a token for setting up an
 * account admits, and another token leads to onboarding.
 */
import { inject, Injectable } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivate, RouterStateSnapshot } from '@angular/router';
import { appRoutePaths } from '../routes/app-route-paths';
import { UserContextService } from '../session/user-context-service';
import { Detour } from './detour';

/** Admits only people with the token that activating an account gives. */
@Injectable({ providedIn: 'root' })
export class AccountSetupGuard implements CanActivate {
  private readonly userContext = inject(UserContextService);
  private readonly detour = inject(Detour);

  canActivate(_route: ActivatedRouteSnapshot, { url }: RouterStateSnapshot): boolean {
    if (!this.userContext.token) return this.detour.sendTo(appRoutePaths.login, { returnUrl: url });
    // `sendTo` starts the other navigation and returns false, so this one expression both
    // redirects and refuses the page.
    return this.userContext.isSettingUpAccount || this.detour.sendTo(appRoutePaths.onboarding);
  }
}
