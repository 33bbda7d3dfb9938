import { inject, Injectable } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivate, RouterStateSnapshot } from '@angular/router';
import { forkJoin, type Observable, of, switchMap } from 'rxjs';
import { AccessLevel } from '../session/persona';
import { UserContextService } from '../session/user-context-service';
import { AuthorizedGuard } from './authorized-guard';
import { PatientGuard } from './patient-guard';
import { thenCheck } from './then-check';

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

  canActivate(route: ActivatedRouteSnapshot, state: RouterStateSnapshot): Observable<boolean> {
    return this.authorized.isTokenValid(state).pipe(
      thenCheck(() =>
        forkJoin([this.userContext.isGuest(), this.userContext.accessLevel$]).pipe(
          switchMap(([isGuest, level]) => {
            if (isGuest) return of(true);
            return levelsOfPatients.includes(level) ? this.patient.canActivate(route, state) : of(false);
          }),
        ),
      ),
    );
  }
}
