/*
 * Lets people without a token and guests through, and picks a destination for the others from the
 * stored activation flag.
 */
import { inject, Injectable } from '@angular/core';
import type { CanActivate } from '@angular/router';
import { appRoutePaths } from '../routes/app-route-paths';
import { UserContextService } from '../session/user-context-service';
import { StorageHelper } from '../storage/storage-helper';
import { Detour } from './detour';

/** Leads people who are signed in away from the pages for signing in and activating an account. */
@Injectable({ providedIn: 'root' })
export class LoginGuard implements CanActivate {
  private readonly userContext = inject(UserContextService);
  private readonly storage = inject(StorageHelper);
  private readonly detour = inject(Detour);

  canActivate(): boolean {
    // Guests have a token but no account, so they must still be able to reach the sign-in page.
    if (!this.userContext.token || this.userContext.isGuest) return true;
    const isActivated = this.storage.read(StorageHelper.isAccountActivatedKey);
    // Onboarding serves as the entrance for activated accounts: when it is already completed,
    // `OnboardingGuard` leads on to the dashboard.
    return this.detour.sendTo(isActivated ? appRoutePaths.onboarding : appRoutePaths.accountSetup);
  }
}
