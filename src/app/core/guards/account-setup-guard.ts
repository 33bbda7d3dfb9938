import { inject, Injectable } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivate, RouterStateSnapshot } from '@angular/router';
import { type Observable, of, switchMap } from 'rxjs';
import { appRoutePaths } from '../routes/app-route-paths';
import { JwtHelper } from '../session/jwt-helper';
import { StorageHelper } from '../storage/storage-helper';
import { Detour } from './detour';

/** Admits only people with the token that activating an account gives. */
@Injectable({ providedIn: 'root' })
export class AccountSetupGuard implements CanActivate {
  private readonly storage = inject(StorageHelper);
  private readonly detour = inject(Detour);

  canActivate(_route: ActivatedRouteSnapshot, { url }: RouterStateSnapshot): Observable<boolean> {
    return this.storage.get(StorageHelper.tokenKey).pipe(
      switchMap((token) => {
        if (!token) return this.detour.sendTo(appRoutePaths.login, { returnUrl: url });
        return JwtHelper.isAccountSetupScope(token) ? of(true) : this.detour.sendTo(appRoutePaths.onboarding);
      }),
    );
  }
}
