import { inject, Injectable } from '@angular/core';
import {
  type ActivatedRouteSnapshot,
  type CanActivate,
  Router,
  type RouterStateSnapshot,
  type UrlTree,
} from '@angular/router';
import { type Observable, of, switchMap } from 'rxjs';
import { appRoutePaths } from '../routes/app-route-paths';
import { AccessLevel } from '../session/persona';
import { StorageHelper } from '../storage/storage-helper';
import { Detour } from './detour';

/** Those with limited access see a patient's appointments but ask for none. */
@Injectable({ providedIn: 'root' })
export class AppointmentsAccessGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly storage = inject(StorageHelper);
  private readonly detour = inject(Detour);

  canActivate(_route: ActivatedRouteSnapshot, { url }: RouterStateSnapshot): Observable<boolean | UrlTree> {
    return this.storage.get<AccessLevel>(StorageHelper.accessLevelKey).pipe(
      switchMap((level) => {
        if (level === AccessLevel.NA) return this.detour.signOut();
        const isBarred = level === AccessLevel.LimitedAccess && asksForAppointment(url);
        return of(isBarred ? this.router.parseUrl(appRoutePaths.appointments) : true);
      }),
    );
  }
}

export function asksForAppointment(url: string): boolean {
  return url.includes('/request-appointment') || url.includes('/available-appointment');
}
