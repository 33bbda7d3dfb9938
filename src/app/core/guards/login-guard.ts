import { inject, Injectable } from '@angular/core';
import type { CanActivate } from '@angular/router';
import { type Observable, of, switchMap } from 'rxjs';
import { appRoutePaths } from '../routes/app-route-paths';
import { JwtHelper } from '../session/jwt-helper';
import { StorageHelper } from '../storage/storage-helper';
import { Detour } from './detour';

/** Leads people who are signed in away from the pages for signing in and activating an account. */
@Injectable({ providedIn: 'root' })
export class LoginGuard implements CanActivate {
  private readonly storage = inject(StorageHelper);
  private readonly detour = inject(Detour);

  canActivate(): Observable<boolean> {
    return this.storage.get(StorageHelper.tokenKey).pipe(
      switchMap((token) => {
        if (!token || JwtHelper.isGuest(token)) return of(true);
        return this.storage
          .get(StorageHelper.isAccountActivatedKey)
          .pipe(
            switchMap((isActivated) =>
              this.detour.sendTo(isActivated ? appRoutePaths.onboarding : appRoutePaths.accountSetup),
            ),
          );
      }),
    );
  }
}
