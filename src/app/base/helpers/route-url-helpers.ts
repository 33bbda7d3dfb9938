import type { RouterStateSnapshot } from '@angular/router';

/** An address without its query. */
export function pathOf(url: string): string {
  return url.split('?')[0] ?? '';
}

/** Whether a page needs a session. A guest can open only a visit. */
export function isBehindSignIn(url: string): boolean {
  return /^\/(app|onboarding)\b/.test(url);
}

// These pages open without a question about unsaved changes on the page before:

export function isLoginUrl({ url }: Pick<RouterStateSnapshot, 'url'>): boolean {
  return url.includes('login');
}

export function isInsurancePhotoUrl({ url }: Pick<RouterStateSnapshot, 'url'>): boolean {
  // without the query: a visit's holds the address of the page before
  return pathOf(url).includes('insurance-photo');
}
