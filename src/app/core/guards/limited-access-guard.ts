/*
 * Checks guests by address and others by access level. Guests are settled first, so their level is
 * never looked at. The result is true, a detour that returns false, a sign-out that emits false,
 * or a `UrlTree` to the billing page.
 */
import { inject, Injectable } from '@angular/core';
import {
  type ActivatedRouteSnapshot,
  type CanActivate,
  type CanActivateChild,
  Router,
  type RouterStateSnapshot,
  type UrlTree,
} from '@angular/router';
import type { Observable } from 'rxjs';
import { ToastService } from '../../base/feedback/toast-service';
import { appRoutePaths, isVisit } from '../routes/app-route-paths';
import { UserContextService } from '../session/user-context-service';
import { AccessLevel } from '../token/persona';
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
  ): boolean | UrlTree | Observable<false> {
    const { accessLevel, isGuest } = this.userContext;
    if (isGuest) return isVisit(url) || this.detour.sendTo(appRoutePaths.login, { returnUrl: url });
    if (accessLevel === AccessLevel.NA) {
      this.showUnauthorized();
      return this.detour.signOut();
    }
    // Levels other than limited access pass here, `null` included. For limited access the route
    // itself has to carry the mark; one on a parent route doesn't count.
    if (accessLevel !== AccessLevel.LimitedAccess || isOpenToLimitedAccess(routeConfig)) return true;
    this.showUnauthorized();
    return this.router.parseUrl(appRoutePaths.billing);
  }

  /**
   * The router calls this with the child's snapshot, so the mark is read from the child's own
   * route and each child page needs its own.
   */
  canActivateChild(route: ActivatedRouteSnapshot, state: RouterStateSnapshot): boolean | UrlTree | Observable<false> {
    return this.canActivate(route, state);
  }

  /**
   * The toast isn't waited for, so the redirect or the sign-out starts while it is shown.
   */
  private showUnauthorized(): void {
    void this.toasts.error('app.UNAUTHORIZED_PAGE');
  }
}
