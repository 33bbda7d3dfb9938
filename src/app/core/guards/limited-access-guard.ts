import { inject, Injectable } from '@angular/core';
import {
  type ActivatedRouteSnapshot,
  type CanActivate,
  type CanActivateChild,
  Router,
  type RouterStateSnapshot,
  type UrlTree,
} from '@angular/router';
import { forkJoin, type Observable, of, switchMap } from 'rxjs';
import { ToastService } from '../../base/feedback/toast-service';
import { appRoutePaths, isVisit } from '../routes/app-route-paths';
import { AccessLevel } from '../session/persona';
import { UserContextService } from '../session/user-context-service';
import { Detour } from './detour';
import { isOpenToLimitedAccess } from './page-access';

/** Keeps people with limited access out of the patient's own pages, and guests out of all but their visit. */
@Injectable({ providedIn: 'root' })
export class LimitedAccessGuard implements CanActivate, CanActivateChild {
  private readonly router = inject(Router);
  private readonly userContext = inject(UserContextService);
  private readonly toasts = inject(ToastService);
  private readonly detour = inject(Detour);

  canActivate(
    { routeConfig }: ActivatedRouteSnapshot,
    { url }: Pick<RouterStateSnapshot, 'url'>,
  ): Observable<boolean | UrlTree> {
    return forkJoin([this.userContext.isGuest(), this.userContext.accessLevel$]).pipe(
      switchMap(([isGuest, level]) => {
        if (isGuest) return isVisit(url) ? of(true) : this.detour.sendTo(appRoutePaths.login, { returnUrl: url });
        if (level === AccessLevel.NA) {
          this.showUnauthorized();
          return this.detour.signOut();
        }
        if (level !== AccessLevel.LimitedAccess || isOpenToLimitedAccess(routeConfig)) return of(true);
        this.showUnauthorized();
        return of(this.router.parseUrl(appRoutePaths.billing));
      }),
    );
  }

  canActivateChild(route: ActivatedRouteSnapshot, state: RouterStateSnapshot): Observable<boolean | UrlTree> {
    return this.canActivate(route, state);
  }

  private showUnauthorized(): void {
    void this.toasts.error('app.UNAUTHORIZED_PAGE');
  }
}
