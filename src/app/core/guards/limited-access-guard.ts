import { inject, Injectable } from '@angular/core';
import {
  type ActivatedRouteSnapshot,
  type CanActivate,
  type CanActivateChild,
  Router,
  type RouterStateSnapshot,
  type UrlTree,
} from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { forkJoin, type Observable, of, switchMap } from 'rxjs';
import { ToastService } from '../../shared/feedback/toast-service';
import { JwtHelper } from '../session/jwt-helper';
import { AccessLevel } from '../session/persona';
import { StorageHelper } from '../storage/storage-helper';
import { asksForAppointment } from './appointments-access-guard';
import { Detour } from './detour';

const barredAreas = ['/app/pages/clinical-forms', '/app/telehealth', '/app/pages/resources', '/app/pages/messages'];

/** Keeps those who only pay or accompany a patient out of the patient's own pages. */
@Injectable({ providedIn: 'root' })
export class LimitedAccessGuard implements CanActivate, CanActivateChild {
  private readonly router = inject(Router);
  private readonly storage = inject(StorageHelper);
  private readonly toasts = inject(ToastService);
  private readonly translate = inject(TranslateService);
  private readonly detour = inject(Detour);

  canActivate(_route: ActivatedRouteSnapshot, { url }: RouterStateSnapshot): Observable<boolean | UrlTree> {
    return forkJoin([
      this.storage.get<string>(StorageHelper.tokenKey),
      this.storage.get<AccessLevel>(StorageHelper.accessLevelKey),
    ]).pipe(
      switchMap(([token, level]) => {
        if (token && JwtHelper.isGuest(token)) return of(true); // the level is that of whoever was here before
        if (level === AccessLevel.NA) {
          this.showUnauthorized();
          return this.detour.signOut();
        }
        if (level !== AccessLevel.LimitedAccess || !isBarred(url)) return of(true);
        this.showUnauthorized();
        return of(this.router.parseUrl('/app/pages/billing'));
      }),
    );
  }

  canActivateChild(route: ActivatedRouteSnapshot, state: RouterStateSnapshot): Observable<boolean | UrlTree> {
    return this.canActivate(route, state);
  }

  private showUnauthorized(): void {
    const message = this.translate.instant('app.UNAUTHORIZED_PAGE') as string;
    if (message) void this.toasts.error(message);
  }
}

function isBarred(url: string): boolean {
  return barredAreas.some((area) => url.startsWith(area)) || asksForAppointment(url);
}
