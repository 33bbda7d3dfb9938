/*
 * Runs four checks in a fixed order: token, guest, onboarding, email address. The first three
 * answer at once from the session and storage, and the last returns an observable that may wait
 * for the person. `validateToken` is public because `OnboardingGuard` needs it without the
 * onboarding test.
 */
import { inject, Injectable } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivate, RouterStateSnapshot } from '@angular/router';
import type { Observable } from 'rxjs';
import { appRoutePaths } from '../routes/app-route-paths';
import { UserContextService } from '../session/user-context-service';
import { StorageHelper } from '../storage/storage-helper';
import { AuthorizedGuard } from './authorized-guard';
import { Detour } from './detour';
import { VerifiedEmail } from './verified-email';

/** Admits patients, and people who act for one, after onboarding and with a verified email address. */
@Injectable({ providedIn: 'root' })
export class PatientGuard implements CanActivate {
  private readonly userContext = inject(UserContextService);
  private readonly storage = inject(StorageHelper);
  private readonly authorized = inject(AuthorizedGuard);
  private readonly email = inject(VerifiedEmail);
  private readonly detour = inject(Detour);

  canActivate(_route: ActivatedRouteSnapshot, state: RouterStateSnapshot): false | Observable<boolean> {
    // The chain stops at the first refusal, so just one detour is started and the question about
    // the email address isn't opened for someone who is sent elsewhere.
    return (
      this.authorized.isTokenValid(state) &&
      this.validateToken() &&
      this.validateOnboardingCompletion() &&
      this.email.processEmailVerification(state)
    );
  }

  /** False for guests, who have no record. */
  validateToken(): boolean {
    return !this.userContext.isGuest || this.detour.sendTo(appRoutePaths.login);
  }

  /**
   * Someone without the stored flag is sent to onboarding, where `OnboardingGuard` tests the same
   * flag the other way round.
   */
  private validateOnboardingCompletion(): boolean {
    return !!this.storage.read(StorageHelper.onboardingCompletedKey) || this.detour.sendTo(appRoutePaths.onboarding);
  }
}
