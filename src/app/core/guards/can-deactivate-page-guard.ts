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
  /** The page that lies below its photos: who leaves those for elsewhere leaves it, too. */
  private below: { readonly page: PageWithInput; readonly url: string } | undefined;

  async canDeactivate(
    page: PageWithInput | null, // none for photos, and for a page that is left before it is drawn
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
