import { Injectable } from '@angular/core';
import type { ActivatedRouteSnapshot, CanDeactivate, RouterStateSnapshot } from '@angular/router';
import { isInsurancePhotoUrl, isLoginUrl } from '../../base/helpers/route-url-helpers';

/** A page that may hold unsaved input. */
export interface PageWithInput {
  /** True when the page may be left, perhaps after asking. */
  cancel(): Promise<boolean>;
}

/** Asks a page before it is left, except on the way out of the app and to the photos that belong to its form. */
@Injectable({ providedIn: 'root' })
export class CanDeactivatePageGuard implements CanDeactivate<PageWithInput> {
  async canDeactivate(
    page: PageWithInput | null, // none yet when it is left before it is drawn
    _route: ActivatedRouteSnapshot,
    _state: RouterStateSnapshot,
    nextState: RouterStateSnapshot,
  ): Promise<boolean> {
    return isLoginUrl(nextState) || isInsurancePhotoUrl(nextState) || !page || page.cancel();
  }
}
