/*
 * Runs the same synchronous check at two moments, when the router matches the route and when it
 * activates it, and asks about the email address only at activation. The check needs a usable
 * token, a person who isn't a guest and an onboarding that isn't completed. Each refusal has
 * already started its own detour.
 */
import { inject, Injectable } from '@angular/core';
import {
  type ActivatedRouteSnapshot,
  type CanActivate,
  type CanMatch,
  Router,
  type RouterStateSnapshot,
} from '@angular/router';
import type { Observable } from 'rxjs';
import { appRoutePaths } from '../routes/app-route-paths';
import { StorageHelper } from '../storage/storage-helper';
import { AuthorizedGuard } from './authorized-guard';
import { Detour } from './detour';
import { PatientGuard } from './patient-guard';
import { VerifiedEmail } from './verified-email';

/** Admits people who are signed in and haven't finished onboarding. */
@Injectable({ providedIn: 'root' })
export class OnboardingGuard implements CanMatch, CanActivate {
  private readonly router = inject(Router);
  private readonly storage = inject(StorageHelper);
  private readonly authorized = inject(AuthorizedGuard);
  private readonly patient = inject(PatientGuard);
  private readonly email = inject(VerifiedEmail);
  private readonly detour = inject(Detour);

  /**
   * There is no state snapshot yet at this point, which is why the shared check takes its address
   * from the router.
   */
  canMatch(): boolean {
    return this.performBaseCheck();
  }

  canActivate(_route: ActivatedRouteSnapshot, state: RouterStateSnapshot): false | Observable<boolean> {
    return this.performBaseCheck() && this.email.processEmailVerification(state);
  }

  private performBaseCheck(): boolean {
    // After signing in, the patient comes back to the page on screen.
    if (!this.authorized.isTokenValid(this.router) || !this.patient.validateToken()) return false;
    const isCompleted = this.storage.read(StorageHelper.onboardingCompletedKey);
    // The reverse of the test in `PatientGuard`, on the same stored flag. The two must stay
    // opposites, or their detours would send a person back and forth.
    return !isCompleted || this.detour.sendTo(appRoutePaths.dashboard);
  }
}
