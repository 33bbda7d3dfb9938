import type { RouterStateSnapshot } from '@angular/router';

/** An address without what is asked of the page there. */
export function pathOf(url: string): string {
  return url.split('?')[0] ?? '';
}

/** A page for whoever is signed in; of these a guest opens only a visit. */
export function isBehindSignIn(url: string): boolean {
  return /^\/(app|onboarding)\b/.test(url);
}

// Where a page may be left for without asking about unsaved changes.

export function isLoginUrl({ url }: Pick<RouterStateSnapshot, 'url'>): boolean {
  return url.includes('login');
}

export function isInsurancePhotoUrl({ url }: Pick<RouterStateSnapshot, 'url'>): boolean {
  return pathOf(url).includes('insurance-photo'); // a visit's address also names the page before it
}
