import type { RouterStateSnapshot } from '@angular/router';

/** An address without what is asked of the page there. */
export function pathOf(url: string): string {
  return url.split('?')[0] ?? '';
}

// Where a page may be left for without asking about unsaved changes.

export function isLoginUrl({ url }: Pick<RouterStateSnapshot, 'url'>): boolean {
  return url.includes('login');
}

export function isInsurancePhotoUrl({ url }: Pick<RouterStateSnapshot, 'url'>): boolean {
  return url.includes('insurance-photo');
}
