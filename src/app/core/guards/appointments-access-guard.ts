/*
 * Decides by access level alone: `NA` ends the session, limited access depends on the mark on the
 * route, and the other levels pass, `null` among them. It doesn't look at the token.
 */
import { inject, Injectable } from '@angular/core';
import { type ActivatedRouteSnapshot, type CanActivate, Router, type UrlTree } from '@angular/router';
import type { Observable } from 'rxjs';
import { appRoutePaths } from '../routes/app-route-paths';
import { UserContextService } from '../session/user-context-service';
import { AccessLevel } from '../token/persona';
import { Detour } from './detour';
import { isOpenToLimitedAccess } from './page-access';

/** Lets people with limited access see a patient's appointments, but not request one. */
@Injectable({ providedIn: 'root' })
export class AppointmentsAccessGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly userContext = inject(UserContextService);
  private readonly detour = inject(Detour);

  canActivate({ routeConfig }: ActivatedRouteSnapshot): true | UrlTree | Observable<false> {
    const { accessLevel } = this.userContext;
    if (accessLevel === AccessLevel.NA) return this.detour.signOut();
    const isBarred = accessLevel === AccessLevel.LimitedAccess && !isOpenToLimitedAccess(routeConfig);
    // The router follows a returned `UrlTree` in place of the refused navigation. If this guard
    // also stands on the route it leads to, that route needs the mark for limited access, or the
    // redirect would be barred again.
    return isBarred ? this.router.parseUrl(appRoutePaths.appointments) : true;
  }
}
