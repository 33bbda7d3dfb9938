import { inject, Injectable } from '@angular/core';
import { type ActivatedRouteSnapshot, type CanActivate, Router, type RouterStateSnapshot } from '@angular/router';
import { catchError, firstValueFrom, type Observable, of, switchMap } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { tellFailure } from '../../base/feedback/tell-failure';
import { CompatibilityChecker } from '../device/compatibility-checker';
import { openUnsupportedDeviceNotice } from '../device/compatibility-notices';
import { appRoutePaths } from '../routes/app-route-paths';
import { JwtHelper } from '../session/jwt-helper';
import { SavedVisit } from '../session/saved-visit';
import { UserContextService } from '../session/user-context-service';
import { StorageHelper } from '../storage/storage-helper';
import { Detour } from './detour';
import { thenCheck } from './then-check';

/** Admits people who have a session and have accepted the practice's terms of use. */
@Injectable({ providedIn: 'root' })
export class AuthorizedGuard implements CanActivate {
  private readonly userContext = inject(UserContextService);
  private readonly storage = inject(StorageHelper);
  private readonly savedVisit = inject(SavedVisit);
  private readonly compatibility = inject(CompatibilityChecker);
  private readonly overlays = inject(Overlays);
  private readonly detour = inject(Detour);
  private readonly router = inject(Router);
  private asking: Promise<unknown> | undefined;

  canActivate(_route: ActivatedRouteSnapshot, state: RouterStateSnapshot): Observable<boolean> {
    return this.isTokenValid(state).pipe(
      thenCheck(() => this.mayEnter()),
      catchError((failure: unknown) => {
        tellFailure(failure);
        return of(false);
      }),
    );
  }

  /**
   * False without a usable token. Then opens the sign-in page, which comes back to this address, or the rest of an
   * account's setup.
   */
  isTokenValid({ url }: Pick<RouterStateSnapshot, 'url'>): Observable<boolean> {
    return this.storage
      .get(StorageHelper.tokenKey)
      .pipe(switchMap((token) => (token ? this.hasAccount(token) : this.askToSignIn(url))));
  }

  /** Opens one question, however many pages call this. */
  async showTermOfUseModal(): Promise<void> {
    this.asking ??= this.overlays
      .presentNotice(() => import('../terms/accept-terms-of-use-component').then((m) => m.AcceptTermsOfUseComponent))
      .finally(() => {
        this.asking = undefined;
      });
    await this.asking;
  }

  /** Whether the account is set up: until then the token can only activate it. */
  private hasAccount(token: string): Observable<boolean> {
    if (!JwtHelper.isAccountSetupScope(token)) return of(true);
    return this.storage
      .get(StorageHelper.isAccountActivatedKey)
      .pipe(switchMap((isActivated) => (isActivated ? of(true) : this.detour.sendTo(appRoutePaths.accountSetup))));
  }

  /** Opens the sign-in page, or for a guest, who can't sign in, the lobby that the visit's address names. */
  private askToSignIn(url: string): Observable<boolean> {
    const { queryParamMap: query } = this.router.parseUrl(url);
    const id = query.get('linkId');
    if (id) return this.detour.sendTo(appRoutePaths.guestLobby, { practiceRoute: query.get('practiceRoute'), id });
    const prepared$ = url.endsWith('telehealth') ? this.savedVisit.remove() : of(null);
    return prepared$.pipe(switchMap(() => this.detour.sendTo(appRoutePaths.login, { returnUrl: url })));
  }

  private async mayEnter(): Promise<boolean> {
    const isGuest = await firstValueFrom(this.userContext.isGuest());
    if (isGuest || (await firstValueFrom(this.storage.get(StorageHelper.termsAccepted)))) {
      if (!(await this.compatibility.isDeviceSupported())) void openUnsupportedDeviceNotice(this.overlays);
      return true;
    }
    await this.showTermOfUseModal();
    return false;
  }
}
