import { inject, Injectable } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivate, RouterStateSnapshot } from '@angular/router';
import { forkJoin, type Observable, of, switchMap } from 'rxjs';
import { JwtHelper } from '../session/jwt-helper';
import { AccessLevel } from '../session/persona';
import { StorageHelper } from '../storage/storage-helper';
import { AuthorizedGuard } from './authorized-guard';
import { PatientGuard } from './patient-guard';
import { thenCheck } from './then-check';

const levelsOfPatients: readonly (AccessLevel | null)[] = [
  AccessLevel.LimitedAccess,
  AccessLevel.Default,
  AccessLevel.FullAccess,
  null,
];

/** Guests pass, everybody else as far as their access level and the patient guard allow. */
@Injectable({ providedIn: 'root' })
export class AccessLevelGuard implements CanActivate {
  private readonly storage = inject(StorageHelper);
  private readonly authorized = inject(AuthorizedGuard);
  private readonly patient = inject(PatientGuard);

  canActivate(route: ActivatedRouteSnapshot, state: RouterStateSnapshot): Observable<boolean> {
    return this.authorized.isTokenValid(state).pipe(
      thenCheck(() =>
        forkJoin([
          this.storage.get<string>(StorageHelper.tokenKey),
          this.storage.get<AccessLevel>(StorageHelper.accessLevelKey),
        ]).pipe(
          switchMap(([token, level]) => {
            if (JwtHelper.isGuest(token)) return of(true);
            return levelsOfPatients.includes(level) ? this.patient.canActivate(route, state) : of(false);
          }),
        ),
      ),
    );
  }
}
