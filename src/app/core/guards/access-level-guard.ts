/*
 * Chains the token check, an exemption for guests and a list of access levels before it hands over
 * to `PatientGuard`. The order matters, because the guards called here navigate elsewhere
 * themselves when they refuse.
 */
import { inject, Injectable } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivate, RouterStateSnapshot } from '@angular/router';
import type { Observable } from 'rxjs';
import { UserContextService } from '../session/user-context-service';
import { AccessLevel } from '../token/persona';
import { AuthorizedGuard } from './authorized-guard';
import { PatientGuard } from './patient-guard';

/**
 * `null` is listed on purpose, so a person without a level counts as a patient. A level that isn't
 * listed, such as `AccessLevel.NA`, is refused without a detour.
 */
const levelsOfPatients: readonly (AccessLevel | null)[] = [
  AccessLevel.LimitedAccess,
  AccessLevel.Default,
  AccessLevel.FullAccess,
  null,
];

/** Admits guests, for `LimitedAccessGuard` to check, and others if their access level and `PatientGuard` allow it. */
@Injectable({ providedIn: 'root' })
export class AccessLevelGuard implements CanActivate {
  private readonly userContext = inject(UserContextService);
  private readonly authorized = inject(AuthorizedGuard);
  private readonly patient = inject(PatientGuard);

  canActivate(route: ActivatedRouteSnapshot, state: RouterStateSnapshot): boolean | Observable<boolean> {
    if (!this.authorized.isTokenValid(state)) return false;
    // Has to come before `PatientGuard`, which refuses guests and sends them to the sign-in page.
    if (this.userContext.isGuest) return true;
    return levelsOfPatients.includes(this.userContext.accessLevel) && this.patient.canActivate(route, state);
  }
}
