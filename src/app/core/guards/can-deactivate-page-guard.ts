import { Injectable } from '@angular/core';
import type { ActivatedRouteSnapshot, CanDeactivate, RouterStateSnapshot } from '@angular/router';
import { isInsurancePhotoUrl, isLoginUrl } from '../../base/helpers/route-url-helpers';

export interface PageWithInput {
  /** True if the page may be left, perhaps after asking. */
  cancel(): Promise<boolean>;
}

/** Asks a page before it is left, except when signing out or on the way to its form's photos. */
@Injectable({ providedIn: 'root' })
export class CanDeactivatePageGuard implements CanDeactivate<PageWithInput> {
  /** The page with the form below the photos. It is asked when the photos are left for another page. */
  private below: { readonly page: PageWithInput; readonly url: string } | undefined;

  async canDeactivate(
    page: PageWithInput | null, // null for the photos, and for a page that is left before it is drawn
    _route: ActivatedRouteSnapshot,
    { url }: RouterStateSnapshot,
    nextState: RouterStateSnapshot,
  ): Promise<boolean> {
    if (isInsurancePhotoUrl(nextState)) {
      if (page) this.below = { page, url };
      return true;
    }
    const asked = page ?? this.below?.page;
    const mayLeave = isLoginUrl(nextState) || nextState.url === this.below?.url || !asked || (await asked.cancel());
    if (mayLeave) this.below = undefined;
    return mayLeave;
  }
}
