import { inject, Injectable } from '@angular/core';
import { type ActivatedRouteSnapshot, type CanActivate, Router, type RouterStateSnapshot } from '@angular/router';
import { Overlays } from '../../base/feedback/overlays';
import { tellFailure } from '../../base/feedback/tell-failure';
import { CompatibilityChecker } from '../device/compatibility-checker';
import { openUnsupportedDeviceNotice } from '../device/compatibility-notices';
import { appRoutePaths } from '../routes/app-route-paths';
import { SavedVisit } from '../session/saved-visit';
import { UserContextService } from '../session/user-context-service';
import { StorageHelper } from '../storage/storage-helper';
import { Detour } from './detour';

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

  async canActivate(_route: ActivatedRouteSnapshot, state: RouterStateSnapshot): Promise<boolean> {
    if (!this.isTokenValid(state)) return false;
    try {
      return await this.mayEnter();
    } catch (failure) {
      tellFailure(failure);
      return false;
    }
  }

  /**
   * False without a usable token. Then opens the sign-in page, which comes back to this address, or the rest of an
   * account's setup.
   */
  isTokenValid({ url }: Pick<RouterStateSnapshot, 'url'>): boolean {
    if (!this.userContext.token) return this.askToSignIn(url);
    // Until the account is set up, the token can only activate it.
    const hasAccount = !this.userContext.isSettingUpAccount || this.storage.read(StorageHelper.isAccountActivatedKey);
    return !!hasAccount || this.detour.sendTo(appRoutePaths.accountSetup);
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

  /** Opens the sign-in page, or for a guest, who can't sign in, the lobby that the visit's address names. */
  private askToSignIn(url: string): false {
    const { queryParamMap: query } = this.router.parseUrl(url);
    const id = query.get('linkId');
    if (id) return this.detour.sendTo(appRoutePaths.guestLobby, { practiceRoute: query.get('practiceRoute'), id });
    if (url.endsWith('telehealth')) this.savedVisit.remove();
    return this.detour.sendTo(appRoutePaths.login, { returnUrl: url });
  }

  private async mayEnter(): Promise<boolean> {
    if (this.userContext.isGuest || this.storage.read(StorageHelper.termsAccepted)) {
      if (!(await this.compatibility.isDeviceSupported())) void openUnsupportedDeviceNotice(this.overlays);
      return true;
    }
    await this.showTermOfUseModal();
    return false;
  }
}
