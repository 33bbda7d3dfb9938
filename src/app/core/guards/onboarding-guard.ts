import { inject, Injectable } from '@angular/core';
import {
  type ActivatedRouteSnapshot,
  type CanActivate,
  type CanMatch,
  Router,
  type RouterStateSnapshot,
} from '@angular/router';
import { type Observable, of, switchMap } from 'rxjs';
import { appRoutePaths } from '../routes/app-route-paths';
import { StorageHelper } from '../storage/storage-helper';
import { AuthorizedGuard } from './authorized-guard';
import { Detour } from './detour';
import { PatientGuard } from './patient-guard';
import { thenCheck } from './then-check';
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

  canMatch(): Observable<boolean> {
    return this.performBaseCheck();
  }

  canActivate(_route: ActivatedRouteSnapshot, state: RouterStateSnapshot): Observable<boolean> {
    return this.performBaseCheck().pipe(thenCheck(() => this.email.processEmailVerification(state)));
  }

  private performBaseCheck(): Observable<boolean> {
    return this.authorized
      .isTokenValid(this.router) // after signing in, the patient comes back to the page on screen
      .pipe(
        thenCheck(() => this.patient.validateToken()),
        thenCheck(() =>
          this.storage
            .get(StorageHelper.onboardingCompletedKey)
            .pipe(switchMap((isCompleted) => (isCompleted ? this.detour.sendTo(appRoutePaths.dashboard) : of(true)))),
        ),
      );
  }
}
